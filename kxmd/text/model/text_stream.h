#pragma once

#include <cstdint>
#include <vector>

#include "kxbase/string.h"
#include "text/model/pasted_field.h"

// The bytes of a text that is copied, little-endian. Lengths are multiples of a reference length, so that
// they fit a text of another size.
class TextStreamWriter {
 public:
  void u8(std::uint8_t value) { bytes_.push_back(value); }
  void i32(std::int32_t value) { u32(static_cast<std::uint32_t>(value)); }
  void u32(std::uint32_t value) { put(value, 4); }
  void f64(double value);
  void length(double value, double reference);
  void character(wchar_t character);
  void string(const KxString& text);  // up to a 0

  const std::vector<std::uint8_t>& bytes() const { return bytes_; }

 private:
  void put(std::uint64_t value, int size);

  std::vector<std::uint8_t> bytes_;
};

// Reads the same. Others may have written the bytes: nothing in them is taken for granted. Behind the end
// everything reads as 0.
class TextStreamReader {
 public:
  TextStreamReader(std::vector<std::uint8_t> bytes, bool isFromThisProcess)
      : objects(isFromThisProcess), bytes_(std::move(bytes)) {}

  std::uint8_t u8() { return static_cast<std::uint8_t>(take(1)); }
  std::int32_t i32() { return static_cast<std::int32_t>(u32()); }
  std::uint32_t u32() { return static_cast<std::uint32_t>(take(4)); }
  double f64();
  double length(double reference);
  wchar_t character();
  KxString string();

  std::size_t left() const { return bytes_.size() - next_; }
  bool isCutOff() const { return isCutOff_; }  // something was read behind the end
  // For contents that nobody writes: the whole stream is no good.
  void requireThat(bool isSound) { isRefused_ |= !isSound && !isCutOff_; }
  bool isRefused() const { return isRefused_; }

  CopiedObjects objects;

 private:
  std::uint64_t take(std::size_t size);

  std::vector<std::uint8_t> bytes_;
  std::size_t next_ = 0;
  bool isCutOff_ = false;
  bool isRefused_ = false;
};
