#pragma once

#include <string>
#include <string_view>

namespace text {

// By the name that the code page has in converters. Bytes that mean nothing there become U+FFFD.
std::wstring fromCodePage(std::string_view bytes, const char* codePage);

}  // namespace text
