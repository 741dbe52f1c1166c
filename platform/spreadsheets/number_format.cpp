/*
 * Cuts the code of a number format into sections at its semicolons, and the sections into pieces
 * that stand for digits, dates, words or themselves. sectionsOf runs a FormatReader, which eats
 * the code from the front: its methods share rest_, the part still unread, and put their pieces
 * into the last of sections_. Some brackets yield no piece but set the condition, language or
 * numerals of the section they stand in. FormatSection then tells whether a section shows a date
 * and whether its condition fits a number.
 */
#include "platform/spreadsheets/number_format.h"

#include <unicode/uloc.h>

#include <algorithm>
#include <cstdlib>
#include <cwchar>

#include "platform/spreadsheets/regional_formats.h"
#include "strings/characters.h"

namespace {

// The letters a and g are missing here, as readLetter counts them only in some runs.
constexpr std::wstring_view kDayLetters = L"ymdhse", kDigits = L"0#?.,%/";

bool isOneOf(std::wstring_view letters, wchar_t c) { return letters.find(c) != letters.npos; }

// A language by its number in hexadecimal digits, such as 407, or by its name, such as de-DE.
std::optional<std::string> languageNamed(const std::string& code) {
  constexpr int kLongest = 100;
  char language[kLongest] = "";
  UErrorCode status = U_ZERO_ERROR;
  // At least one digit is needed, since a name such as de consists of hexadecimal letters too.
  const bool isNumber = code.find_first_not_of("0123456789abcdefABCDEF") == code.npos &&
                        code.find_first_of("0123456789") != code.npos;
  int read = static_cast<int>(code.size());
  if (isNumber)
    uloc_getLocaleForLCID(static_cast<std::uint32_t>(std::strtoul(code.c_str(), nullptr, 16) & 0xFFFF),
                          language, kLongest, &status);
  else
    uloc_forLanguageTag(code.c_str(), language, kLongest, &read, &status);
  // No value means that this is no language, so that readCurrency looks further on. An empty text
  // means a number that ICU can't turn into a locale.
  if (!isNumber && (U_FAILURE(status) || read == 0 || read < static_cast<int>(code.size()))) return {};
  return U_SUCCESS(status) ? language : "";
}

// Reads a code from its start to its end.
class FormatReader {
 public:
  explicit FormatReader(std::wstring_view format) : rest_(format) {}

  std::vector<FormatSection> read() {
    while (!rest_.empty()) readNext();
    // This empties the reader, so it can run only once.
    return std::move(sections_);
  }

 private:
  void readNext() {
    // Whole words go before single letters; otherwise the M of AM/PM would become a code for
    // months or minutes.
    for (const std::wstring_view word : {L"General", L"Standard", L"G/通用格式"})
      if (startsWith(word)) return add(FormatPiece::General, take(word.size()));
    for (const std::wstring_view words : {L"AM/PM", L"A/P", L"上午/下午", L"午前/午後"})
      if (startsWith(words)) return add(FormatPiece::HalfDay, take(words.size()));
    const wchar_t c = rest_[0];
    if (c == L'"') return readQuoted();
    if (c == L'[') return readBracket();
    take(1);
    if (c == L';') {
      sections_.emplace_back();
    } else if (isOneOf(L"\\!_*", c) && !rest_.empty()) {
      // A blank as wide as the letter, and one letter that would fill the cell.
      const std::wstring next = take(1);
      // So "_)" gives a blank, "\d" the letter d and "*-" nothing.
      if (c != L'*') add(FormatPiece::Literal, c == L'_' ? L" " : next);
    } else if (c == L'@') {
      add(FormatPiece::Text, L"@");
    } else if (c == L'E' && !rest_.empty() && isOneOf(L"+-", rest_[0])) {
      // The piece keeps just the sign: "E+00" becomes Exponent "+" and Code "00".
      add(FormatPiece::Exponent, take(1));
    } else {
      readLetter(c);
    }
  }

  // Takes a run of the same letter, in either case, as one piece: "#,##0" becomes "#", ",", "##"
  // and "0". A run that is no code gets back the case of its first letter.
  void readLetter(wchar_t c) {
    const wchar_t lower = text::toLower(c);
    std::wstring letters(1, lower);
    while (!rest_.empty() && text::toLower(rest_[0]) == lower) letters += text::toLower(take(1)[0]);
    const bool isWeekday = lower == L'a' && letters.size() > 2;
    const bool isEra = lower == L'g' && startsWith(L"e");
    if (isOneOf(kDayLetters, lower) || isOneOf(kDigits, c) || isWeekday || isEra)
      add(FormatPiece::Code, letters);
    else
      add(FormatPiece::Literal, std::wstring(letters.size(), c));
  }

  void readQuoted() {
    // Without a closing quote the text goes on to the end of the code; take allows for a count
    // beyond it.
    const std::size_t end = std::min(rest_.find(L'"', 1), rest_.size());
    add(FormatPiece::Literal, std::wstring(rest_.substr(1, end - 1)));
    take(end + 1);
  }

