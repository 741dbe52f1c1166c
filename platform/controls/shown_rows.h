#pragma once

#include <functional>
#include <string>

// The rows of a list as the user sees them, a line each. Of a long one he sees the beginning and what is near
// the selected rows.
std::wstring shownRows(int count, const std::function<bool(int)>& isSelected,
                       const std::function<std::wstring(int)>& text);
