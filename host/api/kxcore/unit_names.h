#pragma once

#include "kxbase/string.h"

// The name of a unit in which blocks are drawn, 0 to 24; empty for any other.
KxString kxedGetUnitsValueString(int unit);