  // Decides by the first letters within the brackets. They are compared in lower case, but a
  // currency must keep its own, hence the two copies. What fits no branch, such as a colour, is
  // dropped.
  void readBracket() {
    const std::size_t end = std::min(rest_.find(L']'), rest_.size());
    const std::wstring original(rest_.substr(1, end - 1)), inside = text::lower(original);
    take(end + 1);
    if (inside.empty()) return;
    if (inside[0] == L'$')
      readCurrency(original);
    else if (isOneOf(L"<>=", inside[0]))
      readCondition(inside);
    else if (inside.size() == 6 && inside.starts_with(L"dbnum") && isOneOf(L"123", inside[5]))
      sections_.back().numerals = static_cast<Numerals>(inside[5] - L'0');
    else if (isOneOf(L"hms", inside[0]) && inside.find_first_not_of(inside[0]) == inside.npos)
      add(FormatPiece::Elapsed, inside);
  }

  // Such as "$€-407", "$€-de-DE" or "$-es-ES_tradnl". Both parts can be missing, as in "$-,107".
  void readCurrency(const std::wstring& inside) {
    std::size_t dash = inside.find(L'-');
    // A dash may belong to the currency itself, so the search goes on until a language follows
    // one. In "$€-407" the dash is at 2, the code is "407" and the currency "€". When no dash
    // fits, all that follows the $ is currency.
    for (; dash != inside.npos; dash = inside.find(L'-', dash + 1)) {
      const std::wstring code = inside.substr(dash + 1, inside.find_first_of(L",_", dash) - dash - 1);
      if (code.empty() && dash == 1) break;
      // The long date and the time of the user's own region.
      for (const std::wstring_view date : {L"F800", L"x-sysdate"})
        if (text::equalNoCase(code, date)) return replaceBy(regionalFormat(text::DateForm::Long));
      for (const std::wstring_view time : {L"F400", L"x-systime"})
        if (text::equalNoCase(code, time)) return replaceBy(regionalFormat(text::DateForm::Time));
      const auto language = languageNamed(text::toUtf8(code));
      if (!language) continue;
      if (!language->empty()) sections_.back().language = *language;
      break;
    }
    const std::wstring currency = inside.substr(1, std::min(dash, inside.size()) - 1);
    if (!currency.empty()) add(FormatPiece::Literal, currency);
  }

  void replaceBy(std::wstring_view code) {
    // The rest of this section is skipped, but not its semicolon, which must still open the next
    // one. Condition, language and numerals stay as they are.
    rest_.remove_prefix(std::min(rest_.find(L';'), rest_.size()));
    sections_.back().pieces = FormatReader(code).read().front().pieces;
  }

  void readCondition(const std::wstring& inside) {
    // ">=100" gives ">=" and 100; without a number wcstod gives 0.
    const std::size_t number = std::min(inside.find_first_not_of(L"<>="), inside.size());
    sections_.back().condition =
        FormatSection::Condition{inside.substr(0, number), std::wcstod(inside.c_str() + number, nullptr)};
  }

  bool startsWith(std::wstring_view word) const {
    return text::equalNoCase(rest_.substr(0, word.size()), word);
  }

  std::wstring take(std::size_t count) {
    const std::wstring taken(rest_.substr(0, count));
    rest_.remove_prefix(std::min(count, rest_.size()));
    return taken;
  }

  void add(FormatPiece::Kind kind, std::wstring text) {
    sections_.back().pieces.push_back({kind, std::move(text)});
  }

  std::wstring_view rest_;
  // One section from the start, so that back() is valid and an empty code still yields one.
  std::vector<FormatSection> sections_{1};
};

}  // namespace

bool FormatSection::Condition::holds(double value) const {
  // For ">=" and 100, the value 100 holds by the equals sign and 101 by the first letter. "<>" is
  // handled first, or its "<" would count as below.
  const bool isEqual = value == number;
  if (comparison == L"<>") return !isEqual;
  return (isEqual && comparison.find(L'=') != comparison.npos) || (value < number && comparison[0] == L'<') ||
         (value > number && comparison[0] == L'>');
}

bool FormatSection::has(FormatPiece::Kind kind) const {
  return std::any_of(pieces.begin(), pieces.end(),
                     [&](const FormatPiece& piece) { return piece.kind == kind; });
}

bool FormatSection::isDate() const {
  // The first letter of a piece is enough, as its letters are alike. A d in quotes is a Literal
  // and doesn't count.
  const auto hasOneOf = [this](std::wstring_view letters) {
    return std::any_of(pieces.begin(), pieces.end(), [&](const FormatPiece& piece) {
      return piece.kind == FormatPiece::Code && isOneOf(letters, piece.text[0]);
    });
  };
  // A year alone, such as that of a budget, may be one of an era.
  return has(FormatPiece::Elapsed) || has(FormatPiece::HalfDay) || hasOneOf(L"ymdhsag") ||
         (hasOneOf(L"e") && !hasOneOf(L"0#?"));
}

std::vector<FormatSection> sectionsOf(std::wstring_view format) { return FormatReader(format).read(); }
