/*
 * Writes character and paragraph formats as codes for multiline-text contents, as differences: a
 * property gets a code when it departs from the base or the previous paragraph, so equal formats
 * give an empty string. Numbers pass through formatNumber(). Character heights and paragraph
 * lengths are written relative to a text height, so a height of zero leaves them out.
 * heightAsRead() repeats the rounding of the height code and tells which height the contents will
 * give back.
 */
#include "text/model/format_codes.h"

#include <array>
#include <charconv>

#include "text/model/tolerance.h"

KxString formatNumber(double value) {
  // Even the largest double fits: 309 digits, a point, six decimals and a sign make 317
  // characters.
  std::array<char, 400> buffer;
  const auto [end, error] =
      std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed, 6);
  std::wstring number(buffer.data(), end);
  // 2.500000 becomes 2.5 and 3.000000 becomes 3. Infinity has no point and passes as it is.
  if (number.find(L'.') != std::wstring::npos) {
    number.erase(number.find_last_not_of(L'0') + 1);
    if (number.back() == L'.') number.pop_back();
  }
  return number;
}

KxString escapeStackText(const KxString& text) {
  std::wstring escaped;
  for (std::size_t i = 0; i < text.view().size(); ++i) {
    const wchar_t c = text.view()[i];
    // Drops the backslash alone; the S is copied in the next round, so \S1/2 becomes S1\/2.
    if (text.view().substr(i, 2) == L"\\S") continue;  // would start another stack
    if (c == L'/' || c == L'#' || c == L'^' || c == L'~') escaped += L'\\';
    escaped += c;
    // A backslash takes its next character along, so an escaped separator isn't escaped twice. One
    // at the very end is doubled, or it would escape whatever follows the text.
    if (c == L'\\') escaped += i + 1 < text.view().size() ? text.view()[++i] : c;
  }
  return escaped;
}

namespace {

KxString fontCode(const TextEditorCharAttributes& attributes) {
  KxString code;
  if (!attributes.isShxFont())
    return code.format(L"\\f%s|b%d|i%d|c%d|p%d;", attributes.font(), attributes.isBold(),
                       attributes.isItalic(), attributes.charset(), attributes.pitchAndFamily());
  if (!attributes.hasBigFont()) return code.format(L"\\F%s|c%d;", attributes.font(), attributes.charset());
  return code.format(L"\\F%s,%s|c%d;", attributes.font(), attributes.bigFont(), attributes.charset());
}

KxString colorCode(const KxCmEntityColor& color) {
  KxString code;
  code.format(L"\\C%d;", static_cast<short>(color.colorIndex()));
  // Red is the lowest byte: red 255, green 128 and blue 0 give 33023.
  if (color.isByColor())
    code += KxString().format(L"\\c%d;", color.blue() << 16 | color.green() << 8 | color.red()).view();
  return code;
}

bool hasSameFont(const TextEditorCharAttributes& a, const TextEditorCharAttributes& b) {
  return a.isBold() == b.isBold() && a.isItalic() == b.isItalic() && a.font() == b.font() &&
         a.charset() == b.charset() && a.pitchAndFamily() == b.pitchAndFamily() && a.bigFont() == b.bigFont();
}

}  // namespace

KxString characterCodes(const TextEditorCharAttributes& attributes, const TextEditorCharAttributes& base) {
  KxString codes;
  const auto line = [&](bool on, bool was, const wchar_t* start, const wchar_t* end) {
    if (on != was) codes += on ? start : end;
  };
  const auto number = [&](double value, double was, const wchar_t* form) {
    if (!isSame(value, was)) codes += KxString().format(form, formatNumber(value)).view();
  };
  line(attributes.isUnderline(), base.isUnderline(), L"\\L", L"\\l");
  line(attributes.isOverline(), base.isOverline(), L"\\O", L"\\o");
  line(attributes.isStrikethrough(), base.isStrikethrough(), L"\\K", L"\\k");
  number(attributes.oblique(), base.oblique(), L"\\Q%s;");
  number(attributes.tracking(), base.tracking(), L"\\T%s;");
  number(attributes.widthFactor(), base.widthFactor(), L"\\W%s;");
  if (!hasSameFont(attributes, base)) codes += fontCode(attributes).view();
  // A factor of the base: 5 over 2.5 gives \H2x;.
  if (!isSame(attributes.height(), base.height()) && base.height() != 0)
    number(attributes.height() / base.height(), 1, L"\\H%sx;");
  if (attributes.color() != base.color()) codes += colorCode(attributes.color()).view();
  return codes;
}

