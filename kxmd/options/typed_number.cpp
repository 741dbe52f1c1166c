/*
 * Turns the text of an edit into a number if it is all digits with at most one minus sign in
 * front.
 */
#include "options/typed_number.h"

#include <algorithm>
#include <cwchar>

#include "dialogs/control_text.h"

std::optional<int> typedNumber(const CWnd& edit) {
  const KxString text = controlText(edit);
  const std::wstring_view digits = text.view().substr(text.view().starts_with(L'-') ? 1 : 0);
  // Nine digits fit into a 32-bit int; ten, such as 9999999999, may not.
  constexpr std::size_t kMostDigits = 9;
  if (digits.empty() || digits.size() > kMostDigits ||
      !std::all_of(digits.begin(), digits.end(), text::isDigit))
    return std::nullopt;
  return static_cast<int>(std::wcstol(text, nullptr, 10));
}
