#pragma once

#include <cstdint>
#include <cstring>
#include <span>

// Reads values anywhere in some bytes; what lies outside of them is 0.
class RecordReader {
 public:
  explicit RecordReader(std::span<const std::uint8_t> bytes) : bytes_(bytes) {}

  std::size_t size() const { return bytes_.size(); }
  // Whether so many things of that size lie at the place.
  bool has(std::size_t place, std::uint64_t count, std::size_t each) const {
    return place <= bytes_.size() && count <= (bytes_.size() - place) / each;
  }
  template <typename Value = std::int32_t>
  Value at(std::size_t place) const {
    Value value{};
    if (has(place, 1, sizeof value)) std::memcpy(&value, bytes_.data() + place, sizeof value);
    return value;
  }
  // Empty when it doesn't all lie there.
  std::span<const std::uint8_t> part(std::size_t place, std::size_t size) const {
    return has(place, size, 1) ? bytes_.subspan(place, size) : std::span<const std::uint8_t>();
  }

 private:
  std::span<const std::uint8_t> bytes_;
};
