#pragma once

#include "kxbase/array.h"
#include "kxcore/system.h"
#include "win/types.h"

// Among the host's named callbacks.
constexpr const wchar_t* kDataManagerName = L"key_DataMgr";

// Knows what the clipboard's formats mean to the host.
class DataManager : public CVrUnknown {
 public:
  enum Kind { kDrawings = 1, kTexts = 2 };

  virtual KxArray<UINT> formats(Kind kind) const = 0;
};
