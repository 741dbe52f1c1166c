/*
 * Finds the name of the copied range in an object descriptor and the length of the compound file
 * in a block. Numbers are read through numberAt, which checks the bounds, and a value that points
 * outside the block ends in nullopt.
 */
#include <cstring>

#include "clipboard/spreadsheet/automation_reader.h"
#include "strings/utf16.h"

// What other programs put on the clipboard. None of it is trusted.

namespace {

template <typename Number>
std::optional<Number> numberAt(std::string_view block, std::size_t at) {
  // The first test keeps the subtraction from wrapping around when at lies behind the end.
  if (at > block.size() || block.size() - at < sizeof(Number)) return std::nullopt;
  Number number;
  std::memcpy(&number, block.data() + at, sizeof number);
  return number;
}

}  // namespace

std::optional<KxString> sourceOfCopyIn(std::string_view descriptor) {
  constexpr std::size_t kSourceAt = 48, kRecordSize = 52;
  const auto start = numberAt<std::uint32_t>(descriptor, kSourceAt);
  if (!start || *start < kRecordSize) return std::nullopt;
  std::u16string text;
  for (std::size_t at = *start;; at += sizeof(char16_t)) {
    const auto unit = numberAt<char16_t>(descriptor, at);
    // A text without its closing zero gives none rather than a cut name.
    if (!unit) return std::nullopt;
    if (*unit == 0) return KxString(text::fromUtf16(text));
    text += *unit;
  }
}

// The highest sector that the allocation tables mention decides the length. With a shift of 9 a
// sector has 512 bytes and 128 entries; if sector 5 is the highest, the file has (5 + 1) * 512 +
// 512 = 3584 bytes.
std::optional<std::size_t> compoundFileLength(std::string_view block) {
  constexpr std::size_t kHeader = 512, kShiftAt = 30, kCountAt = 44, kListAt = 76;
  constexpr int kLeastShift = 9, kMostShift = 12;
  constexpr std::uint32_t kMostInList = 109;
  const auto shift = numberAt<std::uint16_t>(block, kShiftAt);
  const auto count = numberAt<std::uint32_t>(block, kCountAt);
  if (block.size() < kHeader || !shift || !count || *shift < kLeastShift || *shift > kMostShift ||
      *count > kMostInList)
    return std::nullopt;
  const std::size_t sector = std::size_t{1} << *shift, entries = sector / sizeof(std::int32_t);
  std::int64_t greatest = 0;
  for (std::size_t i = 0; i < *count; ++i) {
    // The 109 possible entries from 76 on end exactly at 512, within the header.
    const std::int32_t table = numberAt<std::int32_t>(block, kListAt + i * sizeof table).value_or(-1);
    const std::size_t start = kHeader + static_cast<std::size_t>(std::max(table, 0)) * sector;
    if (table < 0 || start + sector > block.size()) return std::nullopt;
    greatest = std::max<std::int64_t>(greatest, table);
    for (std::size_t k = 0; k < entries; ++k) {
      // Needs no test, as the whole sector was found to lie within the block.
      const std::int32_t next = *numberAt<std::int32_t>(block, start + k * sizeof next);
      greatest = std::max<std::int64_t>(greatest, next);
      // No other sector may lead to the last one.
      if (next != -1) greatest = std::max(greatest, static_cast<std::int64_t>(i * entries + k));
    }
  }
  const std::size_t length = (static_cast<std::size_t>(greatest) + 1) * sector + kHeader;
  return length <= block.size() ? std::optional(length) : std::nullopt;
}
