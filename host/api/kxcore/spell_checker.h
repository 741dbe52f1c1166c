#pragma once

#include "kxcore/system.h"

// Among the host's named objects.
constexpr const wchar_t* kSpellCheckerName = L"ZIrOzavu";

class CVrSpellChecker : public CVrUnknown {
 public:
  // What is checked, or else the dictionaries.
  virtual void showOptions(bool settings) = 0;
};
