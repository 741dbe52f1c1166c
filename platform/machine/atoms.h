#pragma once

#include <string>

#include "win/types.h"

// What a message or clipboard format was registered as, since each program has numbers of its own. Empty for
// those that have none.
std::wstring registeredName(UINT number);
