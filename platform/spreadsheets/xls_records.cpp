/*
 * Cuts a stream into records and reads numbers and texts out of them. A record and those that
 * continue it become one run of bytes, so numbers can be read across the seams; the seams are
 * remembered because texts repeat their flags there. Each read moves the place on, and one beyond
 * the end throws.
 */
#include "platform/spreadsheets/xls_records.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "platform/strings/code_page.h"
#include "strings/utf16.h"

namespace {

constexpr std::size_t kHead = 4;
constexpr int kContinue = 0x3C;

[[noreturn]] void refuse() { throw std::runtime_error("the file is damaged"); }

}  // namespace

void XlsRecord::add(std::string_view piece) {
  if (!bytes_.empty()) pieces_.push_back(bytes_.size());
  bytes_ += piece;
}

void XlsRecord::clear() {
  bytes_.clear();
  pieces_.clear();
  at_ = 0;
}

std::string_view XlsRecord::take(std::size_t size) {
  // Checked before the place moves, so that a refused read changes nothing.
  if (rest() < size) refuse();
  at_ += size;
  return std::string_view(bytes_).substr(at_ - size, size);
}

template <typename Number>
Number XlsRecord::number() {
  Number value;
  std::memcpy(&value, take(sizeof value).data(), sizeof value);
  return value;
}

// The header's inline methods use these from other sources, where the template's body can't be
// seen.
template std::uint8_t XlsRecord::number();
template std::uint16_t XlsRecord::number();
template std::uint32_t XlsRecord::number();
template double XlsRecord::number();

std::wstring XlsRecord::text(std::size_t letters, const XlsTexts& texts) {
  if (!texts.areUnicode) return text::fromCodePage(take(letters), texts.codePage.c_str());
  constexpr int kWide = 1, kHasReadings = 4, kHasFonts = 8;
  constexpr std::size_t kFont = 4;
  int flags = byte();
  const std::size_t fonts = flags & kHasFonts ? word() : 0, readings = flags & kHasReadings ? twoWords() : 0;
  std::u16string units;
  while (units.size() < letters) {
    // Each piece of a text says anew how wide its letters are.
    const auto piece = std::lower_bound(pieces_.begin(), pieces_.end(), at_);
    // With 10 letters, 4 of them in the first piece, a new flags byte stands before the fifth.
    // Read as a letter, it would shift all that follow.
    if (piece != pieces_.end() && *piece == at_) flags = byte();
    units += flags & kWide ? static_cast<char16_t>(word()) : static_cast<char16_t>(byte());
  }
  // Fonts and readings stand behind the letters and have to be passed for the next text to start
  // right.
  take(fonts * kFont + readings);
  return text::fromUtf16(units);
}

std::string_view XlsRecords::piece(std::size_t place, int& type) const {
  type = -1;
  // The first test keeps the subtraction from wrapping around.
  if (place > bytes_.size() || bytes_.size() - place < kHead) return {};
  std::uint16_t head[2];
  std::memcpy(head, bytes_.data() + place, sizeof head);
  if (bytes_.size() - place - kHead < head[1]) refuse();
  type = head[0];
  return bytes_.substr(place + kHead, head[1]);
}

bool XlsRecords::next(XlsRecord& record) {
  record.clear();
  std::string_view bytes = piece(at_, record.type);
  if (record.type < 0) return false;
  // A type of its own, so that the record keeps that of its first piece.
  for (int type = record.type;;) {
    record.add(bytes);
    at_ += kHead + bytes.size();
    bytes = piece(at_, type);
    if (type != kContinue) return true;
  }
}
