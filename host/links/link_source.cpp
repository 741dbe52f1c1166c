#include "host/links/link_source.h"

#include <algorithm>

#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/references/used_files.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/cell_names.h"

namespace {

// Where a file of that name would be beside the drawing.
std::wstring besideDrawing(const std::wstring& file, const KxDbDatabase* drawing) {
  KxString folder, name, beside;
  kxutSplitPath(file.c_str(), folder, name);
  kxutCombinePath(drawing ? folderOf(drawing->getFilename()) : KxString(), name, beside);
  return Machine::current().files.fullName(beside.view());
}

}  // namespace

std::optional<LinkSource> LinkSource::of(const KxDbDataLink& link) {
  const KxString whole = wholeConnection(link);
  const std::size_t mark = lengthOfFile(whole.view());
  const CellsOfSheet named = cellsOfSheet(whole.view().substr(std::min(mark + 1, whole.view().size())));
  LinkSource source;
  Files& files = Machine::current().files;
  const KxDbStandIn used = fileOf(link);
  source.file = files.fullName(used.file.view());
  source.isNamesake = !used.awaited.isEmpty();
  if (const std::wstring beside = besideDrawing(source.file, link.database());
      !files.isFile(source.file) && files.isFile(beside)) {
    source.file = beside;
    source.isNamesake = true;
  }
  source.sheet = named.sheet;
  if (!named.cells.empty()) {
    source.range = parseCells(named.cells);
    if (!source.range) return std::nullopt;
  }
  return source;
}

std::optional<std::pair<int, int>> LinkSource::placeOf(int row, int column) const {
  const KxCellRange whole = range.value_or(KxCellRange{0, 0, 0, 0});
  row += whole.topRow;
  column += whole.leftColumn;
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
