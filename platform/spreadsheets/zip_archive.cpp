/*
 * Finds files in a zip archive that is held in memory and unpacks them into an XmlStream, by means
 * of libzip. read checks the entry first and then hands on pieces until the file ends or the
 * stream wants no more, so the unpacked file needn't be held whole.
 */
#include "platform/spreadsheets/zip_archive.h"

#include <zip.h>

#include <memory>
#include <stdexcept>
#include <vector>

#include "platform/spreadsheets/xml_stream.h"

namespace {

// Names differ in case from those that other parts of the file use.
constexpr zip_flags_t kAnyCase = ZIP_FL_NOCASE;

zip* open(std::string_view bytes) {
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
  zip* archive = source ? zip_open_from_source(source, ZIP_RDONLY, nullptr) : nullptr;
  if (archive) return archive;
  // Only an opened archive takes over the source; after a failure it is still ours to free.
  if (source) zip_source_free(source);
  throw std::runtime_error("the file is damaged");
}

// Even a long list of equal lines isn't packed more densely.
void checkSize(const zip_stat_t& file, std::uint64_t unpacked) {
  constexpr std::uint64_t kAlways = 32 << 20, kDensest = 150;
  // 1 MiB of packed bytes may thus become 182 MiB at most.
  if (unpacked > kAlways + file.comp_size * kDensest)
    throw std::runtime_error("the file is too large when it is unpacked");
}

}  // namespace

ZipArchive::ZipArchive(std::string_view bytes) : archive_(open(bytes)) {}

ZipArchive::~ZipArchive() { zip_discard(archive_); }

bool ZipArchive::has(const std::string& name) const {
  return zip_name_locate(archive_, name.c_str(), kAnyCase) >= 0;
}

void ZipArchive::read(const std::string& name, XmlStream& stream) const {
  zip_stat_t found;
  zip_stat_init(&found);
  if (zip_stat(archive_, name.c_str(), kAnyCase, &found) != 0)
    throw std::runtime_error("the file lacks a part");
  if (found.encryption_method != ZIP_EM_NONE)
    throw std::runtime_error("the file is protected with a password");
  // The size in the directory can refuse a file before it is unpacked. The loop counts the real
  // bytes as well, since the two may differ.
  checkSize(found, found.size);
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive_, found.index, 0),
                                                               zip_fclose);
  if (!file) throw std::runtime_error("the file is damaged");
  std::vector<char> piece(1 << 16);
  for (std::uint64_t unpacked = 0;;) {
    const zip_int64_t size = zip_fread(file.get(), piece.data(), piece.size());
    if (size < 0) throw std::runtime_error("the file is damaged");
    if (size == 0) return stream.finish();
    checkSize(found, unpacked += static_cast<std::uint64_t>(size));
    // A stream that has stopped needs no finish, and the rest stays packed.
    if (!stream.take({piece.data(), static_cast<std::size_t>(size)})) return;
  }
}
