/*
 * Reads slide files into records. The header comes first, because it settles the byte order by
 * which all later words are read. After it, readRecords takes one record after another until the
 * end record, while the colour and the last point carry over from each to the next. When a file
 * breaks off or holds an unknown type, the answer is false, but the records read so far stay in
 * the list.
 */
#include <cstring>

#include "slide/slide.h"
#include "slide/slide_format.h"
#include "strings/characters.h"

namespace {

std::int32_t signedByte(std::uint8_t byte) { return static_cast<std::int8_t>(byte); }

// Broken files may lead anywhere, so the sum wraps around.
std::int32_t moved(std::int32_t from, std::uint8_t by) {
  // Unsigned addition wraps where a signed one would be undefined. The byte counts as signed: 10
  // moved by 0xFE is 8.
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(from) +
                                   static_cast<std::uint32_t>(signedByte(by)));
}

class SlideReader {
 public:
  SlideReader(std::FILE* stream, SlideRecordList& records) : stream_(stream), records_(records) {}

  bool readHeader(double& highX, double& highY) {
    constexpr int kLevel = 18, kHighX = 19, kHighY = 21, kByteOrder = 29;
    std::uint8_t header[slide::kHeaderSize];
    if (!read(header)) return false;
    const std::string_view start(reinterpret_cast<const char*>(header), slide::kStartLength);
    if (!text::equalNoCase(text::fromUtf8(start), text::fromUtf8(slide::kStart))) return false;
    if (header[kLevel] < 1 || header[kLevel] > 2) return false;
    // The test number 0x1234 begins with 0x12 only if high bytes come first. This has to be known
    // before the two coordinates below are read.
    highByteFirst_ = header[kByteOrder] == 0x12;
    highX = coordinate(header + kHighX);
    highY = coordinate(header + kHighY);
    return true;
  }

  // Reads records up to the end of the slide.
  bool readRecords() {
    for (;;) {
      std::uint8_t first[2];
      if (!read(first)) return false;
      // The type is the high byte wherever it is stored. Types from 0x80 to 0xFA match no branch
      // below and end the reading as broken.
      const std::uint8_t type = first[highByteFirst_ ? 0 : 1], data = first[highByteFirst_ ? 1 : 0];
      if (type == slide::kEnd) return true;
      if (type == slide::kColour)
        colour_ = data;
      else if (!(type <= slide::kLastVector        ? readVector(coordinate(first))
                 : type == slide::kOffsetVector    ? readOffsetVector(data)
                 : type == slide::kCommonEndVector ? readCommonEndVector(data)
                 : type == slide::kFill            ? readFill()
                                                   : false))
        return false;
    }
  }

 private:
  template <std::size_t size>
  bool read(std::uint8_t (&bytes)[size]) {
    return std::fread(bytes, 1, size, stream_) == size;
  }

  std::int32_t coordinate(const std::uint8_t* word) const {
    // The cast to 16 bits brings back the sign: 0xFFFF becomes -1.
    return static_cast<std::int16_t>(highByteFirst_ ? word[0] << 8 | word[1] : word[1] << 8 | word[0]);
  }
  POINT point(const std::uint8_t* words) const { return {coordinate(words), coordinate(words + 2)}; }

  void append(SlideKind kind, KxArray<POINT> points) { records_.append({kind, colour_, std::move(points)}); }

  bool readVector(std::int32_t fromX) {
    std::uint8_t words[6];
    if (!read(words)) return false;
    // The start of the vector, not its end, is what later offsets count from.
    last_ = {fromX, coordinate(words)};
    const POINT to = point(words + 2);
    if (to == last_)
      append(SlideKind::Dot, {to});
    else
      append(SlideKind::Vector, {last_, to});
    return true;
  }

  bool readOffsetVector(std::uint8_t fromX) {
    std::uint8_t offsets[3];
    if (!read(offsets)) return false;
    // Both ends count from the old last point, so last_ may change only afterwards. From (100,
    // 50), the bytes 5, 0xFE, 10, 0 give a vector from (105, 48) to (110, 50), and (105, 48) is
    // the new last point.
    const POINT from{moved(last_.x, fromX), moved(last_.y, offsets[0])};
    append(SlideKind::Vector, {from, {moved(last_.x, offsets[1]), moved(last_.y, offsets[2])}});
    last_ = from;
    return true;
  }

  bool readCommonEndVector(std::uint8_t toX) {
    std::uint8_t toY[1];
    if (!read(toY)) return false;
    const POINT to{moved(last_.x, toX), moved(last_.y, toY[0])};
    append(SlideKind::Vector, {last_, to});
    // Here the end is kept instead, so a run of these records forms a connected line.
    last_ = to;
    return true;
  }

  bool readFill() {
    std::uint8_t start[4];
    if (!read(start)) return false;
    const POINT mark = point(start);  // the number of records to follow, and a sign below 0
    // A triangle announces 4 records: three corners and the end mark. A record that can't be a
    // start is passed over, and reading goes on behind it.
    if (mark.x < 2 || mark.x > slide::kMostFillPoints + 1 || mark.y >= 0) return true;
    KxArray<POINT> points;
    for (int left = mark.x; left > 0; --left) {
      std::uint8_t words[6];
      if (!read(words) || words[highByteFirst_ ? 0 : 1] != slide::kFill) return false;
      const POINT vertex = point(words + 2);
      const bool ends = vertex.y < 0;
      // A y below 0 marks the end, so it may come only in the last record; it adds no corner.
      if (ends && left > 1) return false;
      if (!ends) points.append(vertex);
    }
    if (!points.isEmpty()) append(SlideKind::Fill, std::move(points));
    return true;
  }

  std::FILE* stream_;
  SlideRecordList& records_;
  bool highByteFirst_ = false;
  std::uint16_t colour_ = 0;
  POINT last_;
};

}  // namespace

// Reads from where the stream stands and leaves it behind the header, so a caller who wants the
// whole slide must go back first.
bool isSlideFile(std::FILE* stream) {
  SlideRecordList none;
  double highX, highY;
  return SlideReader(stream, none).readHeader(highX, highY);
}

bool readSlideFile(std::FILE* stream, double& highX, double& highY, SlideRecordList& records) {
  SlideReader reader(stream, records);
  return reader.readHeader(highX, highY) && reader.readRecords();
}
