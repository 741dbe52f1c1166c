#pragma once

#include "kxbase/registry.h"

// The names of all system variables, as the system registry has them.
class VariableNames : public KxRxDictionary {
 public:
  static constexpr const wchar_t* kName = L"KXDB_SYSVARDICT";

  VariableNames();
};
