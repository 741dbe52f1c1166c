/*
 * Turns values into little-endian bytes and back, with text as UTF-16 units. Reading past the end
 * sets a flag and moves to the end, so all later reads give 0 as well.
 */
#include "text/model/text_stream.h"

#include <bit>
#include <cmath>

#include "strings/utf16.h"
#include "text/model/tolerance.h"

void TextStreamWriter::put(std::uint64_t value, int size) {
  // Lowest byte first: 0x1234 in two bytes becomes 34 12.
  for (int i = 0; i < size; ++i) u8(static_cast<std::uint8_t>(value >> 8 * i));
}

void TextStreamWriter::f64(double value) { put(std::bit_cast<std::uint64_t>(value), 8); }

void TextStreamWriter::length(double value, double reference) {
  f64(isZero(reference) ? value : value / reference);
}

void TextStreamWriter::character(wchar_t character) {
  const std::u16string units = text::toUtf16({&character, 1});
  // A character that needs two units becomes U+FFFD, as the reader takes exactly one.
  put(units.size() == 1 ? units[0] : 0xFFFD, 2);
}

void TextStreamWriter::string(const KxString& text) {
  for (const char16_t unit : text::toUtf16(text.view())) put(unit, 2);
  put(0, 2);
}

std::uint64_t TextStreamReader::take(std::size_t size) {
  if (left() < size) {
    isCutOff_ = true;
    next_ = bytes_.size();
    return 0;
  }
  std::uint64_t value = 0;
  for (std::size_t i = 0; i < size; ++i) value |= std::uint64_t{bytes_[next_++]} << 8 * i;
  return value;
}

double TextStreamReader::f64() {
  const double value = std::bit_cast<double>(take(8));
  requireThat(std::isfinite(value));
  return std::isfinite(value) ? value : 0;
}

double TextStreamReader::length(double reference) {
  const double value = f64() * (isZero(reference) ? 1 : reference);
  // Checked again, since two finite factors can overflow together.
  requireThat(std::isfinite(value));
  return value;
}

wchar_t TextStreamReader::character() {
  const auto unit = static_cast<char16_t>(take(2));
  return text::fromUtf16({&unit, 1})[0];
}

KxString TextStreamReader::string() {
  std::u16string units;
  while (const auto unit = static_cast<char16_t>(take(2))) units += unit;
  return text::fromUtf16(units);
}
