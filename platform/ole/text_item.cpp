/*
 * Turns the bytes of a plain text into the record of an embedded item, with a picture of its first
 * lines. The record keeps all the bytes, while the picture shows only a limited number of lines
 * and characters. The text is drawn twice by the same function, first to measure it and then into
 * a metafile of that size.
 */
#include <algorithm>
#include <sstream>

#include "platform/machine/metafiles.h"
#include "platform/ole/item_record.h"
#include "platform/strings/text_encoding.h"
#include "win/bitmaps.h"

namespace {

// What is shown of a long text.
constexpr std::size_t kMostLines = 200;
constexpr std::size_t kMostCharacters = 200;  // in a line

constexpr int kMargin = 4;  // pixels

std::string_view firstLines(std::string_view bytes) {
  // Cut before decoding, so a long text costs little. Without a further line feed, find gives the
  // largest number and min takes the last byte instead: for "a\nb" the end goes from 0 to 2 to 3.
  std::size_t end = 0;
  for (std::size_t i = 0; i < kMostLines && end < bytes.size(); ++i)
    end = std::min(bytes.find('\n', end), bytes.size() - 1) + 1;
  return bytes.substr(0, end);
}

std::vector<std::wstring> linesOf(std::string_view bytes) {
  std::vector<std::wstring> lines;
  std::wistringstream text(decodeText(firstLines(bytes)).text);
  for (std::wstring line; std::getline(text, line);) {
    // Lines are split at the line feed alone, which leaves the carriage return of a Windows line
    // ending.
    if (line.ends_with(L'\r')) line.pop_back();
    lines.push_back(line.substr(0, kMostCharacters));
  }
  return lines;
}

// The pixels that the lines take.
SIZE draw(HDC context, const std::vector<std::wstring>& lines) {
  TEXTMETRICW metrics;
  GetTextMetricsW(context, &metrics);
  // Starts with one line and the widest character, so even an empty text gets a visible size.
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
    // The earlier font is put back afterwards, as a font must not be deleted while a context still
    // has it selected.
    const HGDIOBJ before = SelectObject(context, font);
    const SIZE pixels = draw(context, lines);
    SelectObject(context, before);
    return pixels;
  };
  const HDC measuring = CreateCompatibleDC(nullptr);
  const SIZE pixels = drawWith(measuring);
  DeleteDC(measuring);
  // From pixels to hundredths of a millimetre, which the metafile's frame is given in: 192 pixels
  // become 5080.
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
  // A zero byte is taken to mean that this is no plain text. Latin letters in UTF-16 have such
  // bytes too, and are refused.
  if (std::find(contents.begin(), contents.end(), 0) != contents.end()) return std::nullopt;
  OleItemRecord record;
  record.type = OT_EMBEDDED;
  record.className = kTextClass;
  SIZE size;
  record.picture =
      pictureOf(linesOf({reinterpret_cast<const char*>(contents.data()), contents.size()}), size);
  record.extent = record.cachedExtent = size;
  // Moved only now, because the lines above were read from these bytes.
  record.contents = std::move(contents);
  return record;
}
