#pragma once

#include <map>

#include "platform/machine/shared_clipboard.h"
#include "win/clipboard.h"

// What all applications share: the same contents in several formats.
struct Clipboard {
  bool isOpen = false;
  HWND opener = nullptr;
  HWND owner = nullptr;
  std::map<UINT, HGLOBAL> contents;
  bool hasChanged = false;  // since it was opened
  SharedClipboard shared;
};
