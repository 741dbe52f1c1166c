/*
 * Turns slide records into the bytes of a slide file and back without touching the disk, and
 * prints records so that a failed expectation shows their kind, colour and points.
 */
#pragma once

#include <cstdio>
#include <cstdlib>
#include <ostream>
#include <string>

#include "slide/slide.h"

inline std::ostream& operator<<(std::ostream& out, const SlideRecord& record) {
  out << "kind " << static_cast<int>(record.kind) << " colour " << record.colour << ":";
  for (const POINT& point : record.points) out << ' ' << point.x << ',' << point.y;
  return out << '\n';
}

inline std::ostream& operator<<(std::ostream& out, const SlideRecordList& records) {
  for (const SlideRecord& record : records) out << record;
  return out;
}

struct ReadSlide {
  bool whole = false;
  double highX = 0;
  double highY = 0;
  SlideRecordList records;
};

inline std::string slideBytes(int highX, int highY, const SlideRecordList& records) {
  char* text = nullptr;
  std::size_t size = 0;
  std::FILE* stream = open_memstream(&text, &size);
  const bool written = writeSlideFile(stream, highX, highY, records);
  // text and size are settled only by a flush or close, so the string is made after it. A failed
  // write gives an empty string, not a part of a slide.
  std::fclose(stream);
  const std::string bytes(text, written ? size : 0);
  std::free(text);
  return bytes;
}

// Of a library when it has a name.
inline ReadSlide readSlide(std::string bytes, const wchar_t* name = nullptr) {
  ReadSlide slide;
  // When no stream can be opened, whole stays false and the records stay empty.
  std::FILE* stream = fmemopen(bytes.data(), bytes.size(), "rb");
  if (!stream) return slide;
  slide.whole = name ? readSlideFromLibrary(stream, name, slide.highX, slide.highY, slide.records)
                     : readSlideFile(stream, slide.highX, slide.highY, slide.records);
  std::fclose(stream);
  return slide;
}
