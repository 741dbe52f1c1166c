/*
 * Turns a single-line text into an MText that the editor can work on in its place.
 * textToTemporaryMText leads: it copies the properties, picks a style, collects the fields,
 * measures the line to find the location, and sets the contents last. The contents are the text's
 * raw string rewritten with MText codes, behind codes for whatever differs from the style. The
 * caller's TemporaryTextStyle may receive a style record added to the drawing and erases it in its
 * destructor, so it has to live as long as the MText uses that style.
 */
#include "text/editor/temporary_mtext.h"

#include <numbers>

#include "access/annotation.h"
#include "access/working_drawing.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/text_style.h"
#include "text/editor/line_geometry.h"
#include "text/model/contents_text.h"
#include "text/model/format_codes.h"
#include "text/model/tolerance.h"

namespace {

// Falls back on the drawing's textstyle() when the text's own style can't be opened. The result
// may still be null, so callers test it.
KxDbObjectPointer<KxDbTextStyleTableRecord> styleOf(const KxDbText& text) {
  KxDbObjectPointer<KxDbTextStyleTableRecord> style(text.textStyle());
  if (style) return style;
  const KxDbDatabase* drawing = workingDrawing();
  return KxDbObjectPointer<KxDbTextStyleTableRecord>(drawing ? drawing->textstyle() : KxDbObjectId());
}

// Nobody can edit text that runs backwards.
KxDbObjectId forwardStyle(const KxDbText& text, TemporaryTextStyle& temporary) {
  // A copy is made only where the style runs backwards or the text is mirrored in X. Each failure
  // on the way answers with the present style, so an edit can begin all the same.
  constexpr int kBackwards = KxDbTextStyleTableRecord::kBackwards;
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style = styleOf(text);
  if (!style) return text.textStyle();
  if (!(style->flagBits() & kBackwards) && !text.isMirroredInX()) return style->objectId();
  KxDbObjectPointer<KxDbTextStyleTableRecord> forward(KxDbTextStyleTableRecord::cast(style->clone()));
  KxDbTextStyleTable* opened = nullptr;
  KxDbDatabase* drawing = workingDrawing();
  if (!forward || !drawing || drawing->getSymbolTable(opened, KxDb::kForWrite) != Kstx::eOk)
    return style->objectId();
  const KxDbObjectPointer<KxDbTextStyleTable> table(opened);
  forward->setFlagBits(style->flagBits() & ~kBackwards);
  forward->setName(L"*");
  if (table->add(forward.get()) != Kstx::eOk) return style->objectId();
  // The id is noted only once the copy is in the table, so the destructor erases the copy and not
  // one of the drawing's own styles.
  return temporary.id = forward->objectId();
}

KxString code(const wchar_t* form, double value) { return KxString().format(form, formatNumber(value)); }

// What the text's own style doesn't say.
KxString ownFormat(const KxDbText& text) {
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style = styleOf(text);
  if (!style) return {};
  KxString codes;
  // A difference within the tolerance writes no code. A width factor of 0.8 on a style with 1
  // gives \W0.8; here.
  if (!isSame(text.widthFactor(), style->xScale())) codes += code(L"\\W%s;", text.widthFactor()).view();
  // The text holds radians, but \Q takes degrees: pi / 12 becomes 15.
  if (!isSame(text.oblique(), style->obliquingAngle()))
    codes += code(L"\\Q%s;", text.oblique() / std::numbers::pi * 180).view();
  return codes;
}

// One line at its exact height, which begins where the ink of the text does.
KxString asParagraph(const KxDbText& text, const KxString& contents, double left) {
  // Braces end the effect of \W and \Q at the closing one. Fitted text is grouped even when its
  // factor is 1.
  const bool isGrouped =
      text.horizontalMode() == KxDbText::kFit || !isSame(text.widthFactor(), 1.0) || !isZero(text.oblique());
  // Paragraph indents count in text heights, hence the division: ink that begins 0.5 to the right
  // at height 2.5 gives \pxi0.2,se1;. A left of zero or less gets no indent.
  const KxString indent =
      left > kTolerance ? code(L"\\pxi%s,se1;", left / textHeightOrDefault(text)) : L"\\pse1;";
  return isGrouped ? indent + L"{" + contents.view() + L"}" : indent + contents.view();
}

double belowBaselineOf(const KxDbText& text, const KxGiTextStyle& style) {
  const KxGiFont* font = style.getFont();
  // The test for a zero height also guards the division below. With a text size of 2.5, a font
  // height of 10 and 2 below the baseline, the answer is 0.5; it is 0 for all other vertical
  // modes.
  const bool standsOnIt = text.verticalMode() == KxDbText::kBottom && font && font->height != 0;
  return standsOnIt ? style.textSize() * std::abs(font->belowBaseline) / font->height : 0;
}

KxGePoint3d placeFor(const KxDbText& text, const LineExtents& extents, double belowBaseline) {
  const int across = text.horizontalMode();
  double dx = 0;
  if (across == KxDbText::kLeft || isAlignedOrFitted(text)) dx = extents.overhang();
  if (across == KxDbText::kCentre || across == KxDbText::kMiddle)
    dx = (extents.overhang() - extents.right) / 2;
  if (across == KxDbText::kRight) dx = -extents.right;
  return textLocation(text) + directionsOf(text).x * dx +
         directionsOf(text).y * heightAboveLocation(text, extents, belowBaseline);
}

void takeProperties(KxDbMText& to, const KxDbText& text) {
  // asParagraph divides by the result of the same helper, so its indent fits the height set here.
  const double height = textHeightOrDefault(text);
  to.setNormal(text.normal());
  to.setDirection(directionsOf(text).x);
  to.setWidth(height / 100);
  to.setHeight(0);
  to.setTextHeight(height);
  to.setColor(text.color());
  to.setLayer(text.layerId());
  to.setLinetype(text.linetypeId());
  to.setLinetypeScale(text.linetypeScale());
  to.setLineWeight(text.lineWeight());
  to.setColumnType(KxDbMText::kNoColumns);
  // Whether the MText is annotative is decided by the text's style, looked up by its id.
  if (isAnnotativeById(text.textStyle())) setAnnotative(&to, true);
}

}  // namespace

