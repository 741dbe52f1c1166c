#pragma once

#include <cstring>
#include <memory>
#include <vector>

#include "platform/machine/pixels.h"
#include "win/metafile_records.h"

struct HENHMETAFILE__ {
  std::vector<BYTE> bytes;
};

constexpr DWORD kPictureSignature = 0x464D4520;

// Null when the bytes aren't those of a picture.
HENHMETAFILE makePicture(std::vector<BYTE> bytes);

struct DeletePicture {
  void operator()(HENHMETAFILE picture) const { DeleteEnhMetaFile(picture); }
};
using OwnedPicture = std::unique_ptr<HENHMETAFILE__, DeletePicture>;

// A polygon, or a line that leaves the current position alone.
void drawFigure(HDC context, std::span<const POINT> points, bool isClosed);

// Its colours are stretched over the place. What would make the picture too large is left out.
void drawPicture(HDC context, const RECT& place, Pixels pixels);

// Puts values behind one another as files have them.
class RecordWriter {
 public:
  template <typename... Values>
  void put(const Values&... values) {
    (putOne(values), ...);
  }
  void fill(std::size_t count) { bytes.resize(bytes.size() + count); }

  std::vector<BYTE> bytes;

 private:
  template <typename Value>
  void putOne(const Value& value) {
    const std::size_t end = bytes.size();
    bytes.resize(end + sizeof value);
    std::memcpy(bytes.data() + end, &value, sizeof value);
  }
};
