#pragma once

#include <string>
#include <string_view>

// A formula as its user writes it, and as drawings keep it for every country: with a point before decimals,
// commas between cells, and nothing between thousands.
struct TypedFormula {
  explicit TypedFormula(std::wstring_view typed);

  std::wstring stored;   // has no result where there is a problem
  std::wstring problem;  // for the user
};

// As the session's user writes it.
std::wstring shownFormula(std::wstring_view stored);
