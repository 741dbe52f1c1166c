#include <algorithm>

#include "platform/machine/metafiles.h"
#include "platform/ole/item_record.h"
#include "strings/characters.h"
#include "win/bitmaps.h"

namespace {

// What is shown of a long text.
constexpr std::size_t kMostLines = 200;
constexpr std::size_t kMostCharacters = 200;  // in a line

constexpr int kMargin = 4;  // pixels

std::vector<std::wstring> linesOf(std::string_view contents) {
  std::vector<std::wstring> lines;
  while (lines.size() < kMostLines && !contents.empty()) {
    const std::size_t end = std::min(contents.find('\n'), contents.size());
    std::string_view line = contents.substr(0, end);
    if (line.ends_with('\r')) line.remove_suffix(1);
    lines.push_back(text::fromUtf8(line.substr(0, kMostCharacters)));
    contents.remove_prefix(std::min(end + 1, contents.size()));
  }
  return lines;
}

// The pixels that the lines take.
SIZE draw(HDC context, const std::vector<std::wstring>& lines) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  SIZE all{metrics.tmMaxCharWidth, std::max<LONG>(metrics.tmHeight * LONG(lines.size()), metrics.tmHeight)};
  LONG y = kMargin;
  for (const std::wstring& line : lines) {
    const int length = static_cast<int>(line.size());
    SIZE size;
    GetTextExtentPoint32W(context, line.c_str(), length, &size);
    all.cx = std::max(all.cx, size.cx);
    if (length > 0) TextOutW(context, kMargin, y, line.c_str(), length);
    y += metrics.tmHeight;
  }
  return {all.cx + 2 * kMargin, all.cy + 2 * kMargin};
}

std::vector<BYTE> pictureOf(const std::vector<std::wstring>& lines, SIZE& size) {
  constexpr int kHundredthsPerInch = 2540, kPixelsPerInch = 96;
  LOGFONTW look;
  look.lfHeight = -13;  // 10 points
  std::wstring_view(L"Kestrel Sans").copy(look.lfFaceName, 31);
  const HFONT font = CreateFontIndirectW(&look);
  const auto drawWith = [&](HDC context) {
    const HGDIOBJ before = SelectObject(context, font);
    const SIZE pixels = draw(context, lines);
    SelectObject(context, before);
    return pixels;
  };
  const HDC measuring = CreateCompatibleDC(nullptr);
  const SIZE pixels = drawWith(measuring);
  DeleteDC(measuring);
  size = {pixels.cx * kHundredthsPerInch / kPixelsPerInch, pixels.cy * kHundredthsPerInch / kPixelsPerInch};
  const RECT frame{0, 0, size.cx, size.cy};
  const HDC context = CreateEnhMetaFileW(nullptr, nullptr, &frame, nullptr);
  drawWith(context);
  const OwnedPicture picture(CloseEnhMetaFile(context));
  DeleteObject(font);
  return picture->bytes;
}

}  // namespace

std::optional<OleItemRecord> makeTextItem(std::vector<BYTE> contents) {
  if (std::find(contents.begin(), contents.end(), 0) != contents.end()) return std::nullopt;
  OleItemRecord record;
  record.type = OT_EMBEDDED;
  record.className = kTextClass;
  SIZE size;
  record.picture =
      pictureOf(linesOf({reinterpret_cast<const char*>(contents.data()), contents.size()}), size);
  record.extent = record.cachedExtent = size;
  record.contents = std::move(contents);
  return record;
}
