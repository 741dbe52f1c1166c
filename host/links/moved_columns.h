#pragma once

#include "host/links/row_moves.h"

// A sentence on a column that others have moved by putting one in or taking one out; mostly none. Headings in
// words tell that as their row does. Elsewhere a column is known by its first number: where that stands in
// another one now, this one has moved, and it has gone where the list ends before it. The list may go on
// beside the cells that are shown.
std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                         const RowMoves& moves, bool goesOnRight);
