#pragma once

#include <string>
#include <string_view>

// Text as files, records and the clipboard hold it. What does not fit becomes U+FFFD.
namespace text {

std::u16string toUtf16(std::wstring_view text);
std::wstring fromUtf16(std::u16string_view units);

}  // namespace text
