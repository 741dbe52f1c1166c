#include "online/gif_file.h"

#include <optional>

namespace {

constexpr std::size_t kHeader = 13;
constexpr char kExtension = '!', kImage = ',', kTrailer = ';';
constexpr int kGraphicControl = 0xF9;

int byteAt(std::string_view file, std::size_t at) { return static_cast<unsigned char>(file[at]); }
int wordAt(std::string_view file, std::size_t at) { return byteAt(file, at) | byteAt(file, at + 1) << 8; }

std::size_t tableSize(int flags) { return flags & 0x80 ? std::size_t{3} << ((flags & 7) + 1) : 0; }

// Behind the sub-blocks up to an empty one; none when the file ends before.
std::optional<std::size_t> skipSubBlocks(std::string_view file, std::size_t at) {
  while (at < file.size()) {
    const int length = byteAt(file, at);
    at += static_cast<std::size_t>(length) + 1;
    if (length == 0) return at;
  }
  return std::nullopt;
}

std::optional<std::size_t> skipExtension(std::string_view file, std::size_t at) {
  if (at + 2 >= file.size()) return std::nullopt;
  const int label = byteAt(file, at + 1);
  const bool isKnown = label == kGraphicControl || label == 0xFE || label == 0xFF || label == 0x01;
  return isKnown ? skipSubBlocks(file, at + 2) : std::nullopt;
}

std::optional<std::size_t> skipImage(std::string_view file, std::size_t at) {
  constexpr std::size_t kDescriptor = 10;
  if (at + kDescriptor >= file.size()) return std::nullopt;
  const std::size_t codeSize = at + kDescriptor + tableSize(byteAt(file, at + 9));
  return codeSize < file.size() ? skipSubBlocks(file, codeSize + 1) : std::nullopt;
}

}  // namespace

std::string GifFile::fileOf(const GifFrame& frame) const {
  return std::string(header) + std::string(frame.part) + kTrailer;
}

bool readGif(std::string_view file, GifFile& gif) {
  if (file.size() < kHeader) return false;
  const int flags = byteAt(file, 10);
  const std::size_t start = kHeader + tableSize(flags);
  if (start > file.size()) return false;
  gif.size = {wordAt(file, 6), wordAt(file, 8)};
  gif.header = file.substr(0, start);
  const std::size_t color = kHeader + 3 * static_cast<std::size_t>(byteAt(file, 11));
  if (color + 3 <= start)
    gif.background =
        RGB(static_cast<unsigned>(byteAt(file, color)), static_cast<unsigned>(byteAt(file, color + 1)),
            static_cast<unsigned>(byteAt(file, color + 2)));

  std::size_t control = 0;  // where that of the next frame begins, if it has one
  for (std::size_t at = start; at < file.size() && file[at] != kTrailer;) {
    const auto end = file[at] == kExtension ? skipExtension(file, at)
                     : file[at] == kImage   ? skipImage(file, at)
                                            : std::nullopt;
    if (!end) break;
    if (file[at] == kExtension && byteAt(file, at + 1) == kGraphicControl && *end - at == 8) control = at;
    if (file[at] == kImage) {
      const std::size_t begin = control ? control : at;
      GifFrame frame{.part = file.substr(begin, *end - begin),
                     .size = {wordAt(file, at + 5), wordAt(file, at + 7)},
                     .offset = {wordAt(file, at + 1), wordAt(file, at + 3)}};
      if (control) {
        frame.delay = wordAt(file, control + 4);
        frame.disposal = byteAt(file, control + 3) >> 2 & 7;
      }
      gif.frames.push_back(std::move(frame));
      control = 0;
    }
    at = *end;
  }
  return !gif.frames.empty();
}
