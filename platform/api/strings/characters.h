#pragma once

#include <string>
#include <string_view>

// Character classes and cases of all scripts, the same under every locale.
namespace text {

bool isDigit(wchar_t c);
bool isLetterOrDigit(wchar_t c);
bool isBlank(wchar_t c);  // also the end of a line
bool isUpper(wchar_t c);
wchar_t toUpper(wchar_t c);
wchar_t toLower(wchar_t c);

std::wstring upper(std::wstring_view text);
std::wstring lower(std::wstring_view text);
// What the letters have in common in any case, one for one: "ß" isn't "ss".
std::wstring folded(std::wstring_view text);
int compareNoCase(std::wstring_view a, std::wstring_view b);
bool equalNoCase(std::wstring_view a, std::wstring_view b);
std::wstring_view trim(std::wstring_view text, std::wstring_view characters = L" \t\r\n");

struct LessNoCase {
  using is_transparent = void;
  bool operator()(std::wstring_view a, std::wstring_view b) const { return compareNoCase(a, b) < 0; }
};

// What does not fit becomes U+FFFD or "?".
std::string toUtf8(std::wstring_view text);
std::wstring fromUtf8(std::string_view bytes);
// Text of files that know nothing but the system's own code page. What does not fit it becomes "?".
std::string toAnsi(std::wstring_view text);
std::wstring fromAnsi(std::string_view bytes);

}  // namespace text
