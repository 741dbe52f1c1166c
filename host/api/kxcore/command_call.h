#pragma once

#include "kxbase/resbuf.h"

// Runs a command inside the present one: its name and the answers to its prompts, as texts, real numbers and
// selection sets. The user answers what is left. A backslash alone only lets him go on with what runs
// already. Answers 5100 when the command took all answers. Nothing of it is shown while CMDECHO is 0.
int kxedCommandS(const KxResBuf* items);
