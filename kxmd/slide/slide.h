#pragma once

#include <cstdint>
#include <cstdio>

#include "kxbase/array.h"
#include "win/types.h"

enum class SlideKind : std::uint32_t { Vector = 0, Fill = 1, Dot = 2 };

// One element of a slide; y grows upwards.
struct SlideRecord {
  SlideKind kind = SlideKind::Vector;
  std::uint16_t colour = 0;
  KxArray<POINT> points;

  friend bool operator==(const SlideRecord&, const SlideRecord&) = default;
};

using SlideRecordList = KxArray<SlideRecord>;

// The size of the area is in pixels, and all points must lie in it.
bool writeSlideFile(std::FILE* stream, std::int32_t highX, std::int32_t highY,
                    const SlideRecordList& records);

// Whether the stream begins as a slide does.
bool isSlideFile(std::FILE* stream);

// Reads from where the stream stands and answers whether the slide was whole; what was read of a broken one
// is in the records.
bool readSlideFile(std::FILE* stream, double& highX, double& highY, SlideRecordList& records);

// The slide of this name, in any case, from a library of slides.
bool readSlideFromLibrary(std::FILE* stream, const wchar_t* name, double& highX, double& highY,
                          SlideRecordList& records);
