/*
 * Reads points, texts and transforms out of metafile records, at the byte offsets that the format
 * fixes for each type. Counts and offsets come from the record itself, so they are checked against
 * its size before use, and a record that fails gives an empty result. product joins two transforms
 * into one.
 */
#include "win/metafile_records.h"

#include "strings/characters.h"
#include "strings/utf16.h"

// Some records hold several figures, some short numbers.
RecordPoints pointsOf(const ENHMETARECORD& head) {
  const DWORD type = head.iType;
  const bool isShort = type >= EMR_POLYBEZIER16 && type <= EMR_POLYPOLYGON16;
  // The short types stand in the same order as the long ones, so shifting maps one to the other:
  // EMR_POLYPOLYLINE16 is 90, and 90 - 85 + 2 gives 7, EMR_POLYPOLYLINE.
  const DWORD longType = isShort ? type - EMR_POLYBEZIER16 + EMR_POLYBEZIER : type;
  const bool hasFigures = longType == EMR_POLYPOLYLINE || longType == EMR_POLYPOLYGON;

  const RecordReader record = readerOf(head);
  // A single figure has its point count at 24 and its points from 28. With several, 24 holds the
  // number of figures and the counts begin at 32, so two figures put the points at 40.
  const std::size_t each = isShort ? 4 : 8, counts = hasFigures ? 32 : 24;
  const std::uint64_t figures = hasFigures ? record.at<DWORD>(24) : 1;
  if (!record.has(counts, figures, 4)) return {};
  const std::size_t start = counts + 4 * static_cast<std::size_t>(figures);
  RecordPoints points;
  std::uint64_t count = 0;
  for (std::size_t i = 0; i < figures; ++i) {
    points.figures.push_back(record.at<DWORD>(counts + 4 * i));
    count += points.figures.back();
    // Checked after each figure in 64 bits, so that neither a huge count nor a sum of many can
    // wrap and pass.
    if (!record.has(start, count, each)) return {};
  }
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t at = start + i * each;
    points.all.push_back(isShort ? POINT{record.at<short>(at), record.at<short>(at + 2)}
                                 : POINT{record.at(at), record.at(at + 4)});
  }
  return points;
}

std::wstring textOf(const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  const std::size_t each = head.iType == EMR_EXTTEXTOUTA ? 1 : 2, count = record.at<DWORD>(44),
                    start = record.at<DWORD>(48);
  if (!record.has(start, count, each)) return {};
  const auto bytes = record.part(start, count * each);
  if (each == 1) return text::fromAnsi({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  std::u16string units(count, u'\0');
  if (count > 0) std::memcpy(units.data(), bytes.data(), bytes.size());
  return text::fromUtf16(units);
}

XFORM transformOf(const ENHMETARECORD& head) {
  const RecordReader record = readerOf(head);
  const auto part = [&](std::size_t place) { return record.at<float>(place); };
  return {part(8), part(12), part(16), part(20), part(24), part(28)};
}

// The result applies a first and then b. If a moves by 10 and b doubles, eDx is 20; the other way
// round it is 10.
XFORM product(const XFORM& a, const XFORM& b) {
  return {a.eM11 * b.eM11 + a.eM12 * b.eM21,       a.eM11 * b.eM12 + a.eM12 * b.eM22,
          a.eM21 * b.eM11 + a.eM22 * b.eM21,       a.eM21 * b.eM12 + a.eM22 * b.eM22,
          a.eDx * b.eM11 + a.eDy * b.eM21 + b.eDx, a.eDx * b.eM12 + a.eDy * b.eM22 + b.eDy};
}
