#pragma once

#include <cstdint>

#include "kxdb/object_id.h"

// Of the boxes with row numbers and column letters, as the user has chosen it: red in the low byte.
std::uint32_t getTableIndicatorColor();

// Has the user choose it, and then shows the boxes of the table.
void chooseTableIndicatorColor(KxDbObjectId tableId);
