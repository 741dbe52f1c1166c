#pragma once

#include <functional>
#include <optional>
#include <string>

#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

class KxDbTable;

// Where cells are after others were put in or taken out around them; none when nothing is left of them.
using CellMove = std::function<std::optional<KxCellRange>(KxCellRange cells)>;

// A formula that stands in one table, or in none, with new names for the cells of another one that have
// moved. In the place of cells that are gone it has something that no formula can have.
std::wstring withMovedCells(std::wstring_view formula, KxDbObjectId ownTable, KxDbObjectId moved,
                            const CellMove& move);

// What becomes of a formula in a copy that stands so many rows and columns away: cells that aren't fixed are
// as far from it as before.
std::wstring withShiftedCells(std::wstring_view formula, int rows, int columns);

// To be called when cells of a table have moved: the formulas of its drawing go on naming the same ones.
void followMovedCells(const KxDbTable& table, const CellMove& move);
