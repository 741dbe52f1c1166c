#pragma once

#include "host/kxdb/fields/named_cells.h"

class KxDbTable;

// Numbers that nothing adds up, while one sum ends above them and another begins below. Looks only at cells
// that somebody has entered, and at the formulas beside those of a list.
CellPlaces cellsBetweenSums(const KxDbTable& table, const CellPlaces& entered);
