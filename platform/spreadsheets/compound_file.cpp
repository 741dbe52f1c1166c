/*
 * Writes a compound file with a single stream named Workbook, and reads a stream by name from such
 * a file through libgsf. The writer puts the header, the sector table, the directory and the
 * stream one after another, so each sector number follows from the counts alone. The reader checks
 * the mark before it sets up the library, and gives nothing if a step fails.
 */
#include "platform/spreadsheets/compound_file.h"

#include <gsf/gsf-infile-msole.h>
#include <gsf/gsf-input-memory.h>
#include <gsf/gsf-utils.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <memory>

// These are constants everywhere else.
#undef FALSE
#undef TRUE

namespace {

constexpr std::string_view kMark = "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1";
constexpr std::size_t kHeader = 512, kSector = 512, kEntriesOfSector = kSector / 4, kDirectoryEntry = 128;
// Shorter streams would stand in sectors of another size.
constexpr std::size_t kShortest = 4096;
constexpr std::uint32_t kFree = 0xFFFFFFFF, kEndOfChain = 0xFFFFFFFE, kTableSector = 0xFFFFFFFD;

template <typename Number>
void put(std::string& bytes, std::size_t at, Number value) {
  // Copies the number in the machine's byte order, which has to be little-endian, as the format
  // is.
  std::memcpy(bytes.data() + at, &value, sizeof value);
}

void putEntry(std::string& file, std::size_t at, std::u16string_view name, char kind, std::uint32_t child,
              std::uint32_t start, std::uint64_t size) {
  std::memcpy(file.data() + at, name.data(), name.size() * 2);
  // The length is in bytes and includes the closing zero: 18 for Workbook. The name's field has 64
  // bytes, so a name may have 31 characters.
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
  // A shorter stream is padded with zeros, and its recorded size is the padded one, so a reader
  // gets the zeros too.
  const std::size_t size = std::max(stream.size(), kShortest);
  const std::size_t streamSectors = (size + kSector - 1) / kSector;
  // The table also needs entries for itself and the directory, so it grows until all fit. 100,000
  // bytes take 196 sectors: one table sector has 128 entries for 198, two have 256 for 199.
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
  put(file, 60, kEndOfChain);
  put(file, 68, kEndOfChain);
  // The header has room for 109 table sectors, which limits the stream to 13,842 sectors.
  for (std::size_t i = 0; i < 109; ++i)
    put(file, 76 + i * 4, i < tableSectors ? static_cast<std::uint32_t>(i) : kFree);

  const std::size_t firstOfStream = tableSectors + 1, last = tableSectors + streamSectors;
  // Each entry names the sector that follows its own. For 4096 bytes, entry 0 is the table, 1 the
  // directory, 2 to 8 lead on, 9 ends the stream and the rest are free.
  for (std::size_t i = 0; i < tableSectors * kEntriesOfSector; ++i) {
    std::uint32_t next = kFree;
    if (i < tableSectors)
      next = kTableSector;
    else if (i == tableSectors || i == last)
      next = kEndOfChain;
    else if (i < last)
      next = static_cast<std::uint32_t>(i + 1);
    put(file, kHeader + i * 4, next);
  }
  const std::size_t directory = kHeader + tableSectors * kSector;
  // The root has no data of its own, and its child is entry 1, the stream.
  putEntry(file, directory, u"Root Entry", 5, 1, kEndOfChain, 0);
  putEntry(file, directory + kDirectoryEntry, u"Workbook", 2, kFree,
           static_cast<std::uint32_t>(firstOfStream), size);
  std::copy(stream.begin(), stream.end(),
            file.begin() + static_cast<std::ptrdiff_t>(kHeader + firstOfStream * kSector));
  return file;
}

namespace {

// It would write what it dislikes to where the user reads.
void prepareLibrary() {
  static const bool isReady = [] {
    gsf_init();
    // Replaces GLib's default handler for the whole process, not just for this library.
    g_log_set_default_handler([](const char*, GLogLevelFlags, const char*, void*) {}, nullptr);
    return true;
  }();
  static_cast<void>(isReady);
}

}  // namespace

bool isCompoundFile(std::string_view bytes) { return bytes.starts_with(kMark); }

std::optional<std::string> streamOfCompoundFile(std::string_view bytes, const char* name) {
  if (!isCompoundFile(bytes)) return std::nullopt;
  prepareLibrary();
  const auto own = [](auto* object) {
    return std::unique_ptr<std::remove_pointer_t<decltype(object)>, void (*)(gpointer)>(object,
                                                                                        g_object_unref);
  };
  const auto* data = reinterpret_cast<const guint8*>(bytes.data());
  // The input borrows the bytes without freeing them. The owners are released in reverse order, so
  // it outlives the file that reads from it.
  const auto whole = own(gsf_input_memory_new(data, static_cast<gsf_off_t>(bytes.size()), false));
  const auto file = own(gsf_infile_msole_new(whole.get(), nullptr));
  if (!file) return std::nullopt;
  const auto found = own(gsf_infile_child_by_name(GSF_INFILE(file.get()), name));
  const gsf_off_t size = found ? gsf_input_size(found.get()) : -1;
  // The size comes from the file's own directory, so it is held against the file's length before
  // memory is taken for it.
  if (size < 0 || static_cast<std::size_t>(size) > bytes.size()) return std::nullopt;
  std::string stream(static_cast<std::size_t>(size), '\0');
  // An empty stream isn't read at all, because a null answer counts as a failure.
  const bool isRead =
      size == 0 || gsf_input_read(found.get(), stream.size(), reinterpret_cast<guint8*>(stream.data()));
  return isRead ? std::optional(std::move(stream)) : std::nullopt;
}
