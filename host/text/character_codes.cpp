/*
 * Takes one character off the front of a text, resolving a %% code, and tells how many characters
 * of the text it used up.
 */
#include "host/text/character_codes.h"

LeadingCharacter leadingCharacter(std::wstring_view text) {
  if (text.empty()) return {};
  if (!text.starts_with(L"%%") || text.size() < 3) return {text[0], 1};
  switch (text[2]) {
    case L'%':
      return {L'%', 3};
    case L'c':
    case L'C':
      return {0x2205, 3};
    case L'd':
    case L'D':
      return {0xB0, 3};
    case L'p':
    case L'P':
      return {0xB1, 3};
  }
  int number = 0;
  std::size_t digits = 0;
  while (digits < 3 && digits + 2 < text.size() && text[digits + 2] >= L'0' && text[digits + 2] <= L'9')
    number = number * 10 + (text[2 + digits++] - L'0');
  // Three digits are a code whatever their value, two only from 32 up: %%065 gives A with length
  // 5, %%65 gives A with length 4, and %%06 with no digit after it gives a plain percent sign with
  // length 1.
  const bool isCode = digits == 3 || (digits == 2 && number >= 32);
  return isCode ? LeadingCharacter{static_cast<wchar_t>(number), digits + 2} : LeadingCharacter{text[0], 1};
}
