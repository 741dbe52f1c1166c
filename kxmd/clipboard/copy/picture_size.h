#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// The pixels of a picture of objects, and how much of each side lies outside of the view, as parts of the
// whole.
struct PictureSize {
  double width = 0;
  double height = 0;
  double rightCut = 0, bottomCut = 0, leftCut = 0, topCut = 0;
};

enum PictureExtent { kWholeScreen = 0, kSeenObjects = 2 };  // all others are the whole objects

// None when the size of the screen is needed and can't be had. Seen objects become the whole screen when none
// is seen.
std::optional<PictureSize> computePictureSize(const KxArray<KxDbObjectId>& ids, int& extent);
