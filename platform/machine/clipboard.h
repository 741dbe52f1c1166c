#pragma once

#include <map>

#include "win/clipboard.h"

// What all applications share: the same contents in several formats.
struct Clipboard {
  bool isOpen = false;
  HWND opener = nullptr;
  HWND owner = nullptr;
  std::map<UINT, HGLOBAL> contents;
};
