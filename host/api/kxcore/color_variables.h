#pragma once

#include "kxdb/color.h"

// System variables that hold a colour. Both answer 5100 when that worked.
int kxedGetVarCmColor(const wchar_t* name, KxCmColor& color);
int kxedSetVarCmColor(const wchar_t* name, const KxCmColor& color);
