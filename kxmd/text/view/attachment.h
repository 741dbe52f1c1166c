#pragma once

#include "kxdb/mtext.h"

// Which edges of a text stay where they are when it grows.

inline bool isRightAttached(const KxDbMText& text) { return text.attachment() % 3 == 0; }
inline bool isMiddleAttached(const KxDbMText& text) {
  return text.attachment() >= 4 && text.attachment() <= 6;
}
inline bool isBottomAttached(const KxDbMText& text) { return text.attachment() >= 7; }
