#pragma once

#include "host/loaded_module.h"

// The module lies beside the test program.
const char* modulePath();
