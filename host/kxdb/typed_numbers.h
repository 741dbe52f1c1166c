#pragma once

#include <optional>

#include "kxdb/value.h"

// A number of its own, as it stands in a cell.
constexpr const wchar_t* kPlainNumber = L"%lu2%pr8%zs8";

// However it is written; the text itself when it is none.
KxValue shownAsNumber(const KxString& text);
// The same for numbers such as 1.234,50.
std::optional<double> numberWithDecimalComma(const KxString& text);
