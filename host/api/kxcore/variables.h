#pragma once

#include "kxbase/resbuf.h"

// System variables by name, in any case. Both answer 5100 when the variable exists and took part.
int kxedGetVar(const wchar_t* name, KxResBuf* result);
int kxedSetVar(const wchar_t* name, const KxResBuf* value);
