/*
 * Decodes device-independent bitmaps of several header forms, depths and compressions into pixels,
 * and encodes pixels as 24-bit ones. readBitmapFile takes off the file header and hands the rest
 * to readDib, which gathers a Layout from the header and lets isSound judge it. Only then does
 * Runs unpack run-length data, or colorOf read the other pixels row by row. Sizes are compared
 * with the bytes at hand before the picture is set up.
 */
#include <algorithm>
#include <array>
#include <bit>
#include <cstdlib>
#include <cstring>

#include "platform/machine/dib.h"
#include "strings/record_reader.h"

namespace {

enum Compression : DWORD { kPlain = BI_RGB, kRuns8 = 1, kRuns4 = 2, kMasks = 3, kMasksWithAlpha = 6 };

constexpr std::size_t kOldHeader = 12, kHeader = 40, kHeaderWithMasks = 52;

// What a header says, whichever of its forms it has.
struct Layout {
  std::int64_t width = 0, height = 0;
  bool isFromTop = false;
  unsigned bits = 0;
  DWORD compression = kPlain;
  std::array<DWORD, 3> masks{};  // of red, green and blue
  std::vector<COLORREF> colors;
  std::size_t end = 0;  // of header and colours

  bool hasRuns() const { return compression == kRuns8 || compression == kRuns4; }
  // Rows are filled up to whole groups of four bytes: 5 pixels of 24 bits are 120 bits, which
  // gives 151 / 32 * 4 = 16 bytes.
  std::size_t rowSize() const { return (static_cast<std::size_t>(width) * bits + 31) / 32 * 4; }
};

bool isSound(const Layout& layout) {
  constexpr unsigned kDepths[] = {1, 4, 8, 16, 24, 32};
  if (std::find(std::begin(kDepths), std::end(kDepths), layout.bits) == std::end(kDepths)) return false;
  // Dividing the limit avoids a product that could overflow, and the tests before it keep the
  // divisor above zero.
  if (layout.width <= 0 || layout.height <= 0 || layout.height > std::int64_t{kMostPixels} / layout.width)
    return false;
  switch (layout.compression) {
    case kPlain:
      return true;
    case kRuns8:
      return layout.bits == 8;
    case kRuns4:
      return layout.bits == 4;
    case kMasks:
    case kMasksWithAlpha:
      return layout.bits == 16 || layout.bits == 32;
    default:
      return false;
  }
}

void readColors(const RecordReader& bitmap, std::size_t count, std::size_t each, Layout& layout) {
  // Stops early where the bytes end, so there may be fewer colours than asked for; indices beyond
  // them are read as black. The bytes of a colour come as blue, green, red, and layout.end moves
  // past each one.
  for (; count > 0 && bitmap.has(layout.end, 1, each); --count, layout.end += each)
    layout.colors.push_back(
        RGB(bitmap.at<BYTE>(layout.end + 2), bitmap.at<BYTE>(layout.end + 1), bitmap.at<BYTE>(layout.end)));
}

Layout readLayout(const RecordReader& bitmap) {
  Layout layout;
  const std::size_t header = bitmap.at<DWORD>(0);
  const bool isOld = header == kOldHeader;
  // The empty layout has a depth and a width of 0, which isSound turns down.
  if ((!isOld && header < kHeader) || !bitmap.has(header, 0, 1)) return layout;
  layout.end = header;
  layout.bits = bitmap.at<WORD>(isOld ? 10 : 14);
  const std::size_t mostColors = layout.bits <= 8 ? std::size_t{1} << layout.bits : 0;
  if (isOld) {
    layout.width = bitmap.at<WORD>(4), layout.height = bitmap.at<WORD>(6);
    readColors(bitmap, mostColors, 3, layout);
    return layout;
  }
  layout.width = bitmap.at(4);
  // Widened before abs, because the lowest 32-bit number has no positive counterpart in 32 bits.
  layout.height = std::abs(std::int64_t{bitmap.at(8)});
  layout.isFromTop = bitmap.at(8) < 0;
  layout.compression = bitmap.at<DWORD>(16);
  if (layout.compression == kMasks || layout.compression == kMasksWithAlpha) {
    for (std::size_t i = 0; i < 3; ++i) layout.masks[i] = bitmap.at<DWORD>(kHeader + 4 * i);
    // After a 40-byte header the masks follow separately, three of four bytes or four with alpha,
    // and the colours come behind them. Longer headers already contain them.
    if (header < kHeaderWithMasks) layout.end += layout.compression == kMasks ? 12 : 16;
  } else if (layout.bits == 16) {
    layout.masks = {0x7C00, 0x3E0, 0x1F};
  } else {
    layout.masks = {0xFF0000, 0xFF00, 0xFF};
  }
  const std::size_t named = bitmap.at<DWORD>(32);
  // No number given means as many colours as the depth allows, such as 16 for 4 bits and none
  // above 8 bits.
  readColors(bitmap, named ? std::min<std::size_t>(named, 256) : mostColors, sizeof(RGBQUAD), layout);
  return layout;
}

BYTE channel(DWORD pixel, DWORD mask) {
  // Without a set bit the shift would be 32, which is undefined for a DWORD.
  if (!mask) return 0;
  const int shift = std::countr_zero(mask);
  // Stretches the channel to 0 to 255: under the mask 0x7C00 the value 16 becomes 16 * 255 / 31 =
  // 131. The product needs 64 bits, as a mask may cover all 32.
  return static_cast<BYTE>(std::uint64_t{(pixel & mask) >> shift} * 255 / (mask >> shift));
}

COLORREF colorOf(const Layout& layout, std::span<const BYTE> row, int x) {
  const auto at = static_cast<std::size_t>(x);
  if (layout.bits <= 8) {
    const std::size_t bit = at * layout.bits;
    // The leftmost pixel has the highest bits. With 4 bits and x = 3, bit is 12, so the second
    // byte is shifted by 0 and its lower half is the index.
    const std::size_t index = row[bit / 8] >> (8 - layout.bits - bit % 8) & ((1U << layout.bits) - 1);
    return index < layout.colors.size() ? layout.colors[index] : 0;
  }
  DWORD pixel = 0;
  // Fills the low bytes and leaves the others zero, which relies on little-endian order.
  std::memcpy(&pixel, row.data() + at * layout.bits / 8, layout.bits / 8);
  return RGB(channel(pixel, layout.masks[0]), channel(pixel, layout.masks[1]),
             channel(pixel, layout.masks[2]));
}

// Puts runs of equal pixels apart. What the runs leave out has the first colour.
class Runs {
 public:
  Runs(const Layout& layout, std::span<const BYTE> bytes) : layout_(layout), bytes_(bytes) {}

