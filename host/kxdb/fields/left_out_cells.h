#pragma once

#include <string>

#include "host/kxdb/fields/named_cells.h"

class KxDbTable;

// What somebody has to know who has entered cells: formulas, or what these count. Sums leave out texts that
// begin like numbers, such as "1 200" or "12 pcs", formulas have no result where a cell that they name alone
// is no number, and the same sign may stand before decimals in one cell and between thousands in another.
// Mostly nothing.
std::wstring tellLeftOut(const KxDbTable& table, const CellPlaces& entered);
