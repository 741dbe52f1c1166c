/*
 * Turns file names into texts and back, giving each byte that can't stand as it is a character of
 * its own from U+EF00 on. Decoding and encoding agree on this range.
 */
#include "platform/strings/file_names.h"

#include <unicode/utf8.h>

#include <cstdint>

#include "strings/characters.h"

namespace {

constexpr wchar_t kKeptBytes = 0xEF00;  // and the byte

wchar_t keep(char byte) { return static_cast<wchar_t>(kKeptBytes + static_cast<unsigned char>(byte)); }

// No others: a name must not bring a separator or an end that nobody sees.
bool isKeptByte(UChar32 c) { return (c >= kKeptBytes + 0x80 && c <= kKeptBytes + 0xFF) || c == keep('\\'); }

}  // namespace

std::wstring text::fromFileName(std::string_view name) {
  std::wstring text;
  const auto* units = reinterpret_cast<const std::uint8_t*>(name.data());
  const auto length = static_cast<std::int32_t>(name.size());
  for (std::int32_t i = 0; i < length;) {
    const std::int32_t start = i;
    UChar32 c;
    U8_NEXT(units, i, length, c);
    // A lone byte 0xE9 becomes U+EFE9, and a backslash U+EF5C. A name that really has one of these
    // characters gets its bytes kept singly, or the way back would take the character for one
    // byte.
    if (c >= 0 && c != '\\' && !isKeptByte(c))
      text += static_cast<wchar_t>(c);
    else
      for (const char byte :
           name.substr(static_cast<std::size_t>(start), static_cast<std::size_t>(i - start)))
        text += keep(byte);
  }
  return text;
}

std::string text::toFileName(std::wstring_view text) {
  std::string name;
  // The low eight bits are the byte itself, so U+EFE9 gives 0xE9 again.
  for (const wchar_t c : text)
    if (isKeptByte(c))
      name += static_cast<char>(c & 0xFF);
    else
      name += toUtf8({&c, 1});
  return name;
}

bool text::hasExtension(std::wstring_view name, std::wstring_view extension) {
  return name.size() > extension.size() &&
         equalNoCase(name.substr(name.size() - extension.size()), extension);
}
