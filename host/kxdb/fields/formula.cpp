#include "host/kxdb/fields/formula.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "host/kxdb/value_format.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

// Reads a formula from left to right. Whatever it can't read leaves it failed.
class FormulaReader {
 public:
  FormulaReader(std::wstring_view formula, const FormulaSource& source) : rest_(formula), source_(source) {}

  std::optional<double> read() {
    const double value = sum();
    return isWhole() && std::isfinite(value) ? std::optional(value) : std::nullopt;
  }

  bool canBeRead() {
    sum();
    return isWhole();
  }

 private:
  static constexpr int kDeepest = 100;  // parentheses and signs inside each other

  bool isWhole() {
    skipBlanks();
    return !isFailed_ && rest_.empty();
  }

  double fail() {
    isFailed_ = true;
    rest_ = {};
    return 0;
  }

  void skipBlanks() {
    while (!rest_.empty() && rest_[0] == L' ') rest_.remove_prefix(1);
  }
  bool take(std::wstring_view wanted) {
    skipBlanks();
    if (!text::equalNoCase(rest_.substr(0, wanted.size()), wanted)) return false;
    rest_.remove_prefix(wanted.size());
    return true;
  }

  double sum() {
    double value = product();
    for (;;) {
      if (take(L"+"))
        value += product();
      else if (take(L"-"))
        value -= product();
      else
        return value;
    }
  }

  double product() {
    double value = signedPower();
    for (;;) {
      if (take(L"*"))
        value *= signedPower();
      else if (take(L"/"))
        value /= signedPower();
      else
        return value;
    }
  }

  double signedPower() {
    if (++depth_ > kDeepest) return fail();
    const double value = take(L"-") ? -signedPower() : take(L"+") ? signedPower() : power();
    --depth_;
    return value;
  }

  double power() {
    const double base = operand();
    return take(L"^") ? std::pow(base, signedPower()) : base;
  }

  double operand() {
    skipBlanks();
    if (take(L"(")) {
      const double value = sum();
      return take(L")") ? value : fail();
    }
    if (!rest_.empty() && (text::isDigit(rest_[0]) || rest_[0] == L'.')) return number();
    if (!take(L"Table(")) return cellOrFunction({});
    const KxDbObjectId table = tableId();
    if (table.isNull() || !take(L")") || !take(L".")) return fail();
    if (!take(L"Evaluate(")) return cellOrFunction(table);
    const double value = cellOrFunction(table);
    return take(L")") ? value : fail();
  }

  double number() {
    const std::wstring digits(rest_.substr(0, lengthOfNumber(rest_)));
    wchar_t* end = nullptr;
    const double value = std::wcstod(digits.c_str(), &end);
    if (*end) return fail();
    rest_.remove_prefix(digits.size());
    return value;
  }

  // Its number alone, or as field codes write it.
  KxDbObjectId tableId() {
    const bool isMarked = take(L"%<\\_ObjId ");
    const std::wstring digits(
        rest_.substr(0, std::min(rest_.find_first_not_of(L"0123456789"), rest_.size())));
    rest_.remove_prefix(digits.size());
    if (isMarked && !take(L">%")) return {};
    return KxDbObjectId(std::wcstoull(digits.c_str(), nullptr, 10));
  }

  std::wstring_view word() {
    skipBlanks();
    const std::wstring_view found = rest_.substr(0, lengthOfWord(rest_));
    rest_.remove_prefix(found.size());
    return found;
  }

  double cellOrFunction(KxDbObjectId table) {
    const std::wstring_view name = word();
    if (take(L"(")) return function(name, table);
    KxCellRange cell;
    if (!parseCell(name, cell.topRow, cell.leftColumn)) return fail();
    cell.bottomRow = cell.topRow;
    cell.rightColumn = cell.leftColumn;
    const auto values = source_({table, cell});
    const auto value = values ? numberOf(values->empty() ? KxValue(0) : values->front()) : std::nullopt;
    return value ? *value : fail();
  }

