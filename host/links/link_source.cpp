#include "host/links/link_source.h"

#include <algorithm>

#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/references/used_files.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// Where a file of that name would be beside the drawing.
std::wstring besideDrawing(const std::wstring& file, const KxDbDatabase* drawing) {
  KxString folder, name, beside;
  kxutSplitPath(file.c_str(), folder, name);
  kxutCombinePath(drawing ? folderOf(drawing->getFilename()) : KxString(), name, beside);
  return Machine::current().files.fullName(beside.view());
}

std::optional<KxCellRange> readRange(const KxString& text) {
  const KxArray<KxString> cells = kxutSplitString(text, L':');
  KxCellRange range;
  if (cells.isEmpty() || cells.length() > 2 || !parseCell(cells[0].view(), range.topRow, range.leftColumn) ||
      !parseCell(cells.last().view(), range.bottomRow, range.rightColumn) || range.topRow > range.bottomRow ||
      range.leftColumn > range.rightColumn)
    return std::nullopt;
  return range;
}

}  // namespace

std::optional<LinkSource> LinkSource::of(const KxDbDataLink& link) {
  const KxArray<KxString> parts = kxutSplitString(wholeConnection(link), L'!');
  LinkSource source;
  Files& files = Machine::current().files;
  source.file = files.fullName(parts[0].view());
  if (const std::wstring beside = besideDrawing(source.file, link.database());
      !files.isFile(source.file) && files.isFile(beside)) {
    source.file = beside;
    source.isNamesake = true;
  }
  if (parts.length() > 1) source.sheet = parts[1].view();
  if (parts.length() > 2 && !parts[2].isEmpty()) {
    source.range = readRange(parts[2]);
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
