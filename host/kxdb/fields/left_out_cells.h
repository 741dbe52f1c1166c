#pragma once

#include <string>

#include "host/kxdb/fields/named_cells.h"

class KxDbTable;

// What somebody has to know who has entered cells: formulas, or what these count. They leave out texts that
// begin like numbers, such as "1 200" or "12 pcs", and a number that has come in between two sums. Mostly
// nothing.
std::wstring tellLeftOut(const KxDbTable& table, const CellPlaces& entered);
