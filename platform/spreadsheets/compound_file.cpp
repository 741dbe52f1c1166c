#include "platform/spreadsheets/compound_file.h"

#include <algorithm>
#include <cstdint>
#include <cstring>

namespace {

constexpr std::string_view kMark = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";
constexpr std::size_t kHeader = 512, kSector = 512, kEntriesOfSector = kSector / 4, kDirectoryEntry = 128;
// Shorter streams would stand in sectors of another size.
constexpr std::size_t kShortest = 4096;
constexpr std::uint32_t kFree = 0xFFFFFFFF, kEnd = 0xFFFFFFFE, kTableSector = 0xFFFFFFFD;

template <typename Number>
void put(std::string& bytes, std::size_t at, Number value) {
  std::memcpy(bytes.data() + at, &value, sizeof value);
}

template <typename Number>
std::optional<Number> get(std::string_view bytes, std::size_t at) {
  Number value;
  if (at > bytes.size() || bytes.size() - at < sizeof value) return std::nullopt;
  std::memcpy(&value, bytes.data() + at, sizeof value);
  return value;
}

void putEntry(std::string& file, std::size_t at, std::u16string_view name, char kind, std::uint32_t child,
              std::uint32_t start, std::uint64_t size) {
  std::memcpy(file.data() + at, name.data(), name.size() * 2);
  put(file, at + 64, static_cast<std::uint16_t>((name.size() + 1) * 2));
  file[at + 66] = kind;
  file[at + 67] = 1;
  for (const std::size_t sibling : {68, 72}) put(file, at + sibling, kFree);
  put(file, at + 76, child);
  put(file, at + 116, start);
  put(file, at + 120, size);
}

}  // namespace

std::string compoundFileWith(std::string_view stream) {
  const std::size_t size = std::max(stream.size(), kShortest);
  const std::size_t streamSectors = (size + kSector - 1) / kSector;
  std::size_t tableSectors = 1;
  while (tableSectors * kEntriesOfSector < tableSectors + 1 + streamSectors) ++tableSectors;

  // First the table, then the directory, then the stream.
  std::string file(kHeader + (tableSectors + 1 + streamSectors) * kSector, '\0');
  std::copy(kMark.begin(), kMark.end(), file.begin());
  put(file, 24, std::uint16_t{0x3E});
  put(file, 26, std::uint16_t{3});
  put(file, 28, std::uint16_t{0xFFFE});
  put(file, 30, std::uint16_t{9});
  put(file, 32, std::uint16_t{6});
  put(file, 44, static_cast<std::uint32_t>(tableSectors));
  put(file, 48, static_cast<std::uint32_t>(tableSectors));
  put(file, 56, static_cast<std::uint32_t>(kShortest));
  put(file, 60, kEnd);
  put(file, 68, kEnd);
  for (std::size_t i = 0; i < 109; ++i)
    put(file, 76 + i * 4, i < tableSectors ? static_cast<std::uint32_t>(i) : kFree);

  const std::size_t firstOfStream = tableSectors + 1, last = tableSectors + streamSectors;
  for (std::size_t i = 0; i < tableSectors * kEntriesOfSector; ++i) {
    std::uint32_t next = kFree;
    if (i < tableSectors)
      next = kTableSector;
    else if (i == tableSectors || i == last)
      next = kEnd;
    else if (i < last)
      next = static_cast<std::uint32_t>(i + 1);
    put(file, kHeader + i * 4, next);
  }
  const std::size_t directory = kHeader + tableSectors * kSector;
  putEntry(file, directory, u"Root Entry", 5, 1, kEnd, 0);
  putEntry(file, directory + kDirectoryEntry, u"Workbook", 2, kFree,
           static_cast<std::uint32_t>(firstOfStream), size);
  std::copy(stream.begin(), stream.end(),
            file.begin() + static_cast<std::ptrdiff_t>(kHeader + firstOfStream * kSector));
  return file;
}

std::optional<std::string> streamOfCompoundFile(std::string_view bytes) {
  if (!bytes.starts_with(kMark) || get<std::uint16_t>(bytes, 30) != 9) return std::nullopt;
  const auto next = [&](std::uint32_t sector) -> std::optional<std::uint32_t> {
    const std::size_t inTable = sector / kEntriesOfSector;
    const auto table = inTable < 109 ? get<std::uint32_t>(bytes, 76 + inTable * 4) : std::nullopt;
    if (!table) return std::nullopt;
    return get<std::uint32_t>(bytes, kHeader + *table * kSector + sector % kEntriesOfSector * 4);
  };
  const auto directory = get<std::uint32_t>(bytes, 48);
  const std::size_t entry = kHeader + directory.value_or(0) * kSector + kDirectoryEntry;
  auto sector = get<std::uint32_t>(bytes, entry + 116);
  const auto size = get<std::uint64_t>(bytes, entry + 120);
  if (!directory || !sector || !size || *size > bytes.size()) return std::nullopt;
  std::string stream;
  while (stream.size() < *size) {
    const std::size_t at = sector ? kHeader + *sector * kSector : bytes.size();
    if (at >= bytes.size()) return std::nullopt;
    stream += bytes.substr(at, kSector);
    sector = next(*sector);
  }
  stream.resize(*size);
  stream.erase(std::find(stream.begin(), stream.end(), '\0'), stream.end());
  return stream;
}
