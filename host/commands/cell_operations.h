#pragma once

#include <optional>

#include "host/links/cell_linking.h"
#include "kxdb/table.h"

// What the user is asked for when he works with the cells of a table.

// None when he cancels.
std::optional<KxString> askText(const wchar_t* prompt, bool allowsBlanks = false);
// A cell such as B3, or two with a colon between them.
std::optional<KxCellRange> askCells(const KxDbTable& table, const wchar_t* prompt);
// What a linked cell gets can be written to its file.
bool isCellLocked(const KxDbTable& table, const KxCellRange& cell);

// Asks for the link that is to feed the cells, which are linked when the table is closed.
CellsToLink askLink(KxDbTable& table, const KxCellRange& cells);
void detachLinks(KxDbTable& table, const KxCellRange& cells);
// Puts a formula into the first cell: a function of cells, or what the user types without one.
void askFormula(KxDbTable& table, const KxCellRange& cells, const wchar_t* function);
// Adds a block that the user names to each cell that isn't locked.
void askCellBlock(KxDbTable& table, const KxCellRange& cells);
