#pragma once

#include "kxcore/system.h"

// The dialog of all options, which a module gives the host under this name.
class CVrOptions : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrOptions";

  virtual void showDialog(int tab) = 0;
  // With the place of files of that name selected.
  virtual void showFilesNode(const wchar_t* name) = 0;
};
