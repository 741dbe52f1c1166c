/*
 * Packs a source name as UTF-16 bytes behind a 52-byte record, and reads it back. Both ways go
 * through the offset at byte 48, so the reader also takes records whose name starts later.
 */
#include "platform/ole/object_descriptor.h"

#include <cstring>

#include "platform/strings/utf16_bytes.h"

namespace {
constexpr std::size_t kSize = 52, kAspectAt = 20, kSourceAt = 48;
}

std::string objectDescriptor(const std::wstring& source) {
  const std::string name = text::toUtf16Bytes(source);
  std::string record(kSize, '\0');
  const auto put = [&](std::size_t at, std::size_t value) {
    const auto word = static_cast<DWORD>(value);
    std::memcpy(record.data() + at, &word, sizeof word);
  };
  put(0, kSize + name.size());
  put(kAspectAt, 1);
  put(kSourceAt, kSize);
  return record + name;
}

std::wstring sourceIn(const std::vector<BYTE>& descriptor) {
  DWORD start = 0;
  if (descriptor.size() < kSize) return {};
  std::memcpy(&start, descriptor.data() + kSourceAt, sizeof start);
  // An offset equal to the size gives an empty name; a larger one would wrap the subtraction
  // below.
  if (start < kSize || start > descriptor.size()) return {};
  return text::fromUtf16Bytes(
      {reinterpret_cast<const char*>(descriptor.data()) + start, descriptor.size() - start});
}
