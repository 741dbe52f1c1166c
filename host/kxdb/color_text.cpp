/*
 * Turns colours and transparencies into the text a user sees, and typed text back into a colour.
 * What colorText writes can be read again by colorFromText, which takes names in any case too.
 */
#include "host/kxdb/color_text.h"

#include <cmath>
#include <cwchar>

#include "strings/characters.h"
#include "strings/format.h"

namespace {

constexpr struct {
  const wchar_t* name;
  std::uint16_t index;
} kNames[] = {{L"byblock", 0}, {L"red", 1},     {L"yellow", 2}, {L"green", 3},    {L"cyan", 4},
              {L"blue", 5},    {L"magenta", 6}, {L"white", 7},  {L"bylayer", 256}};

KxCmColor ofIndex(std::uint16_t index) {
  KxCmColor color;
  color.setColorIndex(index);
  return color;
}

}  // namespace

std::wstring colorText(const KxCmColor& color) {
  if (color.isByLayer()) return L"ByLayer";
  if (color.isByBlock()) return L"ByBlock";
  // The index of such a colour is in its lowest byte, the one that blue() reads.
  return color.isByACI() ? text::format(L"%d", color.blue())
                         : text::format(L"%d,%d,%d", color.red(), color.green(), color.blue());
}

std::wstring transparencyText(const KxCmTransparency& transparency) {
  if (transparency.isByLayer()) return L"ByLayer";
  if (transparency.isByBlock()) return L"ByBlock";
  // Alpha runs the other way: 255 gives 0 percent, 0 gives 100, and 127 gives 50.
  return std::to_wstring(std::lround(100 - transparency.alpha() / 2.55));
}

std::optional<KxCmColor> colorFromText(std::wstring_view text) {
  for (const auto& [name, index] : kNames)
    if (text::equalNoCase(text, name)) return ofIndex(index);
  constexpr std::wstring_view kParts = L"RGB:";
  if (text::equalNoCase(text.substr(0, kParts.size()), kParts)) text.remove_prefix(kParts.size());
  const std::wstring typed(text);
  unsigned first = 0, green = 0, blue = 0;
  int end = 0;
  // The end is noted after the first number and again after the third, so it matches the length
  // only if one or three numbers use up the text. "255,0,128" ends at 9 of 9; "12,5" still has 2
  // of 4 and is refused, as is "1234" with 3 of 4. An empty text passes this check, but fails on
  // the count of parts.
  const int parts = std::swscanf(typed.c_str(), L"%3u%n,%3u,%3u%n", &first, &end, &green, &blue, &end);
  if (end != static_cast<int>(typed.size()) || green > 255 || blue > 255) return std::nullopt;
  // 256 is let through, as it stands for ByLayer.
  if (parts == 1 && first <= 256) return ofIndex(static_cast<std::uint16_t>(first));
  if (parts != 3 || first > 255) return std::nullopt;
  KxCmColor color;
  color.setRGB(static_cast<std::uint8_t>(first), static_cast<std::uint8_t>(green),
               static_cast<std::uint8_t>(blue));
  return color;
}
