#pragma once

#include "kxcore/paths.h"

// Either half of a path alone.

inline KxString folderOf(const KxString& path) {
  KxString folder, name;
  kxutSplitPath(path, folder, name);
  return folder;
}

inline KxString fileNameOf(const KxString& path) {
  KxString folder, name;
  kxutSplitPath(path, folder, name);
  return name;
}
