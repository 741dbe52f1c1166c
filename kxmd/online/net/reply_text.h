#pragma once

#include <string>
#include <string_view>

namespace text {
struct Json;
}

// Puts the characters of escapes like \u4e2d in their place, before the text is read as JSON. Those that JSON
// itself gives a meaning stay for its reader.
void unescapeUnicode(std::wstring& text);

// Null for a member that isn't there or is no text.
const std::wstring* textMember(const text::Json& object, std::wstring_view name);

// Whether an address is a page of the web, and nothing that a shell would run or take for something else.
bool isWebPage(std::wstring_view address);