  Pixels read() {
    enum { kEndOfRow = 0, kEnd = 1, kMove = 2 };
    pixels_ = Pixels(static_cast<int>(layout_.width), static_cast<int>(layout_.height), color(0));
    // Each step needs two bytes, so cut-off data ends the picture quietly with the rows read so
    // far.
    while (has(2) && y_ < layout_.height) {
      const unsigned count = take(), value = take();
      if (count > 0) {
        for (unsigned i = 0; i < count; ++i) put(indexIn(value, i));
      } else if (value == kEndOfRow) {
        x_ = 0, ++y_;
      } else if (value == kEnd) {
        break;
      } else if (value == kMove) {
        if (!has(2)) break;
        move(static_cast<int>(take())), y_ += static_cast<int>(take());
      } else {
        // Values from 3 on are the number of single pixels that follow.
        takeSingle(value);
      }
    }
    return std::move(pixels_);
  }

 private:
  bool has(std::size_t count) const { return bytes_.size() >= count; }
  unsigned take() {
    const BYTE byte = bytes_.front();
    bytes_ = bytes_.subspan(1);
    return byte;
  }
  bool isHalf() const { return layout_.bits == 4; }
  unsigned indexIn(unsigned byte, unsigned pixel) const {
    // With 4 bits a byte holds two pixels that take turns: 0x5A gives 5 for even places and 10 for
    // odd ones.
    return !isHalf() ? byte : pixel % 2 ? byte & 15 : byte >> 4;
  }
  COLORREF color(std::size_t index) const {
    return index < layout_.colors.size() ? layout_.colors[index] : 0;
  }