double heightAsRead(double height, double base) {
  if (base == 0 || isSame(height, base)) return base;
  // Height 1 over base 3 is written as 0.333333 and reads as 0.999999. A factor that rounds to
  // zero gives the base.
  const double factor = std::wcstod(formatNumber(height / base), nullptr);
  return factor > 0 ? base * factor : base;
}

namespace {

constexpr const wchar_t* kSpacingLetters[] = {L"", L"se", L"sa", L"sm"};
constexpr const wchar_t* kAlignmentLetters[] = {L"q*", L"ql", L"qc", L"qr", L"qj", L"qd"};
constexpr const wchar_t* kTabLetters[] = {L"", L"c", L"r", L"D.", L"D,", L"D "};

template <std::size_t count>
const wchar_t* lettersOf(const wchar_t* const (&letters)[count], unsigned value, const wchar_t* other) {
  return value < count ? letters[value] : other;
}

// One paragraph's code as it grows.
class ParagraphCode {
 public:
  explicit ParagraphCode(double textHeight) : textHeight_(textHeight) {}

  void length(std::wstring_view letters, double value) {
    if (textHeight_ != 0) item(letters, formatNumber(value / textHeight_));
  }
  void item(std::wstring_view letters, const KxString& value = {}) {
    text_ += letters;
    text_ += value.view();
    text_ += L",";
  }
  void tabStops(const TextEditorTabStops& stops) {
    if (stops.count() == 0) return item(L"tz");
    // Without lengths a bare t would be left, which finished() would overwrite.
    if (textHeight_ == 0) return;
    text_ += L"t";
    // At text height 2.5, stops at 5 and 10 of types 0 and 1 give t2,c4,.
    for (const TextEditorTabStop& stop : stops) length(lettersOf(kTabLetters, stop.type, L""), stop.position);
  }

  KxString finished(bool isFirstCode) {
    if (text_.empty()) return {};
    // Items end in a comma, and the last comma becomes the end of the code.
    text_.back() = L';';
    return (isFirstCode ? L"\\px" : L"\\p") + text_;
  }

 private:
  double textHeight_;
  std::wstring text_;
};

}  // namespace

KxString paragraphCodes(const TextEditorParagraphFormat& format, const TextEditorParagraphFormat* previous,
                        double textHeight, bool isFirstCode) {
  const TextEditorParagraphFormat base = previous ? *previous : TextEditorParagraphFormat();
  ParagraphCode code(textHeight);
  if (!isSame(format.firstIndent, base.firstIndent) || !isSame(format.leftIndent, base.leftIndent)) {
    // The first indent is written relative to the left one, so a change of either writes it again:
    // first 5 and left 10 at height 2.5 give i-2,l4,.
    code.length(L"i", format.firstIndent - format.leftIndent);
    if (previous || !isZero(format.leftIndent)) code.length(L"l", format.leftIndent);
  }
  if (!isSame(format.rightIndent, base.rightIndent)) code.length(L"r", format.rightIndent);
  if (!isSame(format.spaceBefore, base.spaceBefore)) code.length(L"b", format.spaceBefore);
  if (!isSame(format.spaceAfter, base.spaceAfter)) code.length(L"a", format.spaceAfter);

  // The spacing factor isn't a length, so it is written even when the text height is zero.
  const TextEditorLineSpacing& spacing = format.lineSpacing;
  if (spacing.style == 0 && base.lineSpacing.style != 0)
    code.item(L"s*");
  else if (spacing.style != 0 && !(spacing == base.lineSpacing))
    code.item(lettersOf(kSpacingLetters, spacing.style, L""), formatNumber(spacing.factor));
  if (format.alignment != base.alignment) code.item(lettersOf(kAlignmentLetters, format.alignment, L"ql"));
  if (!(format.tabStops == base.tabStops)) code.tabStops(format.tabStops);
  return code.finished(isFirstCode);
}
