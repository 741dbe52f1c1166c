#pragma once

#include "kxbase/array.h"
#include "kxcore/system.h"

class SMDatabase;

// The sheet sets that the user has open in the application. Nobody else closes them.
class CVrSheetSetMgr : public CVrUnknown {
 public:
  // Among the named objects.
  static constexpr const wchar_t* kName = L"CVrSheetSetMgr";

  virtual void getOpenDatabases(KxArray<SMDatabase*>& databases) const = 0;
  // The one opened last; null when none is open.
  virtual void getCurrentDatabase(SMDatabase*& database) const = 0;
};
