#pragma once

#include "kxbase/string.h"

// Fields keep formulas for every country: with a point before decimals, commas between cells, and nothing
// between thousands. Their users write them as cells take them, with commas and semicolons where these are
// usual.

// Digits such as 1.000, which may be a thousand there, get a sign with which the formula has no result.
KxString formulaToStore(const KxString& typed);
KxString formulaToShow(const KxString& stored);
