#include "online/net/reply_text.h"

#include <algorithm>
#include <optional>

#include "strings/characters.h"
#include "strings/hex.h"
#include "strings/json.h"

namespace {

constexpr std::size_t kLength = 6;  // of an escape

std::optional<wchar_t> escapeAt(std::wstring_view text, std::size_t at) {
  if (at + kLength > text.size() || text[at] != L'\\' || text[at + 1] != L'u') return std::nullopt;
  const auto bytes = text::fromHex(text::toUtf8(text.substr(at + 2, 4)));
  if (!bytes) return std::nullopt;
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>((*bytes)[i]); };
  return static_cast<wchar_t>(byte(0) << 8 | byte(1));
}

bool isHigh(wchar_t c) { return c >= 0xD800 && c < 0xDC00; }
bool isLow(wchar_t c) { return c >= 0xDC00 && c < 0xE000; }
bool belongsToJson(wchar_t c) { return c < L' ' || c == L'"' || c == L'\\'; }

}  // namespace

void unescapeUnicode(std::wstring& text) {
  std::wstring result;
  for (std::size_t at = 0; at < text.size();) {
    const auto first = escapeAt(text, at);
    const auto second = first && isHigh(*first) ? escapeAt(text, at + kLength) : std::nullopt;
    if (second && isLow(*second)) {
      result += static_cast<wchar_t>(0x10000 + ((*first - 0xD800) << 10) + (*second - 0xDC00));
      at += 2 * kLength;
    } else if (first && !isHigh(*first) && !isLow(*first) && !belongsToJson(*first)) {
      result += *first;
      at += kLength;
    } else {
      const std::size_t taken = text[at] == L'\\' ? 2 : 1;  // what a backslash escapes begins nothing new
      result.append(text, at, taken);
      at += taken;
    }
  }
  text = std::move(result);
}

const std::wstring* textMember(const text::Json& object, std::wstring_view name) {
  const text::Json* member = object.find(name);
  return member && member->kind == text::Json::Text ? &member->text : nullptr;
}

bool isWebPage(std::wstring_view address) {
  const auto startsWith = [&](std::wstring_view scheme) {
    return text::equalNoCase(address.substr(0, scheme.size()), scheme);
  };
  const std::size_t server = startsWith(L"https://") ? 8 : startsWith(L"http://") ? 7 : 0;
  if (!server || server >= address.size() ||
      std::wstring_view(L"/?#:@\\").find(address[server]) != address.npos)
    return false;
  return std::none_of(address.begin(), address.end(), [](wchar_t c) {
    return c <= L' ' || c == L'"' || (c >= 0x7F && c < 0xA1) || c == 0x3000;
  });
}
