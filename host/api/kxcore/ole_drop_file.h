#pragma once

#include "kxbase/string.h"
#include "kxcore/system.h"

// Among the host's named objects, where a module adds it.
class CVrOleDropFileInteractive : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrOleDropFileInteractive";
  // Puts a file into the current drawing as an object of its own program; answers whether it did.
  virtual bool dropFile(const KxString& file) = 0;
};
