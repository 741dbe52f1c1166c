#pragma once

#include <optional>
#include <string_view>

namespace text {

// None unless the text is a whole number and nothing else.
std::optional<int> wholeNumber(std::wstring_view text);

}  // namespace text
