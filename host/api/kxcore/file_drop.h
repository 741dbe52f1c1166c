#pragma once

#include <vector>

#include "kxcore/system.h"
#include "win/types.h"

// Among the host's named objects: takes files that are dropped on the application or pasted there.
class CVrFileDropHandler : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrFileDropHandler";
  // The list is as the clipboard has it in the format CF_HDROP.
  virtual void dropFiles(const std::vector<BYTE>& list) = 0;
};
