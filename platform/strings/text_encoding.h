#pragma once

#include <string>
#include <string_view>

// How a text file holds its characters; a mark at its start tells all but the first and the last. Ansi stands
// for a code page.
enum class TextEncoding { Utf8, MarkedUtf8, Utf16, SwappedUtf16, Ansi };

struct DecodedText {
  std::wstring text;
  TextEncoding encoding = TextEncoding::Utf8;
};

// What has neither a mark nor is UTF-8 is in the code page, or in the session's own one.
DecodedText decodeText(std::string_view bytes, const std::string& codePage = {});
// In marked UTF-8 when the session's own code page lacks a character.
std::string encodeText(std::wstring_view text, TextEncoding encoding);
