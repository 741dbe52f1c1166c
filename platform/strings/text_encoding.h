#pragma once

#include <optional>
#include <string>
#include <string_view>

// How a text file holds its characters; a mark at its start tells all but the first and the last. Ansi stands
// for a code page.
enum class TextEncoding { Utf8, MarkedUtf8, Utf16, SwappedUtf16, Ansi };

// Nobody says which code page a text has. The bytes of another country's may look odd, or mean nothing.
enum class Letters { Right, Doubtful, Wrong };

struct DecodedText {
  std::wstring text;
  TextEncoding encoding = TextEncoding::Utf8;
  std::string codePage = {};  // of Ansi
  Letters letters = Letters::Right;

  // The code page for what is added. Where a Chinese text has nothing but letters of the older part, its
  // readers may know no others.
  std::string pageToWrite() const;
};

// What has neither a mark nor is UTF-8 is in the code page that others have found, or in the session's own
// one where that fits better.
DecodedText decodeText(std::string_view bytes, const std::string& found = {});
// Somebody's text file with another text, in its own encoding. Lines that were there keep their bytes. In
// marked UTF-8 when its code page lacks a letter; none when nobody knows that page, and a new line needs it.
std::optional<std::string> changedText(std::string_view bytes, std::wstring_view text);
// In marked UTF-8 when the session's own code page lacks a character.
std::string encodeText(std::wstring_view text, TextEncoding encoding);
