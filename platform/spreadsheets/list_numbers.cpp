/*
 * Finds out whether a list writes its decimals behind a comma or a point. toldBy judges a single
 * cell, Evidence gathers what the cells tell together, and ListNumbers::find weighs that against
 * what earlier calls have left in its fields. Numbers that can be read both ways, such as 1,250,
 * don't decide alone but settle the sign once they have been read with it. After that, only a new
 * text with a comma that contradicts the sign, or another separator, can change it.
 */
#include "platform/spreadsheets/list_numbers.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

constexpr std::wstring_view kNumberDigits = L"0123456789";

// What a cell holds beside its number: a currency or a unit, but no sentence, and no point as dates have it.
bool isAmount(std::wstring_view before, std::wstring_view behind) {
  constexpr std::size_t kLongest = 6;
  return before.size() <= kLongest && behind.size() <= kLongest && before.find(L'.') == before.npos &&
         !behind.starts_with(L'.') && before.find(L' ') == before.npos && behind.find(L' ') == behind.npos;
}

bool isInThousands(std::wstring_view whole, wchar_t thousands) {
  std::size_t end = whole.find(thousands);
  // A missing sign gives npos, which is above 3, so this covers it too. For "1,234,567" the loop
  // visits 1 and 5 and ends at 9; "1,23" fails because three digits don't fit behind its comma.
  if (end == 0 || end > 3 || whole[0] == L'0') return false;
  for (; end < whole.size(); end += 4)
    if (whole[end] != thousands || whole.substr(end + 1, 3).find_first_not_of(kNumberDigits) != whole.npos ||
        end + 3 >= whole.size())
      return false;
  return true;
}

// Whether only decimals can stand behind the sign. 1,234 may be either.
bool showsDecimals(std::wstring_view number, wchar_t sign, wchar_t thousands) {
  const std::size_t at = number.find(sign);
  // Without the sign, repeated thousands still tell: 1.234.567 has points between thousands, which
  // leaves the comma for decimals.
  if (at == number.npos)
    return std::count(number.begin(), number.end(), thousands) > 1 && isInThousands(number, thousands);
  const std::wstring_view whole = number.substr(0, at), decimals = number.substr(at + 1);
  if (whole.empty() || decimals.find_first_not_of(kNumberDigits) != decimals.npos) return false;
  if (whole.find(thousands) != whole.npos) return isInThousands(whole, thousands);
  // Three decimals are open in 1,234, but not in 1234,567 or 0,125, whose whole parts can't stand
  // before a sign for thousands.
  return decimals.size() != 3 || whole.size() > 3 || whole[0] == L'0';
}

// What the number in a cell tells of the sign before decimals. 1,250 may have either.
enum class Tells { Nothing, Either, Comma, Point };

Tells toldBy(std::wstring_view cell) {
  const std::size_t first = cell.find_first_of(kNumberDigits), last = cell.find_last_of(kNumberDigits);
  if (first == cell.npos) return Tells::Nothing;
  const std::wstring_view number = cell.substr(first, last + 1 - first);
  const std::wstring_view behind = text::trim(cell.substr(last + 1));
  // Apostrophes can only group thousands, so 1'250.50 tells of a point, while 1'250 tells nothing.
  if (const std::size_t thousands = number.find_first_of(L"'\u2019"); thousands != number.npos) {
    const std::size_t sign = number.find_first_of(L".,");
    if (sign == number.npos || !showsDecimals(number, number[sign], number[thousands])) return Tells::Nothing;
    return number[sign] == L',' ? Tells::Comma : Tells::Point;
  }
  if (number.find_first_not_of(L"0123456789.,") != number.npos ||
      !isAmount(text::trim(cell.substr(0, first)), behind))
    return Tells::Nothing;
  const bool isWhole = behind.starts_with(L",-") || behind.starts_with(L",\u2013");  // 12,- has no cents
  if (isWhole || showsDecimals(number, L',', L'.')) return Tells::Comma;
  if (showsDecimals(number, L'.', L',')) return Tells::Point;
  // 1,250 has one sign and may be either. 1.2.2024 has two and fits no pattern above, so a date
  // tells nothing, and neither does 42.
  const auto signs =
      std::count_if(number.begin(), number.end(), [](wchar_t c) { return c == L'.' || c == L','; });
  return signs == 1 ? Tells::Either : Tells::Nothing;
}

bool hasComma(std::wstring_view cell) { return cell.find(L',') != cell.npos; }

