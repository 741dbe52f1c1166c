#pragma once

#include <string>
#include <string_view>

// Names of this machine's files as texts, there and back without loss. What isn't UTF-8 in them, or would
// separate folders in a Windows name, stands in the text as characters for private use.
namespace text {

std::wstring fromFileName(std::string_view name);
std::string toFileName(std::wstring_view text);

// Whether the name ends with the extension, such as ".csv", in any case, and has something before it.
bool hasExtension(std::wstring_view name, std::wstring_view extension);

}  // namespace text
