#pragma once

#include "kxbase/resbuf.h"

// Runs a command inside the present one: its name and the answers to its prompts, as texts and selection
// sets. Answers 5100 when the command took them all. Nothing of it is shown while CMDECHO is 0.
int kxedCommandS(const KxResBuf* items);