  // Of cells and ranges with commas between them.
  double function(std::wstring_view name, KxDbObjectId table) {
    double total = 0;
    int count = 0;
    do {
      KxCellRange range;
      if (!parseCell(word(), range.topRow, range.leftColumn)) return fail();
      range.bottomRow = range.topRow;
      range.rightColumn = range.leftColumn;
      if (take(L":") && !parseCell(word(), range.bottomRow, range.rightColumn)) return fail();
      if (range.topRow > range.bottomRow) std::swap(range.topRow, range.bottomRow);
      if (range.leftColumn > range.rightColumn) std::swap(range.leftColumn, range.rightColumn);
      const auto values = source_({table, range});
      if (!values) return fail();
      for (const KxValue& held : *values)
        if (const auto value = numberOf(held)) {
          total += *value;
          ++count;
        }
    } while (take(L","));
    if (!take(L")")) return fail();
    if (text::equalNoCase(name, L"Sum")) return total;
    if (text::equalNoCase(name, L"Count")) return count;
    return text::equalNoCase(name, L"Average") && count > 0 ? total / count : fail();
  }

  // As it is shown, but with all digits; a text is none, whatever it says.
  static std::optional<double> numberOf(const KxValue& value) {
    return value.get<KxString>() ? std::nullopt : shownNumber(value);
  }

  std::wstring_view rest_;
  const FormulaSource& source_;
  int depth_ = 0;
  bool isFailed_ = false;
};

}  // namespace

std::optional<double> formulaValue(std::wstring_view formula, const FormulaSource& source) {
  return FormulaReader(formula, source).read();
}

bool isFormula(std::wstring_view text) {
  const FormulaSource anything = [](const FormulaCells&) { return std::vector<KxValue>{1}; };
  return FormulaReader(text, anything).canBeRead();
}

std::size_t lengthOfNumber(std::wstring_view text) {
  const std::size_t length = std::min(text.find_first_not_of(L"0123456789."), text.size());
  if (length == text.size() || (text[length] != L'e' && text[length] != L'E')) return length;
  const std::size_t sign = text.substr(length + 1).find_first_of(L"+-") == 0 ? 1 : 0;
  const std::size_t first = length + 1 + sign;
  const std::size_t end = std::min(text.find_first_not_of(L"0123456789", first), text.size());
  return end > first ? end : length;
}

std::size_t lengthOfWord(std::wstring_view text) {
  const auto end = std::find_if(text.begin(), text.end(), [](wchar_t c) {
    return !text::isDigit(c) && !(c >= L'A' && c <= L'Z') && !(c >= L'a' && c <= L'z') && c != L'$';
  });
  return static_cast<std::size_t>(end - text.begin());
}

FixedParts fixedPartsOf(std::wstring_view cell) {
  return {.row = cell.find(L'$', 1) != cell.npos, .column = cell.starts_with(L'$')};
}

bool parseCell(std::wstring_view text, int& row, int& column) {
  constexpr std::size_t kMostLetters = 5, kMostDigits = 8;
  if (text.starts_with(L'$')) text.remove_prefix(1);
  std::size_t letters = 0;
  int columns = 0;
  for (; letters < text.size() && letters <= kMostLetters; ++letters) {
    const wchar_t letter = text::toUpper(text[letters]);
    if (letter < L'A' || letter > L'Z') break;
    columns = columns * 26 + (letter - L'A' + 1);
  }
  const std::size_t sign = text.substr(letters).starts_with(L'$') ? 1 : 0;
  const std::wstring digits(text.substr(letters + sign));
  const bool areDigits = digits.find_first_not_of(L"0123456789") == digits.npos;
  if (letters == 0 || letters > kMostLetters || digits.empty() || digits.size() > kMostDigits || !areDigits)
    return false;
  row = static_cast<int>(std::wcstol(digits.c_str(), nullptr, 10)) - 1;
  column = columns - 1;
  return row >= 0;
}
