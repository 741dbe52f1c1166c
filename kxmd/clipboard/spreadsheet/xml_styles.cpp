/*
 * Turns the style elements of an XML spreadsheet into records, and fills their gaps from other
 * styles. A field left empty while reading is what tells inheritance that a group is missing, so
 * defaults must not be written into the names, alignments or formats. The two parsers at the top
 * change their output only when they succeed, which lets callers set a default beforehand.
 */
#include <cerrno>
#include <cmath>
#include <cwchar>

#include "clipboard/spreadsheet/xml_reader.h"
#include "clipboard/spreadsheet/xml_values.h"

// The styles of an XML spreadsheet.

bool parseDouble(const KxString& text, double& value) {
  wchar_t* end = nullptr;
  // Cleared first, because wcstod sets it on a range error but never resets it.
  errno = 0;
  const double number = std::wcstod(text, &end);
  // The end stands at the start when no number was found. The last test is for words such as "inf"
  // and "nan", which wcstod accepts.
  if (end == text.kszPtr() || errno == ERANGE || !std::isfinite(number)) return false;
  value = number;
  return true;
}

bool parseXmlColour(const KxString& text, COLORREF& colour) {
  constexpr std::wstring_view kDigits = L"0123456789abcdefABCDEF";
  const std::size_t first = text.view().find_first_of(kDigits);
  if (first == std::wstring_view::npos) return false;
  const std::size_t end = text.view().find_first_not_of(kDigits, first);
  const auto number =
      static_cast<unsigned>(leadingNumber(KxString(text.view().substr(first, end - first)), 16));
  // RGB keeps the low byte of each part: "#FF8000" gives 0xFF, 0xFF80 cut to 0x80, and 0.
  colour = RGB(number >> 16, number >> 8, number);
  return true;
}

namespace {

void readFont(const CVrXmlElement& font, XmlStyle& style) {
  readText(font, L"ss:FontName", style.fontName);
  KxString text;
  // A size that can't be read becomes 0, while a missing one keeps the usual 11.
  if (readText(font, L"ss:Size", text) && !parseDouble(text, style.fontSize)) style.fontSize = 0;
  const auto isOn = [&](const wchar_t* name) {
    KxString held;
    return readText(font, name, held) && held == L"1";
  };
  style.isItalic = isOn(L"ss:Italic");
  style.isBold = isOn(L"ss:Bold");
  if (readText(font, L"ss:Color", text)) parseXmlColour(text, style.fontColor);
  if (readText(font, L"ss:Underline", text))
    style.underline = text == L"Single" ? 1 : text == L"Double" ? 2 : 0;
}

XmlStyle readStyle(const CVrXmlElement& element) {
  XmlStyle style;
  readText(element, L"ss:Parent", style.parentId);
  if (const CVrXmlElement* alignment = element.child(L"Alignment")) {
    readText(*alignment, L"ss:Vertical", style.vertical);
    readText(*alignment, L"ss:Horizontal", style.horizontal);
    style.rotation = integerAt(*alignment, L"ss:Rotate");
  }
  if (const CVrXmlElement* font = element.child(L"Font")) readFont(*font, style);
  KxString color;
  const CVrXmlElement* interior = element.child(L"Interior");
  if (interior && readText(*interior, L"ss:Color", color)) {
    // Set even when the colour can't be read: the style then stays white and inherits no other
    // colour.
    style.hasInteriorColor = true;
    parseXmlColour(color, style.interiorColor);
  }
  if (const CVrXmlElement* format = element.child(L"NumberFormat"))
    readText(*format, L"ss:Format", style.numberFormat);
  return style;
}

}  // namespace

void readXmlStyles(COleItemAgentExcel& agent, const CVrXmlElement& styles) {
  for (int i = 0; i < styles.childCount(); ++i) {
    const CVrXmlElement& element = *styles.childAt(i);
    KxString id;
    if (!(element.name() == L"Style") || !readText(element, L"ss:ID", id)) continue;
    // When an id comes twice, emplace keeps the first style.
    agent.styles.emplace(id.view(), readStyle(element));
  }
}

// Each group comes whole or not at all.
void inheritStyle(XmlStyle& style, const XmlStyle& parent) {
  // The vertical alignment speaks for its group: while it is empty, the horizontal one and the
  // rotation are replaced too, even if the style had them.
  if (style.vertical.isEmpty() && !parent.vertical.isEmpty()) {
    style.vertical = parent.vertical;
    style.horizontal = parent.horizontal;
    style.rotation = parent.rotation;
  }
  // Likewise the font name decides for size, colour, bold, italic and underline together.
  if (style.fontName.isEmpty() && !parent.fontName.isEmpty()) {
    style.fontName = parent.fontName;
    style.fontSize = parent.fontSize;
    style.fontColor = parent.fontColor;
    style.isBold = parent.isBold;
    style.isItalic = parent.isItalic;
    style.underline = parent.underline;
  }
  if (style.numberFormat.isEmpty()) style.numberFormat = parent.numberFormat;
  if (!style.hasInteriorColor) {
    style.hasInteriorColor = parent.hasInteriorColor;
    style.interiorColor = parent.interiorColor;
  }
}

void inheritDefaultStyle(COleItemAgentExcel& agent) {
  // A copy of the default style, which must itself be left out of the loop because it has nothing
  // to inherit.
  const std::optional<XmlStyle> usual = agent.findXmlStyle(L"Default");
  if (!usual) return;
  for (auto& [id, style] : agent.styles)
    if (id != L"Default") inheritStyle(style, *usual);
}
