#pragma once

#include "host/kxdb/drawing_file.h"
#include "host/kxdb/drawing_text.h"

// All that a drawing holds, as text. The number of the next handle is left out, for none is used twice.
inline std::string contentsOf(const KxDbDatabase& drawing) {
  StoredDrawing stored = storedDrawing(drawing);
  stored.nextHandle = 0;
  return toText(stored);
}
