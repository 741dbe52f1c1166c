#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace text {

// By the name that the code page has in converters. Bytes that mean nothing there become U+FFFD.
std::wstring fromCodePage(std::string_view bytes, const char* codePage);
// None when the code page lacks a character.
std::optional<std::string> toCodePage(std::wstring_view text, const char* codePage);

// The Western one for a number that no code page has.
std::string codePageNumbered(int number);
// The one of texts that belong to a character set, or come from where a language such as "zh-CN" is spoken.
const char* codePageOfCharset(int charset);
const char* codePageOfLanguage(std::wstring_view language);
// The session's own one for text files. Chinese ones have all characters, where the clipboard and metafiles
// keep to the older part.
std::string codePageOfFiles();

}  // namespace text
