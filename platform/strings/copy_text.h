#pragma once

#include <string_view>

namespace text {

// Gives as much of a text as the buffer has room for before a closing 0, and answers how much that is. The
// size is at least 1.
inline std::size_t copyTo(wchar_t* buffer, std::size_t size, std::wstring_view text) {
  const std::size_t copied = text.copy(buffer, size - 1);
  buffer[copied] = L'\0';
  return copied;
}

}  // namespace text
