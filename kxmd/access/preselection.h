#pragma once

#include "kxbase/resbuf.h"

// The set of what the user has chosen before the command, which the caller has to free; null when that is
// nothing.
KxGdsName takePreselection();
