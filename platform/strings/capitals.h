#pragma once

#include <string>
#include <string_view>

namespace text {

// A word as titles have it, which may take more letters: "ß" is "SS" there.
std::wstring capitals(std::wstring_view word);

}  // namespace text
