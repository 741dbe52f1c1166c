#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

// The length of a placeholder with the keyword at the start of the text, such as %<\_ObjId 12>%; 0 when there
// is none.
std::size_t placeholderLength(std::wstring_view text, std::wstring_view keyword, std::uint64_t& number);

// The number of the child that a placeholder at the start of the text names; its length is 0 when there is
// none.
struct FieldPlaceholder {
  int child = -1;
  std::size_t length = 0;
};
FieldPlaceholder leadingPlaceholder(std::wstring_view text);