// What the cells of a list tell.
struct Evidence {
  explicit Evidence(const std::set<std::wstring>& known) : known_(known) {}

  void add(const ListCell& cell) {
    const Tells told = toldBy(cell.text);
    const bool isComma = hasComma(cell.text);
    if (told == Tells::Either) {
      hasEither = true;
      hasEitherComma = hasEitherComma || isComma;
    } else if (told != Tells::Nothing) {
      (told == Tells::Comma ? showsCommas : showsPoints) = true;
      auto& news = told == Tells::Comma ? newDecimalComma : newCommaInThousands;
      // Only the first new text with a comma is kept for each reading. 3.20 and 1.234.567 have no
      // comma and so never become the reason for a change.
      if (isComma && !news && !known_.contains(cell.text)) news = cell;
    }
  }

  bool showsCommas = false, showsPoints = false;  // before decimals
  bool hasEither = false;                         // 1.250 or 1,250
  bool hasEitherComma = false;                    // 1,250
  std::optional<ListCell> newDecimalComma, newCommaInThousands;

 private:
  // Refers to the set in ListNumbers, which outlives the Evidence that find makes.
  const std::set<std::wstring>& known_;
};

bool hasSeveralColumns(const DelimitedText& list) {
  for (int row = 0; row < list.rows(); ++row)
    if (list.columns(row) > 1) return true;
  return false;
}

// In the first of several columns, points are those of positions such as 1.1 unless it has a 1.250 too.
bool hasPositions(const DelimitedText& list) {
  if (!hasSeveralColumns(list)) return false;
  for (int row = 0; row < list.rows(); ++row)
    if (toldBy(list.cell(row, 0)) == Tells::Either) return false;
  return true;
}

Evidence evidenceIn(const DelimitedText& list, const std::set<std::wstring>& known) {
  Evidence evidence(known);
  // No column is -1, so then all cells count. Otherwise those of column 0 need a comma to count.
  const int first = hasPositions(list) ? 0 : -1;
  for (int row = 0; row < list.rows(); ++row)
    for (int column = 0; column < list.columns(row); ++column) {
      const ListCell cell{row, column, list.cell(row, column)};
      if (column != first || hasComma(cell.text)) evidence.add(cell);
    }
  return evidence;
}

// 0 for a single column, which has none.
wchar_t separatorOf(const DelimitedText& list) { return hasSeveralColumns(list) ? list.separator() : 0; }

wchar_t firstDecimal(const DelimitedText& list, const Evidence& evidence, wchar_t known) {
  // The order matters: one certain comma outweighs any number of certain points.
  if (evidence.showsCommas) return L',';
  if (evidence.showsPoints) return L'.';
  const wchar_t separator = separatorOf(list);
  if (evidence.hasEitherComma && separator == L';') return L',';
  return known ? known : separator == L',' ? L'.' : text::ownNumberSigns().decimal;
}

// Tabs tell nothing.
wchar_t usualDecimalBeside(wchar_t separator, wchar_t known) {
  return separator == L';' ? L',' : separator == L',' ? L'.' : known;
}

}  // namespace

void ListNumbers::find(const DelimitedText& list) {
  const Evidence evidence = evidenceIn(list, known);
  const wchar_t present = separatorOf(list);
  changedBy.reset();
  // Needs a sign and a separator from before and one now. A single column has 0 and never counts
  // as written anew.
  isWrittenAnew = decimal && separator && present && separator != present;
  if (isWrittenAnew && !isOurs) {
    // The usual sign goes in as what is known, so firstDecimal below falls back on it only when no
    // cell tells more.
    decimal = usualDecimalBeside(present, decimal);
    isSettled = false;
  }
  if (!isSettled && !isOurs) {
    decimal = firstDecimal(list, evidence, decimal);
  } else if (!isOurs) {
    // With a settled point, a new 3,20 turns the sign into a comma. With a settled comma, a new
    // 1,250.50 turns it into a point, but not while another cell still shows a decimal comma.
    // Texts in known change nothing.
    if (decimal == L'.')
      changedBy = evidence.newDecimalComma;
    else if (!evidence.showsCommas)
      changedBy = evidence.newCommaInThousands;
    if (changedBy) decimal = decimal == L'.' ? L',' : L'.';
  }
  // Comes after the sign is chosen, so an ambiguous number settles the sign that it was just read
  // with.
  isSettled = isSettled || evidence.hasEither;
  isCommaOpen = !isSettled && decimal == L'.' && !evidence.showsPoints && present == L';';
}
