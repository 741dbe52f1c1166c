#include "text/model/mtext_copy.h"

#include "kxdb/field.h"
#include "kxdb/mtext_codes.h"
#include "kxdb/text_style.h"
#include "text/model/annotation.h"
#include "text/model/contents_text.h"

void copyMTextProperties(const KxDbMText& source, KxDbMText& target, bool copyLineWeight, bool flipNormal) {
  target.setLocation(source.location());
  target.setNormal(flipNormal ? -source.normal() : source.normal());
  target.setDirection(source.direction());
  if (const KxDbObjectPointer<KxDbTextStyleTableRecord> style(source.textStyle()); style)
    target.setTextStyle(source.textStyle());
  target.setTextHeight(source.textHeight());
  target.setAttachment(source.attachment());
  target.setHeight(source.height());
  target.setColor(source.color());
  target.setLayer(source.layerId());
  target.setLinetype(source.linetype());
  target.setLinetypeScale(source.linetypeScale());
  if (copyLineWeight) target.setLineWeight(source.lineWeight());
  target.setLineSpacingStyle(source.lineSpacingStyle());
  target.setLineSpacingFactor(source.lineSpacingFactor());
  target.setBackgroundFill(source.backgroundFillOn());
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

namespace {

KxDbObjectPointer<KxDbField> textFieldOf(const KxDbMText& mtext) {
  KxDbObjectId id;
  mtext.getField(L"TEXT", id);
  return KxDbObjectPointer<KxDbField>(id);
}

KxDbObjectPointer<KxDbField> openChild(const KxDbField& text, int number) {
  KxDbField* child = nullptr;
  text.getChild(number, child);
  return KxDbObjectPointer<KxDbField>(child);
}

// The value of a field within a stack, which the model has only as text.
std::wstring valueInStack(const KxDbField& text, int number) {
  const KxDbObjectPointer<KxDbField> child = openChild(text, number);
  const KxString shown = child ? child->getFieldCode(KxDbField::kEvaluatedText) : KxString();
  std::wstring value;
  for (const wchar_t c : shown.view()) {
    if (std::wstring_view(L"\\;/#^~").find(c) != std::wstring_view::npos) value += L'\\';
    value += c;
  }
  return value;
}

std::wstring withStackedValues(const KxDbField& text, std::wstring_view stack) {
  std::wstring result;
  while (!stack.empty()) {
    const auto place = readFieldPlaceholder(stack);
    const bool isField = place && place->number < text.childCount();
    result += isField ? valueInStack(text, place->number) : std::wstring(1, stack[0]);
    stack.remove_prefix(isField ? place->length : 1);
  }
  return result;
}

// A text's own code with copies of its fields, which are numbered anew as they follow in the text.
KxString takeFields(const KxDbField& text, KxArray<KxDbField*>& fields) {
  const KxString code = kxdbGetTextFieldRawCode(&text);
  std::wstring contents;
  for (std::wstring_view rest = code.view(); !rest.empty();) {
    const KxDbMTextPart part = kxdbLeadingMTextPart(rest, text.childCount());
    rest.remove_prefix(part.source.size());
    if (part.kind == KxDbMTextPart::kStack) {
      contents += withStackedValues(text, part.source);
    } else if (part.kind != KxDbMTextPart::kField) {
      contents += part.source;
    } else if (const auto child = openChild(text, readFieldPlaceholder(part.source)->number); child) {
      contents += fieldPlaceholder(fields.length()).view();
      fields.append(kxdbConvertField(child.get()));
    }
  }
  return contents;
}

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

bool canOpenAllFields(const KxDbMText& mtext) {
  const KxDbObjectPointer<KxDbField> text = textFieldOf(mtext);
  for (int i = 0; text && i < text->childCount(); ++i)
    if (!openChild(*text, i)) return false;
  return text || !mtext.hasFields();
}

void copyMTextContentsWithFields(const KxDbMText& source, KxDbMText& target, PercentSigns percentSigns,
                                 const TextEditor* model) {
  KxArray<KxDbField*> fields;
  const KxDbObjectPointer<KxDbField> text = textFieldOf(source);
  KxString contents = text ? takeFields(*text, fields) : source.contents();
  contents = convertPercentSigns(contents, fields.length(), percentSigns);
  if (model) trimTrailingBreaks(*model, contents);
  foldUnicodeEscapesInString(contents);
  if (fields.isEmpty())
    target.setContents(contents);
  else
    target.setContents(contents, fields);
}
