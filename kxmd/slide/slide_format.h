#pragma once

#include <cstddef>
#include <cstdint>

// What the writer and the reader of slide files must agree on.
namespace slide {

constexpr char kStart[] = "AutoCAD Slide";
constexpr std::size_t kStartLength = sizeof(kStart) - 1;
constexpr std::size_t kHeaderSize = 31;

// The high byte of a record's first word; lower ones begin a vector with its first coordinate.
enum Type : std::uint8_t {
  kLastVector = 0x7F,
  kOffsetVector = 0xFB,
  kEnd = 0xFC,
  kFill = 0xFD,
  kCommonEndVector = 0xFE,
  kColour = 0xFF
};

// Readers take no larger fills.
constexpr int kMostFillPoints = 9;

}  // namespace slide
