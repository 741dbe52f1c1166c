#pragma once

#include "host/loaded_module.h"

inline const char* const kModulePath = KXMD_MODULE;
