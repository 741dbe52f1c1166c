#include "access/leading_number.h"

#include <algorithm>
#include <climits>
#include <cwchar>

int leadingNumber(const wchar_t* text, int base) {
  return static_cast<int>(std::clamp<long>(std::wcstol(text, nullptr, base), INT_MIN, INT_MAX));
}
