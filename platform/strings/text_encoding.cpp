#include "platform/strings/text_encoding.h"

#include "platform/strings/code_page.h"
#include "strings/characters.h"
#include "strings/utf16.h"

namespace {

constexpr std::string_view kUtf16Mark = "\xFF\xFE", kSwappedMark = "\xFE\xFF", kUtf8Mark = "\xEF\xBB\xBF";

std::wstring fromUnits(std::string_view bytes, bool isSwapped) {
  std::u16string units;
  for (; bytes.size() > 1; bytes.remove_prefix(2)) {
    const auto first = static_cast<unsigned char>(bytes[0]), second = static_cast<unsigned char>(bytes[1]);
    units += static_cast<char16_t>(isSwapped ? first << 8 | second : first | second << 8);
  }
  return text::fromUtf16(units);
}

std::string toUnits(std::wstring_view text, bool isSwapped) {
  std::string bytes(isSwapped ? kSwappedMark : kUtf16Mark);
  for (const char16_t unit : text::toUtf16(text)) {
    const char low = static_cast<char>(unit & 0xFF), high = static_cast<char>(unit >> 8);
    bytes += isSwapped ? high : low;
    bytes += isSwapped ? low : high;
  }
  return bytes;
}

}  // namespace

DecodedText decodeText(std::string_view bytes, const std::string& codePage) {
  if (bytes.starts_with(kUtf16Mark))
    return {fromUnits(bytes.substr(kUtf16Mark.size()), false), TextEncoding::Utf16};
  if (bytes.starts_with(kSwappedMark))
    return {fromUnits(bytes.substr(kSwappedMark.size()), true), TextEncoding::SwappedUtf16};
  if (bytes.starts_with(kUtf8Mark))
    return {text::fromUtf8(bytes.substr(kUtf8Mark.size())), TextEncoding::MarkedUtf8};
  std::wstring text = text::fromUtf8(bytes);
  if (text::toUtf8(text) == bytes) return {std::move(text), TextEncoding::Utf8};
  return {text::fromCodePage(bytes, (codePage.empty() ? text::codePageOfFiles() : codePage).c_str()),
          TextEncoding::Ansi};
}

std::string encodeText(std::wstring_view text, TextEncoding encoding) {
  if (encoding == TextEncoding::Utf8) return text::toUtf8(text);
  if (encoding == TextEncoding::Utf16 || encoding == TextEncoding::SwappedUtf16)
    return toUnits(text, encoding == TextEncoding::SwappedUtf16);
  const auto own =
      encoding == TextEncoding::Ansi ? text::toCodePage(text, text::codePageOfFiles().c_str()) : std::nullopt;
  return own ? *own : std::string(kUtf8Mark) + text::toUtf8(text);
}
