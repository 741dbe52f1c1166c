#pragma once

#include <string>
#include <string_view>

// Drawings keep formulas for every country: with a point before decimals, commas between cells, and nothing
// between thousands. Their users write them as cells take them, with commas and semicolons where these are
// usual.
namespace text {

// The signs with which a user writes numbers.
struct FormulaSigns {
  wchar_t decimal, thousands;
};

struct FormulaToStore {
  FormulaToStore(std::wstring_view typed, const FormulaSigns& own);

  std::wstring stored;
  // Digits such as 1.000, which may be a thousand there, get a sign with which the formula has no result.
  std::wstring inDoubt, inDoubtStored;
};

std::wstring formulaToShow(std::wstring_view stored, const FormulaSigns& own);

// The length of a cell's name or a function's that a text begins with; 0 without one.
std::size_t lengthOfWord(std::wstring_view text);

}  // namespace text
