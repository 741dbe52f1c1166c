/*
 * Writes a slide file: the header, the records in their order and an end record. Words gathers the
 * bytes of each step and is emptied by writeTo, so the first failed write stops the work and
 * leaves a partial file. Vectors are written with both ends in full, never as offsets.
 */
#include <algorithm>
#include <limits>
#include <string>

#include "slide/slide.h"
#include "slide/slide_fill.h"
#include "slide/slide_format.h"

namespace {

// Words with the low byte first.
class Words {
 public:
  Words& add(std::int32_t word) {
    // Only the low 16 bits are kept, in two's complement: -2 becomes FE FF.
    bytes_ += static_cast<char>(word & 0xFF);
    bytes_ += static_cast<char>(word >> 8 & 0xFF);
    return *this;
  }
  Words& add(const POINT& point) { return add(point.x).add(point.y); }
  Words& addType(slide::Type type, std::uint8_t data = 0) { return add(type << 8 | data); }
  Words& addText(const char* text, std::size_t length) {
    bytes_.append(text, length);
    return *this;
  }

  bool writeTo(std::FILE* stream) {
    const bool ok = std::fwrite(bytes_.data(), 1, bytes_.size(), stream) == bytes_.size();
    bytes_.clear();
    return ok;
  }

 private:
  std::string bytes_;
};

// The ratio of the sides times ten million: 1000 by 800 gives 12,500,000. Flat slides could exceed
// 32 bits, hence the clamp.
std::int32_t aspect(std::int32_t highX, std::int32_t highY) {
  constexpr double kUnit = 10'000'000;
  using Limits = std::numeric_limits<std::int32_t>;
  if (highY == 0) return 0;
  return static_cast<std::int32_t>(
      std::clamp(highX * kUnit / highY, double(Limits::min()), double(Limits::max())));
}

void addHeader(Words& words, std::int32_t highX, std::int32_t highY) {
  constexpr char kLevelTwo[] = "\r\n\x1A\0V\x02";
  constexpr int kHardwareFill = 2, kByteOrderTest = 0x1234;
  const std::int32_t ratio = aspect(highX, highY);
  // The text holds a zero byte, so its length comes from sizeof, less the terminator.
  words.addText(slide::kStart, slide::kStartLength).addText(kLevelTwo, sizeof(kLevelTwo) - 1);
  // The ratio takes two words, the lower half first.
  words.add(highX).add(highY).add(ratio).add(ratio >> 16).add(kHardwareFill).add(kByteOrderTest);
}

void addFill(Words& words, const SlideRecord& record) {
  // In 16 bits this is 0xFD00. What counts for the reader is that it is below 0.
  constexpr int kStartMark = -768;
  for (const SlideOutline& outline : splitFill(record.points)) {
    words.addType(slide::kColour, static_cast<std::uint8_t>(record.colour));
    words.addType(slide::kFill).add(static_cast<std::int32_t>(outline.size()) + 1).add(kStartMark);
    for (const POINT& point : outline) words.addType(slide::kFill).add(point);
    // The end mark repeats the last point with y negated, (4, 5) as (4, -5). That works only
    // because splitFill puts a point above 0 last.
    words.addType(slide::kFill).add(outline.back().x).add(-outline.back().y);
  }
}

void addRecord(Words& words, const SlideRecord& record) {
  if (record.kind == SlideKind::Fill) return addFill(words, record);
  words.addType(slide::kColour, static_cast<std::uint8_t>(record.colour));
  // A dot becomes a vector with equal ends, which the reader turns back into a dot.
  if (record.kind == SlideKind::Dot && !record.points.isEmpty())
    words.add(record.points[0]).add(record.points[0]);
  for (int i = 1; i < record.points.length(); ++i) words.add(record.points[i - 1]).add(record.points[i]);
}

}  // namespace

bool writeSlideFile(std::FILE* stream, std::int32_t highX, std::int32_t highY,
                    const SlideRecordList& records) {
  Words words;
  addHeader(words, highX, highY);
  if (!words.writeTo(stream)) return false;
  for (const SlideRecord& record : records) {
    addRecord(words, record);
    if (!words.writeTo(stream)) return false;
  }
  return words.addType(slide::kEnd).writeTo(stream);
}
