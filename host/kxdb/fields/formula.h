#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "kxdb/cell_range.h"
#include "kxdb/value.h"

// Cells that a formula names.
struct FormulaCells {
  KxDbObjectId table;  // null for the table that the formula stands in
  KxCellRange range;
};

struct FormulaResult {
  double number = 0;
  bool isLength = false;  // in feet and inches
};

// What cells come to that have anything.
struct FormulaTotal {
  void add(const FormulaResult& value) {
    sum.number += value.number;
    sum.isLength = sum.isLength || value.isLength;
    ++numbers;
  }

  FormulaResult sum;
  int numbers = 0;
  bool hasTexts = false;
};

// Adds what the cells hold; false when they can't be had.
using FormulaSource = std::function<bool(const FormulaCells& cells, FormulaTotal& total)>;

// How a length shows itself in the drawing's units; also tells a formula that a cell has one.
constexpr const wchar_t* kLengthFormat = L"%lu6";

// As the value is shown, but with all digits; a text is none, whatever it says.
std::optional<FormulaResult> numberOf(const KxValue& value);

// Works out numbers with + - * / ^ and parentheses, cells such as B3, and Sum, Average and Count over a range
// such as Sum(A1:C3); those of another table are written Table(n).B3 and Table(n).Evaluate(Sum(A1:C3)). None
// when the formula can't be read or has no result.
std::optional<FormulaResult> formulaValue(std::wstring_view formula, const FormulaSource& source);

// Whether it is one at all, whatever its cells hold.
bool isFormula(std::wstring_view text);

// How much of a text is a number, with an exponent if it has one.
std::size_t lengthOfNumber(std::wstring_view text);
