#include "platform/machine/picture_header.h"

#include <cstddef>
#include <cstdint>

#include "platform/machine/pixels.h"

namespace {

using namespace std::string_view_literals;

// Numbers at places of a file; 0 past its end.
struct Bytes {
  std::string_view all;

  int at(std::size_t place) const { return place < all.size() ? static_cast<unsigned char>(all[place]) : 0; }
  int bigWord(std::size_t place) const { return at(place) << 8 | at(place + 1); }
  int littleWord(std::size_t place) const { return at(place + 1) << 8 | at(place); }
  std::int64_t big(std::size_t place) const {
    return std::int64_t{bigWord(place)} << 16 | bigWord(place + 2);
  }
  std::int64_t little(std::size_t place) const {
    return std::int64_t{littleWord(place + 2)} << 16 | littleWord(place);
  }
};

std::optional<PictureHeader> checked(std::int64_t width, std::int64_t height, std::int64_t dotsPerInch) {
  if (width <= 0 || height <= 0 || width > std::int64_t{kMostPixels} ||
      height > std::int64_t{kMostPixels} / width)
    return std::nullopt;
  if (dotsPerInch < 0 || dotsPerInch > 10'000) dotsPerInch = 0;
  return PictureHeader{static_cast<int>(width), static_cast<int>(height), static_cast<int>(dotsPerInch)};
}

std::int64_t perInch(std::int64_t perMetre) { return (perMetre * 254 + 5'000) / 10'000; }

std::optional<PictureHeader> readPng(const Bytes& file) {
  constexpr std::size_t kFirstChunk = 8, kMostHeader = 1 << 16;
  if (file.all.size() < 33 || file.all.substr(12, 4) != "IHDR") return std::nullopt;
  std::int64_t dots = 0;
  for (std::size_t at = kFirstChunk; at + 12 <= file.all.size() && at < kMostHeader;) {
    const std::string_view kind = file.all.substr(at + 4, 4);
    if (kind == "IDAT") break;
    if (kind == "pHYs" && file.at(at + 16) == 1) dots = perInch(file.big(at + 8));
    at += 12 + static_cast<std::size_t>(file.big(at));
  }
  return checked(file.big(16), file.big(20), dots);
}

std::optional<PictureHeader> readJpeg(const Bytes& file) {
  int dots = 0;
  for (std::size_t at = 2; at + 9 < file.all.size();) {
    if (file.at(at) != 0xFF) return std::nullopt;
    const int marker = file.at(at + 1);
    if (marker == 0xE0 && file.all.substr(at + 4, 5) == "JFIF\0"sv && file.at(at + 11) == 1)
      dots = file.bigWord(at + 12);
    const bool isFrame =
        marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (isFrame) return checked(file.bigWord(at + 7), file.bigWord(at + 5), dots);
    const int length = file.bigWord(at + 2);
    if (length < 2) return std::nullopt;
    at += 2 + static_cast<std::size_t>(length);
  }
  return std::nullopt;
}

std::optional<PictureHeader> readBmp(const Bytes& file) {
  if (file.all.size() < 54) return std::nullopt;
  const auto height = static_cast<std::int32_t>(file.little(22));
  return checked(file.little(18), height < 0 ? -std::int64_t{height} : height, perInch(file.little(38)));
}

}  // namespace

std::optional<PictureHeader> readPictureHeader(std::string_view file) {
  const Bytes bytes{file};
  if (file.starts_with("\x89PNG\r\n\x1a\n")) return readPng(bytes);
  if (file.starts_with("\xff\xd8\xff")) return readJpeg(bytes);
  if (file.starts_with("BM")) return readBmp(bytes);
  const bool isGif = file.starts_with("GIF87a") || file.starts_with("GIF89a");
  if (isGif && file.size() > 13) return checked(bytes.littleWord(6), bytes.littleWord(8), 0);
  return std::nullopt;
}
