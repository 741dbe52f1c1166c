#pragma once

#include <vector>

#include "afx/extension.h"

// The class library's chain of extension modules.
struct Extensions {
  std::vector<CDynLinkLibrary*> chain;
  HINSTANCE resources = nullptr;
};
