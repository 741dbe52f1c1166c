/*
 * Passes the clipboard between programs through one file in the shared folder. Putting writes all
 * formats to a second file and renames it over the first; taking reads the file when its stamp
 * differs from the one remembered. Both remember the stamp they leave behind, so a program doesn't
 * take back what it has put there itself.
 */
#include "platform/machine/shared_clipboard.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/machine/atoms.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"
#include "win/clipboard.h"

namespace {

constexpr const char* kFile = "clipboard";

SharedFolder& folder() { return Machine::current().memory.shared; }

// Each format as its number, its name and its memory, the latter two behind their lengths.
void add(std::string& bytes, std::string_view part) {
  // The length takes eight bytes in the machine's own byte order, so a part of 3 bytes adds 11.
  const std::uint64_t length = part.size();
  bytes.append(reinterpret_cast<const char*>(&length), sizeof length);
  bytes += part;
}

std::optional<std::string_view> take(std::string_view& bytes) {
  std::uint64_t length = 0;
  if (bytes.size() < sizeof length) return std::nullopt;
  std::memcpy(&length, bytes.data(), sizeof length);
  bytes.remove_prefix(sizeof length);
  // The length is compared with what is left after it, so a file that is cut short ends the
  // reading instead of running past its end.
  if (length > bytes.size()) return std::nullopt;
  const std::string_view part = bytes.substr(0, length);
  bytes.remove_prefix(length);
  return part;
}

}  // namespace

bool SharedClipboard::open() {
  return !folder().isShared() || isOpen_.tryTake(folder().path("clipboard-open"));
}

std::optional<SharedClipboard::Contents> SharedClipboard::takeNew() {
  const std::string path = folder().isShared() ? folder().path(kFile) : "";
  // Without a shared folder the stamp equals the known one, and nothing is new.
  const FileStamp now = path.empty() ? known_ : FileStamp::of(path);
  if (now == known_) return std::nullopt;
  known_ = now;
  std::ifstream file(path, std::ios::binary);
  const std::string whole{std::istreambuf_iterator<char>(file), {}};
  std::string_view bytes = whole;
  Contents contents;
  while (const auto number = take(bytes)) {
    const auto name = take(bytes), memory = take(bytes);
    UINT format = 0;
    if (!name || !memory || number->size() != sizeof format) break;
    std::memcpy(&format, number->data(), sizeof format);
    // The number in the file is the writer's. A named format is registered here by its name, which
    // gives the number that holds in this program.
    if (!name->empty()) format = RegisterClipboardFormatW(text::fromUtf8(*name).c_str());
    contents[format] = {memory->begin(), memory->end()};
  }
  return contents;
}

bool SharedClipboard::put(const Contents& contents) {
  if (!folder().isShared()) return true;
  std::string bytes;
  for (const auto& [format, memory] : contents) {
    add(bytes, {reinterpret_cast<const char*>(&format), sizeof format});
    add(bytes, text::toUtf8(registeredName(format)));
    add(bytes, {reinterpret_cast<const char*>(memory.data()), memory.size()});
  }
  const std::string path = folder().path(kFile), next = path + "-next";
  std::ofstream file(next, std::ios::binary | std::ios::trunc);
  file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
  file.close();
  std::error_code error;
  // Readers find the old file or the whole new one, since the rename comes after the closed file
  // has proved good.
  if (file) std::filesystem::rename(next, path, error);
  const bool isThere = file && !error;
  if (!isThere) std::filesystem::remove(next, error);
  // After a failure a stamp that fits no known state is kept, so that the next takeNew reads what
  // the others still have.
  known_ = isThere ? FileStamp::of(path) : FileStamp{.file = 1};
  return isThere;
}
