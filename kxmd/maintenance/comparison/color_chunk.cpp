/*
 * Turns a colour into a block of bytes and back. The block holds its size, the packed colour value
 * and then texts: name and book for a colour that has both, or the red, green and blue numbers for
 * another RGB colour. Reading relies on the packed value and sets names only when both texts are
 * present, so the text of numbers has no effect there.
 */
#include "maintenance/comparison/color_chunk.h"

#include <algorithm>

#include "strings/format.h"
#include "strings/utf16.h"

namespace {

// Numbers and the letters of texts have their low byte first.
constexpr int kHeader = 24, kColorAt = 8, kTextsAt = 16;

void put(KxArray<std::uint8_t>& bytes, int at, std::uint32_t value, int width = 4) {
  for (int i = 0; i < width; ++i) bytes[at + i] = static_cast<std::uint8_t>(value >> (8 * i));
}

std::uint32_t number(const KxArray<std::uint8_t>& bytes, std::int64_t at, int width = 4) {
  std::uint32_t value = 0;
  for (int i = 0; i < width; ++i) value |= std::uint32_t{bytes[static_cast<int>(at) + i]} << (8 * i);
  return value;
}

// Its length with the zero at its end, and then the text.
int putText(KxArray<std::uint8_t>& bytes, int at, const std::u16string& text) {
  // The length counts bytes: two letters give 6, four for the letters and two for the zero. That
  // zero isn't written, because header has filled the block with zeros.
  put(bytes, at, static_cast<std::uint32_t>(2 * text.size() + 2));
  at += 4;
  for (const char16_t unit : text) {
    put(bytes, at, unit, 2);
    at += 2;
  }
  return at + 2;
}

// None when it doesn't lie within the bytes. Ends at the first zero.
bool readText(const KxArray<std::uint8_t>& bytes, std::int64_t size, std::int64_t& at, KxString& text) {
  if (at + 4 > size) return false;
  const std::int64_t length = number(bytes, at);
  at += 4;
  // Compared in 64 bits, so that a huge stored length can't wrap round.
  if (length > size - at) return false;
  std::u16string units;
  for (std::int64_t i = 0; i + 2 <= length; i += 2) {
    const auto unit = static_cast<char16_t>(number(bytes, at + i, 2));
    if (unit == 0) break;
    units += unit;
  }
  // Moves by the stored length even if a zero ended the text sooner, as the next text begins
  // there.
  at += length;
  text = text::fromUtf16(units);
  return true;
}

// extra is the room needed besides the letters: 16 bytes before the texts, and 6 for the length
// and the zero of each, so 22 for one text and 28 for two.
int sizeFor(std::size_t letters, int extra) {
  constexpr int kPadding = 4;
  return ((2 * static_cast<int>(letters) + extra) & ~kPadding) + kPadding;
}

KxArray<std::uint8_t> header(int size, const KxCmColor& color) {
  KxArray<std::uint8_t> bytes;
  for (int i = 0; i < size; ++i) bytes.append(0);
  put(bytes, 0, static_cast<std::uint32_t>(size));
  put(bytes, kColorAt, color.color());
  return bytes;
}

}  // namespace

KxArray<std::uint8_t> colorChunk(const KxCmColor& color) {
  const std::u16string name = text::toUtf16(color.colorName().view());
  const std::u16string book = text::toUtf16(color.bookName().view());
  if (!name.empty() && !book.empty()) {
    KxArray<std::uint8_t> bytes = header(sizeFor(name.size() + book.size(), 28), color);
    // The inner call writes the name and returns the place where the book begins.
    putText(bytes, putText(bytes, kTextsAt, name), book);
    return bytes;
  }
  if (!color.isByColor()) return header(kHeader, color);
  const std::u16string parts =
      text::toUtf16(text::format(L"%d,%d,%d", color.red(), color.green(), color.blue()));
  KxArray<std::uint8_t> bytes = header(sizeFor(parts.size(), 22), color);
  putText(bytes, kTextsAt, parts);
  return bytes;
}

void readColorChunk(const KxArray<std::uint8_t>& bytes, KxCmColor& color) {
  if (bytes.length() < kHeader) return;
  // Neither the stored size nor the real length may be exceeded.
  const std::int64_t size = std::min<std::int64_t>(number(bytes, 0), bytes.length());
  color = KxCmColor();
  color.setRGBM(number(bytes, kColorAt));
  std::int64_t at = kTextsAt;
  KxString name, book;
  if (readText(bytes, size, at, name) && readText(bytes, size, at, book) && !name.isEmpty() &&
      !book.isEmpty())
    color.setNames(name, book);
}
