#pragma once

#include "host/loaded_module.h"

// The module lies beside the test program.
extern const char* const kModulePath;
