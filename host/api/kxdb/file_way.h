#pragma once

#include "kxbase/string.h"

// The way from the drawing's folder to the file of a path. It is kept while it leads elsewhere than the path,
// and counts for that path only. Where the object came from another folder, it may be whole.
struct KxDbFileWay {
  KxString path;
  KxString way;

  friend bool operator==(const KxDbFileWay&, const KxDbFileWay&) = default;
};
