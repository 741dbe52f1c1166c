#pragma once

#include <functional>
#include <string>
#include <vector>

#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

class KxDbField;
class KxDbTable;

// Cells that a formula names.
struct NamedByFormula {
  KxDbObjectId table;
  KxCellRange cells;
  std::vector<KxCellRange> sum;  // all ranges that are counted with this one; none for a single cell
  bool isCounted;                // with Sum and the like, which pass over what has no number
  bool staysInCopies;            // in other rows, as $B$3 does
  bool isRunning;                // longer in each copy, as $B$3:B3 is
};
std::vector<NamedByFormula> cellsNamedBy(const KxDbField& formula);

// Where cells are after others were put in or taken out around or between them; nowhere when nothing is left
// of them.
using CellMove =
    std::function<std::vector<KxCellRange>(const KxDbField& formula, const NamedByFormula& named)>;

// To be called when cells of a table have moved: the formulas of its drawing go on naming the same ones.
void followMovedCells(const KxDbTable& table, const CellMove& move);
