#pragma once

#include "kxbase/string.h"

// Whether the name is one for a record of a table: 5100, or -5001. Names may be longer and hold more
// characters unless EXTNAMES is 0.
int kxdbSNValid(const wchar_t* name, int mayHaveVerticalBar);
