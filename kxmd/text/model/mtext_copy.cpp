/*
 * Carries properties and contents from one multiline text to another, along with the fields
 * embedded in them. A text's fields are numbered children of one field stored under TEXT, and the
 * contents name them by placeholders. ContentsTaker walks the contents, collects the named
 * children in an array and writes placeholders that match their places in it, so contents and
 * array belong together and go to a text in one call. Percent signs, trailing breaks and Unicode
 * escapes are handled only after that.
 */
#include "text/model/mtext_copy.h"

#include "access/annotation.h"
#include "kxdb/field.h"
#include "kxdb/mtext_codes.h"
#include "kxdb/text_style.h"
#include "text/model/contents_text.h"

void copyMTextProperties(const KxDbMText& source, KxDbMText& target, bool copyLineWeight, bool flipNormal) {
  target.setLocation(source.location());
  target.setNormal(flipNormal ? -source.normal() : source.normal());
  target.setDirection(source.direction());
  // A style that can't be opened is not handed on; the target keeps the one it has.
  if (const KxDbObjectPointer<KxDbTextStyleTableRecord> style(source.textStyle()); style)
    target.setTextStyle(source.textStyle());
  target.setTextHeight(source.textHeight());
  target.setAttachment(source.attachment());
  target.setHeight(source.height());
  target.setColor(source.color());
  target.setLayer(source.layerId());
  target.setLinetype(source.linetypeId());
  target.setLinetypeScale(source.linetypeScale());
  if (copyLineWeight) target.setLineWeight(source.lineWeight());
  target.setLineSpacingStyle(source.lineSpacingStyle());
  target.setLineSpacingFactor(source.lineSpacingFactor());
  target.setBackgroundFill(source.backgroundFillOn());
  // Without a fill the target's own background values stay as they are.
  if (source.backgroundFillOn()) {
    target.setBackgroundFillColor(source.getBackgroundFillColor());
    target.setBackgroundScaleFactor(source.getBackgroundScaleFactor());
    target.setBackgroundTransparency(source.getBackgroundTransparency());
    target.setUseBackgroundColor(source.useBackgroundColorOn());
  }
  setAnnotative(&target, isAnnotative(&source));
  target.setColumnsOf(source);
  target.setWidth(source.width());
}

KxDbObjectPointer<KxDbField> openTextField(const KxDbObject& text) {
  KxDbObjectId id;
  text.getField(L"TEXT", id);
  return KxDbObjectPointer<KxDbField>(id);
}

namespace {

KxDbObjectPointer<KxDbField> openChild(const KxDbField& text, int number) {
  KxDbField* child = nullptr;
  text.getChild(number, child);
  return KxDbObjectPointer<KxDbField>(child);
}

// Contents for a text's own fields with copies of these, which are numbered anew as they follow in the text.
// What only reads like a placeholder must not become one by that, so it gets its backslash spelled otherwise.
class ContentsTaker {
 public:
  // Or with the fields themselves, open for reading, for whoever copies them anyway.
  ContentsTaker(const KxDbField& text, KxArray<KxDbField*>& fields, bool lends)
      : text_(text), fields_(fields), lends_(lends) {}

  // Each round takes one part off the front. The result gathers in contents_, so a taker serves
  // for one call only. A part that is a lone backslash is written as two.
  KxString take(const KxString& code) {
    for (std::wstring_view rest = code.view(); !rest.empty();) {
      const KxDbMTextPart part = kxdbLeadingMTextPart(rest, text_.childCount());
      rest.remove_prefix(part.source.size());
      if (part.kind == KxDbMTextPart::kField)
        takeField(readFieldPlaceholder(part.source)->number);
      else if (part.kind == KxDbMTextPart::kStack)
        takeStack(part.source);
      else
        contents_ += part.source == L"\\" ? L"\\\\" : part.source;
    }
    return contents_;
  }

 private:
  // The new number is the array's length before the child is appended, so these steps can't change
  // places. If the contents name 2, 1 and 0 and child 1 can't be opened, 2 becomes 0, 1 goes with
  // its placeholder, and 0 becomes 1.
  void takeField(int number) {
    KxDbObjectPointer<KxDbField> child = openChild(text_, number);
    if (!child) return;
    contents_ += fieldPlaceholder(fields_.length()).view();
    fields_.append(lends_ ? child.release() : kxdbConvertField(child.get()));
  }

  // A stack arrives as one part, so the placeholders inside it have to be searched for here.
  void takeStack(std::wstring_view stack) {
    while (!stack.empty()) {
      const auto place = readFieldPlaceholder(stack);
      const bool isField = place && place->number < text_.childCount();
      // A backslash is passed over together with the character behind it, so that this character
      // isn't examined as a beginning of its own.
      const std::size_t length = isField ? place->length : stack[0] == L'\\' ? 2 : 1;
      if (isField)
        takeField(place->number);
      else
        contents_ += stack.starts_with(L"\\_") ? L"_" : stack.substr(0, length);
      stack.remove_prefix(length);
    }
  }

  const KxDbField& text_;
  KxArray<KxDbField*>& fields_;
  bool lends_;
  std::wstring contents_;
};

KxString convertPercentSigns(const KxString& contents, int fieldCount, PercentSigns percentSigns) {
  switch (percentSigns) {
    case PercentSigns::Escape:
      return escapePercentSigns(contents, fieldCount);
    case PercentSigns::Unescape:
      return unescapePercentSigns(contents, fieldCount);
    default:
      return contents;
  }
}

}  // namespace

// True for a text without fields; false when it reports fields but the one that holds them can't
// be opened.
bool canOpenAllFields(const KxDbMText& mtext) {
  const KxDbObjectPointer<KxDbField> text = openTextField(mtext);
  for (int i = 0; text && i < text->childCount(); ++i)
    if (!openChild(*text, i)) return false;
  return text || !mtext.hasFields();
}

void copyMTextContentsWithFields(const KxDbMText& source, KxDbMText& target, PercentSigns percentSigns,
                                 const TextEditor* model) {
  const KxDbObjectPointer<KxDbField> text = openTextField(source);
  KxString contents = text ? kxdbGetTextFieldRawCode(text.get()) : source.contents();
  KxArray<KxDbField*> fields;
  if (text) contents = ContentsTaker(*text, fields, model != nullptr).take(contents);
  // The count is that of the fields taken, not of the source's children, because the placeholders
  // are already renumbered.
  contents = convertPercentSigns(contents, fields.length(), percentSigns);
  if (model) trimTrailingBreaks(*model, contents);
  foldUnicodeEscapesInString(contents);
  if (fields.isEmpty())
    target.setContents(contents);
  else
    target.setContents(contents, fields);
}

TakenContents takeContents(const KxDbObject& text, const KxString& contents) {
  TakenContents taken;
  taken.contents = contents;
  if (const KxDbObjectPointer<KxDbField> field = openTextField(text))
    taken.contents = ContentsTaker(*field, taken.fields, false).take(contents);
  return taken;
}

// The copies are made, and the old field is closed again, before the text is written to. If only
// child 1 of two is still named, its copy becomes field 0; if none is, the old field is removed
// before the plain contents are set.
void setMTextContentsWithFields(KxDbMText& text, const KxString& contents) {
  const auto [taken, fields] = takeContents(text, contents);
  if (!fields.isEmpty()) {
    text.setContents(taken, fields);
    return;
  }
  if (text.hasFields()) text.removeField(L"TEXT");
  text.setContents(taken);
}
