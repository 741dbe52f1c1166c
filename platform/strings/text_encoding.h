#pragma once

#include <string>
#include <string_view>

// How a text file holds its characters; a mark at its start tells all but the first and the last.
enum class TextEncoding { Utf8, MarkedUtf8, Utf16, SwappedUtf16, Ansi };

struct DecodedText {
  std::wstring text;
  TextEncoding encoding = TextEncoding::Utf8;
};

DecodedText decodeText(std::string_view bytes);
// In marked UTF-8 when the encoding lacks a character.
std::string encodeText(std::wstring_view text, TextEncoding encoding);
