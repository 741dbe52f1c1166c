#include "frame/not_built.h"

#include "kxcore/print.h"
#include "kxcore/variables.h"

void cmdNotBuilt() {
  KxResBuf name;
  kxedGetVar(L"CMDNAMES", &name);
  kxutPrintf(L"%s is not available yet.\n", name.text);
  kxutDelBuffer(name.text);
}