TemporaryTextStyle::~TemporaryTextStyle() {
  // Null means that forwardStyle got by without a copy.
  if (id.isNull()) return;
  if (const KxDbObjectPointer<KxDbTextStyleTableRecord> style(id, KxDb::kForWrite); style) style->erase();
}

// Eats the string from the front. Each branch takes at least one character, so the loop ends.
// Their order matters: a field is tried first, so that nothing inside its placeholder is escaped
// or read as a code.
KxString singleLineToMTextContents(KxString text, int fieldCount) {
  // Has to come before the loop, which doubles backslashes: an escape still in the string would
  // turn into plain characters.
  foldUnicodeEscapesInString(text);
  // Single-line text has one code that switches a line on and off, while MText has one for each.
  // The first of the two codes switches on, so the bool in isOn serves as the index.
  constexpr struct {
    wchar_t toggle;
    const wchar_t* codes[2];
  } kLines[] = {{L'u', {L"\\L", L"\\l"}}, {L'o', {L"\\O", L"\\o"}}, {L'k', {L"\\K", L"\\k"}}};
  constexpr std::wstring_view kSigns = L"%CDPcdp";  // others only read as themselves
  bool isOn[std::size(kLines)] = {};
  std::wstring contents;
  std::wstring_view rest = text.view();
  const auto take = [&](std::size_t length) {
    contents += rest.substr(0, length);
    rest.remove_prefix(length);
  };
  while (!rest.empty()) {
    const auto fieldLengthAt = [&](std::size_t start) {
      // The min keeps substr from throwing when start lies behind the end. A placeholder whose
      // number isn't below fieldCount has no field to show, so it answers 0 and is read as
      // ordinary characters.
      const auto field = readFieldPlaceholder(rest.substr(std::min(start, rest.size())));
      return field && field->number < fieldCount ? static_cast<std::size_t>(field->length) : 0;
    };
    const auto line = std::find_if(std::begin(kLines), std::end(kLines), [&](const auto& known) {
      return rest.size() > 2 && rest.starts_with(L"%%") && text::toLower(rest[2]) == known.toggle;
    });
    if (const std::size_t field = fieldLengthAt(0)) {
      take(field);
    } else if (line != std::end(kLines)) {
      bool& on = isOn[line - std::begin(kLines)];
      // With the toggles, %%uAB%%u c becomes \LAB\l c\P. A line still on at the end of the text is
      // not switched off.
      contents += line->codes[on];
      on = !on;
      rest.remove_prefix(3);
    } else if (rest.size() > 2 && rest.starts_with(L"%%") && kSigns.find(rest[2]) != kSigns.npos &&
               fieldLengthAt(2) == 0) {
      // The sign keeps its three characters. Where a field starts at the third one, this branch is
      // passed over: the two percent signs are then taken one by one, and the field whole after
      // them.
      take(3);
    } else if (rest[0] == L'\r') {
      // A line break within the text becomes a space, and a carriage return alone disappears, so
      // the text stays one paragraph.
      const bool isBreak = rest.starts_with(L"\r\n");
      if (isBreak) contents += L' ';
      rest.remove_prefix(isBreak ? 2 : 1);
    } else {
      // MText would read these three as the start of a code or as a group: a{b has to be written
      // as a\{b.
      if (rest[0] == L'\\' || rest[0] == L'{' || rest[0] == L'}') contents += L'\\';
      take(1);
    }
  }
  return contents + L"\\P";
}

TemporaryMText textToTemporaryMText(const KxDbText& text, TemporaryTextStyle& style) {
  TemporaryMText result{std::make_unique<KxDbMText>()};
  KxDbMText& mtext = *result.text;
  takeProperties(mtext, text);
  mtext.setTextStyle(forwardStyle(text, style));

  // Appended in the order of the children, because the placeholders in the raw code name a field
  // by its number.
  KxArray<KxDbField*> fields;
  KxDbObjectId fieldId;
  text.getField(L"TEXT", fieldId);
  const KxDbObjectPointer<KxDbField> field(fieldId);
  for (int i = 0; field && i < field->childCount(); ++i) {
    KxDbField* child = nullptr;
    field->getChild(i, child);
    const KxDbObjectPointer<KxDbField> closing(child);
    fields.append(kxdbConvertField(child));
  }
  const KxString raw = field ? kxdbGetTextFieldRawCode(field.get()) : text.textString();

  const KxGiTextStyle measuring = measuringStyle(text);
  // Measures the string as it is shown. The raw code has placeholders in place of the field
  // values, and their length says nothing about the line.
  const LineExtents extents = measureLine(measuring, text.textString());
  result.belowBaseline = belowBaselineOf(text, measuring);
  mtext.setLocation(placeFor(text, extents, result.belowBaseline));
  // An empty text has nothing to indent or format, and gets a bare paragraph.
  const KxString contents =
      raw.isEmpty()
          ? KxString(L"\\pxse1;\\P")
          : asParagraph(text, ownFormat(text) + singleLineToMTextContents(raw, fields.length()).view(),
                        extents.left);
  if (fields.isEmpty())
    mtext.setContents(contents);
  else
    mtext.setContents(contents, fields);
  return result;
}
