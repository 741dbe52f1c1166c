#pragma once

#include "host/links/row_moves.h"

struct MovedColumn {
  std::wstring told;         // a sentence on the first one; mostly none
  bool isElsewhere = false;  // a number stands in another column of its row now
};

// Of the shown columns, those whose first number isn't in its place any more, in a list that may have more or
// fewer than before. Headings in words tell that as their row does.
MovedColumn movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                        const RowMoves& moves);
