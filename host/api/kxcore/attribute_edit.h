#pragma once

#include "kxcore/system.h"
#include "kxdb/object_id.h"

// Among the host's named objects: lets the user say what the attributes of a block reference are.
class CVrEditAttribute : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrEditAttribute";
  virtual void edit(const KxDbObjectId& reference) = 0;
};
