#pragma once

#include <gtest/gtest.h>

#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/drawing_text.h"

// All that a drawing holds, as text, the way it is read from a file. The number of the next handle is left
// out, for none is used twice.
inline std::string contentsOf(const KxDbDatabase& drawing) {
  KxDbDatabase read(false);
  EXPECT_EQ(loadDrawing(read, storedDrawing(drawing)), Kstx::eOk);
  StoredDrawing stored = storedDrawing(read);
  stored.nextHandle = 0;
  return toText(stored);
}
