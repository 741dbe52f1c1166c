/*
 * Translates formulas between the signs a user types and the stored form, which has decimal points
 * and no thousands signs. Typed text is split into words, numbers and single characters, and each
 * number is tried against several ways of writing. One that reads differently by the user's signs
 * and with a decimal point is stored with a question mark behind it, and both readings are kept
 * for the caller. Showing a formula puts the decimal commas back.
 */
#include "strings/formula_numbers.h"

#include <algorithm>
#include <optional>

#include "strings/characters.h"
#include "strings/width.h"

namespace {

constexpr std::wstring_view kDigits = L"0123456789";
constexpr wchar_t kInDoubt = L'?';  // behind a number

bool hasDecimalCommas(const text::FormulaSigns& own) { return own.decimal == L','; }

// Counts the digits from a place on; 0 when the place lies behind the end, so callers needn't
// check.
std::size_t digitsAt(std::wstring_view text, std::size_t start) {
  return std::min(text.find_first_not_of(kDigits, start), text.size()) - std::min(start, text.size());
}

// Digits with signs between them, as in 1.234,50 or ,5. With commas before decimals, blanks may stand between
// thousands.
std::size_t lengthOfNumber(std::wstring_view text, const text::FormulaSigns& own) {
  std::size_t length = digitsAt(text, 0);
  while (length < text.size()) {
    // A sign belongs to the number only with digits behind it. In "1.234,50" the length grows from
    // 1 to 5 to 8, while "1," ends after the 1.
    const std::size_t behind = digitsAt(text, length + 1);
    const bool isSign = text[length] == L'.' || text[length] == L',';
    const bool isBetweenThousands =
        text[length] == L' ' && length > 0 && behind == 3 && hasDecimalCommas(own);
    if (behind == 0 || (!isSign && !isBetweenThousands)) break;
    length += 1 + behind;
  }
  return length;
}

// With a point and nothing between thousands; none when it isn't written with these signs.
std::optional<std::wstring> numberWith(wchar_t decimal, std::wstring_view thousands,
                                       std::wstring_view typed) {
  const std::size_t end = std::min(typed.find(decimal), typed.size());
  const std::size_t first = digitsAt(typed, 0);
  const bool isGrouped = first < end;
  // Thousands need a first group of one to three digits that doesn't begin with 0, so "0,123" is
  // no grouped number.
  if (isGrouped && (first > 3 || typed[0] == L'0')) return std::nullopt;
  std::wstring plain;
  for (std::size_t i = 0; i < typed.size(); ++i) {
    // Counts back from the decimal sign: in "1,234.50" that is at 5, so the comma at 1 is four
    // places before it. In "12,34" the 2 stands where a sign must be, and the reading fails.
    const bool isBetweenThousands = isGrouped && i > 0 && i < end && (end - i) % 4 == 0;
    if (i == end)
      plain += L'.';
    else if (!isBetweenThousands && text::isDigit(typed[i]))
      plain += typed[i];
    else if (!isBetweenThousands || thousands.find(typed[i]) == thousands.npos)
      return std::nullopt;
  }
  return plain;
}

std::optional<std::wstring> ownNumber(std::wstring_view typed, const text::FormulaSigns& own) {
  if (!hasDecimalCommas(own)) return numberWith(L'.', L",", typed);
  // Points separate thousands if the user's signs say so, or if a comma shows that they can't be
  // the decimal sign.
  const bool mayHavePoints = own.thousands == L'.' || typed.find(L',') != typed.npos;
  return numberWith(L',', mayHavePoints ? L". " : L" ", typed);
}

}  // namespace

std::size_t text::lengthOfWord(std::wstring_view text) {
  const auto end = std::find_if(text.begin(), text.end(), [](wchar_t c) {
    return !text::isDigit(c) && !(c >= L'A' && c <= L'Z') && !(c >= L'a' && c <= L'z') && c != L'$';
  });
  return static_cast<std::size_t>(end - text.begin());
}

text::FormulaToStore::FormulaToStore(std::wstring_view typed, const text::FormulaSigns& own) {
  const std::wstring formula = text::inPlainWidth(typed);
  for (std::wstring_view rest = formula; !rest.empty();) {
    // What begins with a letter or $ is taken whole, so the 1 in "A1" isn't read as a number.
    const std::size_t word = text::isDigit(rest[0]) ? 0 : lengthOfWord(rest);
    const std::size_t length = word > 0 ? 0 : lengthOfNumber(rest, own);
    // Takes at least one character, or the loop would never end at a sign such as "+".
    const std::wstring part(rest.substr(0, std::max<std::size_t>(word + length, 1)));
    rest.remove_prefix(part.size());
    if (length == 0) {
      stored += part == L";" && hasDecimalCommas(own) ? L"," : part;
      continue;
    }
    const auto number = ownNumber(part, own), withPoint = numberWith(L'.', L"", part);
    // With points between thousands, "1.234" is 1234 by the user's signs and also a number with a
    // point. It is stored as "1.234?" with "1234" as the other reading. A later number in doubt
    // replaces the one noted here.
    if (withPoint && number && number != withPoint) {
      stored += part + kInDoubt;
      inDoubt = part;
      inDoubtStored = *number;
    } else {
      // A reading with a point comes first, then the user's own, then commas between thousands.
      // What fits none stays as typed.
      stored += withPoint ? part : number ? *number : numberWith(L'.', L",", part).value_or(part);
    }
  }
}

std::wstring text::formulaToShow(std::wstring_view stored, const text::FormulaSigns& own) {
  std::wstring shown(stored);
  if (!hasDecimalCommas(own)) return shown;
  for (std::size_t i = 0; i + 1 < shown.size(); ++i) {
    const std::size_t behind = i + 1 + digitsAt(shown, i + 1);
    // A number in doubt keeps its point, as it was typed that way: "1.5" is shown as "1,5", but
    // "1.234?" as it is.
    const bool isInDoubt = behind < shown.size() && shown[behind] == kInDoubt;
    if (shown[i] == L'.' && text::isDigit(shown[i + 1]) && !isInDoubt) shown[i] = L',';
  }
  return shown;
}
