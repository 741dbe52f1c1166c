/*
 * Reads a decimal number between blanks with wcstol.
 */
#include "platform/strings/whole_number.h"

#include <cwchar>
#include <string>

#include "strings/characters.h"

std::optional<int> text::wholeNumber(std::wstring_view text) {
  const std::wstring digits(trim(text));
  wchar_t* end = nullptr;
  const long number = std::wcstol(digits.c_str(), &end, 10);
  const auto value = static_cast<int>(number);
  // A number too large for int, such as 3000000000, differs from its value after the cast.
  return digits.empty() || *end || value != number ? std::nullopt : std::optional(value);
}
