#pragma once

#include "win/types.h"

struct GUID {
  DWORD Data1 = 0;
  WORD Data2 = 0;
  WORD Data3 = 0;
  BYTE Data4[8] = {};

  friend bool operator==(const GUID&, const GUID&) = default;
};

// A number that no other computer and no other time gives. Answers 0 when there is one.
LONG CoCreateGuid(GUID* guid);
