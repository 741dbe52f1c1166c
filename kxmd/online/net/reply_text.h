#pragma once

#include <string>
#include <string_view>

// Puts the characters of escapes like \u4e2d in their place, before the text is read as JSON. Those that JSON
// itself gives a meaning stay for its reader.
void unescapeUnicode(std::wstring& text);

// Whether an address is a page of the web, and nothing that a shell would run or take for something else.
bool isWebPage(std::wstring_view address);
