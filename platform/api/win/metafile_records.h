#pragma once

#include <string>
#include <vector>

#include "strings/record_reader.h"
#include "win/metafiles.h"

// What the records of a picture say. They may come from anywhere, so that nothing is believed that lies
// outside of the record.

inline RecordReader readerOf(const ENHMETARECORD& record) {
  return RecordReader({reinterpret_cast<const BYTE*>(&record), record.nSize});
}

struct RecordPoints {
  std::vector<POINT> all;
  std::vector<std::size_t> figures;  // how many points each has
};
// Of a line, a polygon or several of them.
RecordPoints pointsOf(const ENHMETARECORD& record);

// Of a record that writes one.
std::wstring textOf(const ENHMETARECORD& record);

// x' = x * eM11 + y * eM21 + eDx, and so on: what the first does, and then the second.
XFORM product(const XFORM& first, const XFORM& second);
XFORM transformOf(const ENHMETARECORD& record);
