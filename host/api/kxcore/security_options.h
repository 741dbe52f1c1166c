#pragma once

#include "kxcore/system.h"

// What may run without a question, among the host's named objects.
class CVrSecurity : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrSecurity";
  virtual void showOptions(int page) = 0;
};
