#pragma once

#include <string>
#include <vector>

#include "win/drop_files.h"

struct HDROP__ {
  std::vector<std::wstring> files;
  POINT point;
};

// Drops files on a window; answers false when it takes none.
bool dropFiles(HWND window, const std::vector<std::wstring>& files);
bool acceptsFiles(HWND window);

// Names of files as the clipboard has them.
std::vector<BYTE> makeDropList(const std::vector<std::wstring>& files);
// None of a damaged list.
std::vector<std::wstring> filesOfDropList(const std::vector<BYTE>& list);
