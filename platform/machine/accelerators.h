#pragma once

#include <optional>

#include "win/accelerators.h"

// The command of the key that a message presses; none for a key that the table doesn't hold.
std::optional<WORD> acceleratorCommand(HACCEL table, const MSG& message);
