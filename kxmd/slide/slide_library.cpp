/*
 * Finds a slide by name in a library file and lets readSlideFile read it from there. The directory
 * entries behind the header are read one by one until a name matches, regardless of case, or no
 * whole entry is left.
 */
#include <string>

#include "slide/slide.h"
#include "strings/characters.h"

namespace {

constexpr long kHeaderSize = 32;

struct DirectoryEntry {
  std::string name;
  std::int32_t offset = 0;

  bool read(std::FILE* stream) {
    constexpr std::size_t kNameSize = 32;
    std::uint8_t bytes[kNameSize + 4];
    if (std::fread(bytes, 1, sizeof(bytes), stream) != sizeof(bytes)) return false;
    name.assign(reinterpret_cast<const char*>(bytes), kNameSize);
    // A name that fills all 32 bytes has no terminator; find then gives npos and the minimum keeps
    // it whole.
    name.resize(std::min(name.find('\0'), kNameSize));
    std::uint32_t value = 0;
    // The lowest byte is stored first: 10 01 00 00 in hex gives 0x110.
    for (int i = 3; i >= 0; --i) value = value << 8 | bytes[kNameSize + static_cast<std::size_t>(i)];
    offset = static_cast<std::int32_t>(value);
    return true;
  }
};

}  // namespace

bool readSlideFromLibrary(std::FILE* stream, const wchar_t* name, double& highX, double& highY,
                          SlideRecordList& records) {
  if (!name || std::fseek(stream, kHeaderSize, SEEK_SET) != 0) return false;
  for (DirectoryEntry entry; entry.read(stream);)
    if (text::equalNoCase(text::fromAnsi(entry.name), name))
      return entry.offset >= 0 && std::fseek(stream, entry.offset, SEEK_SET) == 0 &&
             readSlideFile(stream, highX, highY, records);
  return false;
}
