/*
 * Splits a link's connection string into file, sheet and optional range, then translates between
 * cells counted from the range's first one and rows and columns of the sheet.
 */
#include "host/links/link_source.h"

#include <algorithm>

#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/references/chosen_files.h"
#include "kxdb/link_file.h"
#include "platform/machine/files.h"
#include "platform/spreadsheets/cell_names.h"

std::optional<LinkSource> LinkSource::of(const KxDbDataLink& link) {
  const KxString connection = link.connectionString();
  const std::wstring_view whole = connection.view();
  // The + 1 steps over the separator. A string that ends with the file would start past its end,
  // where substr throws, so the start is held at the size and the rest is empty.
  const CellsOfSheet part = cellsOfSheet(whole.substr(std::min(lengthOfFile(whole) + 1, whole.size())));
  LinkSource source;
  const FoundFile found = findFileOf(link);
  source.file = found.path;
  source.isNamesake = found.standsIn();
  source.sheet = part.sheet;
  if (!part.cells.empty()) {
    source.range = parseCells(part.cells);
    if (!source.range) return std::nullopt;
  }
  return source;
}

std::optional<std::pair<int, int>> LinkSource::placeOf(int row, int column) const {
  const KxCellRange whole = range.value_or(KxCellRange{0, 0, 0, 0});
  row += whole.topRow;
  column += whole.leftColumn;
  // Only a range sets a limit: with rows 2 to 5, row 3 becomes 5 and is inside, row 4 becomes 6
  // and has no place.
  if (range && (row > whole.bottomRow || column > whole.rightColumn)) return std::nullopt;
  return std::pair(row, column);
}

KxCellRange LinkSource::cut(KxCellRange cells) const {
  if (range) {
    cells.bottomRow = std::min(cells.bottomRow, range->bottomRow);
    cells.rightColumn = std::min(cells.rightColumn, range->rightColumn);
  }
  return cells;
}
