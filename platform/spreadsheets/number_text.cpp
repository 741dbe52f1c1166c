/*
 * Turns numbers and texts into what a cell shows in a given format. numberText reads the format
 * into sections, sets aside the one for texts and lets choose pick among the others by condition
 * or sign. The chosen section then decides the way: general text, a day or time, or decimals.
 * Whatever is not finite, or finds no section, is shown in general form.
 */
#include "platform/spreadsheets/number_text.h"

#include <cmath>

#include "platform/spreadsheets/day_text.h"
#include "platform/spreadsheets/decimal_text.h"

namespace {

constexpr struct {
  std::wstring_view name;
  std::wstring_view code;
} kNamedFormats[] = {{L"Standard", L"#,##0.00"},
                     {L"Scientific", L"0.00E+00"},
                     {L"Percent", L"0.00%"},
                     {L"Fixed", L"0.00"},
                     {L"Short Date", L"yyyy/m/d"}};

// A name must match in full and in case. "Standard" alone therefore means two decimals here, while
// FormatReader takes that word within a longer code for General.
std::vector<FormatSection> readFormat(std::wstring_view format) {
  for (const auto& named : kNamedFormats)
    if (format == named.name) return sectionsOf(named.code);
  return sectionsOf(format);
}

// The last section when it isn't one for numbers.
const FormatSection* textSection(const std::vector<FormatSection>& sections) {
  // A format that is just "@" has such a section and none for numbers.
  return sections.size() > 3 || sections.back().has(FormatPiece::Text) ? &sections.back() : nullptr;
}

std::wstring withGeneral(const FormatSection& section, const std::wstring& shown) {
  std::wstring text;
  for (const FormatPiece& piece : section.pieces)
    text += piece.kind == FormatPiece::General || piece.kind == FormatPiece::Text ? shown : piece.text;
  return text;
}

struct Choice {
  const FormatSection* section;
  bool isWithoutSign;  // the section says itself what is below 0
};

// The result points into sections, which must outlive it, and count must be at least 1. With
// "0;(0)", -5 takes the second section, whose brackets stand for the sign; with "0" alone it keeps
// its minus.
Choice choose(const std::vector<FormatSection>& sections, std::size_t count, double number) {
  if (sections[0].condition || (count > 1 && sections[1].condition)) {
    for (std::size_t i = 0; i < count; ++i) {
      const auto& condition = sections[i].condition;
      // A section without a condition takes whatever those before it have left.
      if (!condition || condition->holds(number))
        return {&sections[i], condition && condition->comparison[0] == L'<' && condition->number <= 0};
    }
    return {nullptr, false};
  }
  if (count > 1 && number < 0) return {&sections[1], true};
  return {&sections[count > 2 && number == 0 ? 2 : 0], false};
}

// With "0.00", -0.001 is shown as 0.00 and counts as nothing. A text without a 0 doesn't, so it
// keeps its sign.
bool isNothing(std::wstring_view text) {
  return text.find(L'0') != text.npos && text.find_first_of(L"123456789") == text.npos;
}

}  // namespace

bool isDateFormat(std::wstring_view format) { return readFormat(format).front().isDate(); }

double countedFrom1904(double number, std::wstring_view format) {
  constexpr int kFrom1900To1904 = 1462;
  const FormatSection section = readFormat(format).front();
  // Day 0 becomes 1462, but 36 elapsed hours, which are 1.5, stay 1.5.
  return section.isDate() && !section.has(FormatPiece::Elapsed) ? number + kFrom1900To1904 : number;
}

std::wstring formattedText(std::wstring_view text, std::wstring_view format) {
  const std::vector<FormatSection> sections = readFormat(format);
  const FormatSection* section = textSection(sections);
  // A section without a Text piece shows its own words instead, or nothing at all.
  return section ? withGeneral(*section, std::wstring(text)) : std::wstring(text);
}

std::wstring numberText(double number, std::wstring_view format) {
  const std::vector<FormatSection> sections = readFormat(format);
  const std::size_t count = sections.size() - (textSection(sections) ? 1 : 0);
  if (format.empty() || !std::isfinite(number) || count == 0) return generalText(number);
  const auto [section, isWithoutSign] = choose(sections, std::min<std::size_t>(count, 3), number);
  if (!section) return generalText(number);
  const std::wstring sign = number < 0 && !isWithoutSign ? L"-" : L"";
  const Numerals numerals = section->numerals;
  // A section with nothing but numerals, such as "[DBNum1]", has no pieces but still shows the
  // number.
  if (section->has(FormatPiece::General) || (section->pieces.empty() && numerals != Numerals::Usual)) {
    std::wstring text = readOut(generalText(std::abs(number)), numerals);
    // A ten that begins a number is one ten, unlike that of a date.
    if (text.starts_with(L'十')) text.insert(0, L"一");
    return sign + (section->pieces.empty() ? text : withGeneral(*section, text));
  }
  if (section->isDate()) {
    constexpr double kAfterYear9999 = 2958466;
    // generalText gets the number with its sign here, as the one worked out above isn't added.
    return number < 0 || number >= kAfterYear9999 ? generalText(number) : dayText(number, *section);
  }
  const std::wstring shown = decimalText(std::abs(number), *section);
  // What rounds to nothing has no sign.
  return digitByDigit(isNothing(shown) ? shown : sign + shown, numerals);
}
