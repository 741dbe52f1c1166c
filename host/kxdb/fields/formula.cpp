/*
 * Works out formulas by recursive descent: sum() calls product(), which leads through
 * signedPower() and power() to operand(), and each takes what it understands off the front of
 * rest_. What cells hold is had through the FormulaSource alone, so that one reader serves both to
 * work out a formula and to tell whether a text is one. A failure is noted in isFailed_, and
 * whoever starts the reading asks isWhole() at the end.
 */
#include "host/kxdb/fields/formula.h"

#include <algorithm>
#include <cmath>
#include <cwchar>

#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/value_format.h"
#include "strings/characters.h"
#include "strings/format.h"

namespace {

// Reads a formula from left to right. Whatever it can't read leaves it failed.
class FormulaReader {
 public:
  FormulaReader(std::wstring_view formula, const FormulaSource& source) : rest_(formula), source_(source) {}

  std::optional<FormulaResult> read() {
    const FormulaResult value = sum();
    // 1/0 is read without failing but comes to infinity, so the number is looked at as well.
    return isWhole() && std::isfinite(value.number) ? std::optional(value) : std::nullopt;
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

  // With rest_ empty no take() succeeds any more, so that the loops end by themselves and callers
  // needn't check.
  FormulaResult fail() {
    isFailed_ = true;
    rest_ = {};
    return {};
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

  FormulaResult sum() {
    FormulaResult value = product();
    for (;;) {
      const bool isAdded = take(L"+");
      if (!isAdded && !take(L"-")) return value;
      const FormulaResult other = product();
      value.number += isAdded ? other.number : -other.number;
      value.isLength = value.isLength || other.isLength;
    }
  }

  // So many lengths, and a part of one, are lengths. Areas and ratios aren't.
  FormulaResult product() {
    FormulaResult value = signedPower();
    for (;;) {
      const bool isMultiplied = take(L"*");
      if (!isMultiplied && !take(L"/")) return value;
      const FormulaResult other = signedPower();
      value.number = isMultiplied ? value.number * other.number : value.number / other.number;
      value.isLength = isMultiplied ? value.isLength != other.isLength : value.isLength && !other.isLength;
    }
  }

  // A sign binds less than a power, so -2^2 is -4. Exponents come back here, which allows 2^-1 and
  // makes 2^3^2 the same as 2^9 = 512. What stands in parentheses passes through here too, so that
  // depth_ bounds the recursion for both.
  FormulaResult signedPower() {
    if (++depth_ > kDeepest) return fail();
    const bool isNegative = take(L"-");
    FormulaResult value = isNegative || take(L"+") ? signedPower() : power();
    if (isNegative) value.number = -value.number;
    --depth_;
    return value;
  }

  FormulaResult power() {
    const FormulaResult base = operand();
    return take(L"^") ? FormulaResult{std::pow(base.number, signedPower().number)} : base;
  }

  FormulaResult operand() {
    skipBlanks();
    if (take(L"(")) {
      const FormulaResult value = sum();
      return take(L")") ? value : fail();
    }
    if (!rest_.empty() && (text::isDigit(rest_[0]) || rest_[0] == L'.')) return number();
    const auto cells = leadingCells(rest_);
    return cells ? valueOf(*cells) : fail();
  }

  FormulaResult number() {
    const std::wstring digits(rest_.substr(0, lengthOfNumber(rest_)));
    wchar_t* end = nullptr;
    const double value = std::wcstod(digits.c_str(), &end);
    // 1.2.3 is one run of digits and points, but wcstod stops before the second point, and the
    // formula fails.
    if (*end) return fail();
    rest_.remove_prefix(digits.size());
    return {value};
  }

  FormulaResult valueOf(const NamedCells& named) {
    rest_.remove_prefix(named.text.size());
    // A null id here is a table that was named but can't be had. Where none was named the optional
    // is empty, and the source gets a null id, which means the formula's own table.
    if (named.table == KxDbObjectId()) return fail();
    FormulaTotal total;
    for (const NamedCells::Argument& argument : named.arguments)
      if (!argument.range || !source_({named.table.value_or(KxDbObjectId()), *argument.range}, total))
        return fail();
    if (!named.function.empty()) return resultOf(named.function, total);
    // A cell by itself must not be a text, while functions pass over texts.
    return total.hasTexts ? fail() : total.sum;
  }

  FormulaResult resultOf(std::wstring_view function, const FormulaTotal& total) {
    if (text::equalNoCase(function, L"Sum")) return total.sum;
    if (text::equalNoCase(function, L"Count")) return {static_cast<double>(total.numbers)};
    // Without numbers Sum and Count give 0, but an average has nothing to divide by.
    if (!text::equalNoCase(function, L"Average") || total.numbers == 0) return fail();
    return {total.sum.number / total.numbers, total.sum.isLength};
  }

  std::wstring_view rest_;
  const FormulaSource& source_;
  int depth_ = 0;
  bool isFailed_ = false;
};

}  // namespace

std::optional<FormulaResult> numberOf(const KxValue& value) {
  const auto number = value.get<KxString>() ? std::nullopt : shownNumber(value);
  return number ? std::optional(FormulaResult{*number, value.getFormat() == kLengthFormat}) : std::nullopt;
}

std::optional<FormulaResult> formulaValue(std::wstring_view formula, const FormulaSource& source) {
  return FormulaReader(formula, source).read();
}

bool isFormula(std::wstring_view text) {
  // Each range counts as a single 1, so that Average has a number to work with. The result isn't
  // looked at: 1/(A1-1) is a formula though it comes to 1/0 here.
  const FormulaSource anything = [](const FormulaCells&, FormulaTotal& total) {
    total.add({1});
    return true;
  };
  return FormulaReader(text, anything).canBeRead();
}

std::size_t lengthOfNumber(std::wstring_view text) {
  const std::size_t length = std::min(text.find_first_not_of(L"0123456789."), text.size());
  if (length == text.size() || (text[length] != L'e' && text[length] != L'E')) return length;
  const std::size_t sign = text.substr(length + 1).find_first_of(L"+-") == 0 ? 1 : 0;
  const std::size_t first = length + 1 + sign;
  const std::size_t end = std::min(text.find_first_not_of(L"0123456789", first), text.size());
  // 2.5e3 is a number of 5 characters; in 2e+ no digit follows the sign, so only the 2 counts.
  return end > first ? end : length;
}