  void put(unsigned index) {
    // Pixels past the end of a row are dropped, not carried into the next, and rows count from the
    // bottom unless the header says otherwise.
    if (x_ < layout_.width && y_ < layout_.height)
      pixels_.at(x_, layout_.isFromTop ? y_ : pixels_.height - 1 - y_) = color(index);
    move(1);
  }
  // What lies beyond the row is one place.
  void move(int count) { x_ = std::min(x_ + count, static_cast<int>(layout_.width)); }

  // They end at an even byte.
  void takeSingle(unsigned count) {
    const std::size_t size = isHalf() ? (count + 1) / 2 : count;
    // Emptying the bytes makes has(2) fail, which ends the loop in read.
    if (!has(size)) return void(bytes_ = {});
    for (unsigned i = 0; i < count; ++i) put(indexIn(bytes_[isHalf() ? i / 2 : i], i));
    // Five pixels of 4 bits take 3 bytes and skip 4. The filling byte may be missing at the very
    // end, hence the minimum.
    bytes_ = bytes_.subspan(std::min(size + size % 2, bytes_.size()));
  }

  const Layout& layout_;
  std::span<const BYTE> bytes_;
  Pixels pixels_;
  int x_ = 0;
  int y_ = 0;
};

}  // namespace

std::optional<Pixels> readDib(std::span<const BYTE> bitmap, std::size_t pixelsAt) {
  const Layout layout = readLayout(RecordReader(bitmap));
  if (!isSound(layout)) return std::nullopt;
  // Zero means that the pixels follow the header and colours directly.
  const std::size_t start = pixelsAt ? pixelsAt : layout.end;
  if (start > bitmap.size()) return std::nullopt;
  const std::span<const BYTE> bytes = bitmap.subspan(start);
  if (layout.hasRuns()) {
    constexpr std::int64_t kMostPerByte = 128;  // in full runs; fewer must not ask for a large picture
    // A picture of 1000 by 1000 needs at least 7812 bytes here. isSound has limited the product,
    // so it can't overflow.
    if (layout.width * layout.height / kMostPerByte > static_cast<std::int64_t>(bytes.size()))
      return std::nullopt;
    return Runs(layout, bytes).read();
  }
  // Counts the whole rows at hand by division, so no size is multiplied before it is known to fit;
  // rowSize is at least 4 for a sound layout.
  if (bytes.size() / layout.rowSize() < static_cast<std::size_t>(layout.height)) return std::nullopt;
  Pixels pixels(static_cast<int>(layout.width), static_cast<int>(layout.height));
  for (int y = 0; y < pixels.height; ++y) {
    const int row = layout.isFromTop ? y : pixels.height - 1 - y;
    const auto in = bytes.subspan(static_cast<std::size_t>(row) * layout.rowSize(), layout.rowSize());
    for (int x = 0; x < pixels.width; ++x) pixels.at(x, y) = colorOf(layout, in, x);
  }
  return pixels;
}

std::optional<Pixels> readBitmapFile(std::span<const BYTE> file) {
  constexpr std::size_t kFileHeader = sizeof(BITMAPFILEHEADER);
  const RecordReader reader(file);
  const std::size_t start = reader.at<DWORD>(10);
  if (file.size() <= kFileHeader || reader.at<WORD>(0) != 0x4D42) return std::nullopt;
  // The file counts the offset from its own beginning, readDib from behind the file header: 54
  // becomes 40. Anything that doesn't point past the file header becomes 0.
  return readDib(file.subspan(kFileHeader), start > kFileHeader ? start - kFileHeader : 0);
}

std::vector<BYTE> makeDib(const Pixels& pixels) {
  BITMAPINFO info{};
  info.bmiHeader = {
      .biSize = kHeader, .biWidth = pixels.width, .biHeight = pixels.height, .biPlanes = 1, .biBitCount = 24};
  // Filled up to four bytes like rowSize: 5 pixels take 15 bytes and get 16.
  const std::size_t row = (static_cast<std::size_t>(pixels.width) * 3 + 3) / 4 * 4;
  std::vector<BYTE> bytes(kHeader + row * static_cast<std::size_t>(pixels.height));
  writeDib(pixels, 0, static_cast<UINT>(pixels.height), info, bytes.data() + kHeader);
  std::memcpy(bytes.data(), &info.bmiHeader, kHeader);
  return bytes;
}
