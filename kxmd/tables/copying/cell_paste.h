#pragma once

#include "tables/cells/cell_ranges.h"

class KxDbMText;

// Whether the clipboard holds anything for cells.
bool canPasteIntoCells();

// Puts what was pasted into the selected cells of a table that is open for writing: a text or an object of
// another application as text, and a block with nothing but a table as the cells that the copy record names.
// The entity is in no drawing and stays the caller's. What can't be pasted changes nothing.
void pasteIntoTableSelection(const KxDbEntity& pasted, KxDbTable& table, const TableCellRange& source);

// What the formulas of pasted cells name: the cells that they did, or those that are as far away as before.
enum class FormulaCells { Same, Shifted };

// Each checks first, and tells the user what is in the way. The source range lies inside its table.
bool checkPasteTarget(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                      const TableCellRange& selected);
// False when they can't be pasted there.
bool pasteCellRange(const KxDbTable& source, KxDbTable& target, const TableCellRange& from,
                    const TableCellRange& selected, FormulaCells named = FormulaCells::Shifted);
// A single cell into each of several. False when that isn't what is to be done.
bool fillSelectionFromCell(const KxDbTable& source, KxDbTable& target, const TableCellRange& from,
                           const TableCellRange& selected, FormulaCells named = FormulaCells::Shifted);
