#pragma once

#include <string>
#include <string_view>

// Names of this machine's files as texts, there and back without loss. What isn't UTF-8 in them, or would
// separate folders in a Windows name, stands in the text as characters for private use.
namespace text {

std::wstring fromFileName(std::string_view name);
std::string toFileName(std::wstring_view text);

// With "ö" as one character, where some computers write two.
std::wstring composed(std::wstring_view name);
// Whether it has no such letters.
bool isPlain(std::wstring_view name);
// In any case, and however such letters are written.
bool isSameFileName(std::wstring_view a, std::wstring_view b);

// Whether the name ends with the extension, such as ".csv", in any case, and has something before it.
bool hasExtension(std::wstring_view name, std::wstring_view extension);

}  // namespace text
