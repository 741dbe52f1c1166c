/*
 * Keeps two lists of ranges, the merged blocks and the ranges fed by data links. Lookups take an
 * index from the grid and use it in these lists, so the two must agree. Changes check the range
 * first, then ask beginShapeChange(), and only then touch the lists and the cells. Links know
 * their tables as well, so setting or removing one also tells the link object.
 */
#include <algorithm>

#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/text_field.h"
#include "kxdb/data_link.h"

// The merged cells of a table, and those that are linked to other files.

bool KxDbTable::isMergedCell(int row, int column, int* firstRow, int* lastRow, int* firstColumn,
                             int* lastColumn) const {
  if (merges_.isEmpty()) return false;
  const int found = grid().merges.find(row, column);
  if (found < 0) return false;
  const KxCellRange& block = merges_[found];
  // A caller passes null for what it doesn't want. Where no block is found, nothing is written at
  // all.
  if (firstRow) *firstRow = block.topRow;
  if (lastRow) *lastRow = block.bottomRow;
  if (firstColumn) *firstColumn = block.leftColumn;
  if (lastColumn) *lastColumn = block.rightColumn;
  return true;
}

// Those of a range that the test picks.
template <typename Test, typename Change>
void KxDbTable::changeCells(const KxCellRange& range, Test isMeant, Change change) {
  // Cells are sorted by row, so the walk starts at the first one at or after the top row and can
  // stop behind the bottom row. The change must not add or remove cells, as the position is kept
  // by index.
  int place = static_cast<int>(cells_.from(range.topRow) - cells_.begin());
  for (; place < cells_.length(); ++place) {
    const KxDbTableCell& cell = std::as_const(cells_)[place];
    if (cell.row > range.bottomRow) return;
    const bool isInside = cell.column >= range.leftColumn && cell.column <= range.rightColumn;
    if (isInside && isMeant(cell)) change(cells_[place]);
  }
}

Kstx::ErrorStatus KxDbTable::mergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn) {
  const KxCellRange range{firstRow, firstColumn, lastRow, lastColumn};
  if (!TableSoundness(numRows(), numColumns()).isInside(range)) return Kstx::eOutOfRange;
  // A single cell is no merge, and asking for one succeeds without a change, even inside an
  // existing block.
  if (firstRow == lastRow && firstColumn == lastColumn) return Kstx::eOk;
  KxArray<KxCellRange> others;
  // Blocks wholly inside the range are absorbed, and those outside stay. One that sticks out
  // forbids the merge: with rows 0 to 1 merged, rows 0 to 2 of the same columns can be merged, but
  // rows 1 to 2 can't.
  for (const KxCellRange& block : merges_) {
    if (!doRangesMeet(block, range))
      others.append(block);
    else if (!isRangeWithin(block, range))
      return Kstx::eInvalidInput;
  }
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  merges_ = others;
  merges_.append(range);
  KxArray<KxDbObjectId> fields;
  // Only the first cell keeps its contents. The fields of the others are noted here and dropped
  // once no cell holds them.
  changeCells(
      range,
      [&](const KxDbTableCell& cell) {
        return !cell.contents.isEmpty() && (cell.row != firstRow || cell.column != firstColumn);
      },
      [&](KxDbTableCell& cell) {
        for (const KxDbCellContent& content : cell.contents) fields.append(content.field);
        cell.contents.removeAll();
      });
  dropFields(fields);
  return status;
}

Kstx::ErrorStatus KxDbTable::unmergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn) {
  const KxCellRange range{firstRow, firstColumn, lastRow, lastColumn};
  if (!TableSoundness(numRows(), numColumns()).isInside(range)) return Kstx::eOutOfRange;
  KxArray<KxCellRange> others;
  // A block that meets the range in even one cell is dissolved as a whole.
  for (const KxCellRange& block : merges_)
    if (!doRangesMeet(block, range)) others.append(block);
  if (others.length() == merges_.length()) return Kstx::eOk;
  const Kstx::ErrorStatus status = beginShapeChange();
  // Only the block goes; contents that were removed when the cells were merged don't come back.
  if (status == Kstx::eOk) merges_ = others;
  return status;
}

KxDbObjectId KxDbTable::getDataLink(int row, int column) const {
  // Index -1 stands for no link and yields a null id.
  const int found = links_.isEmpty() ? -1 : grid().links.find(row, column);
  return found < 0 ? KxDbObjectId() : KxDbObjectId(links_[found].link);
}

KxCellRange KxDbTable::getDataLinkRange(int row, int column) const {
  const int found = links_.isEmpty() ? -1 : grid().links.find(row, column);
  return found < 0 ? KxCellRange() : links_[found].range;
}

namespace {

// The link may be open already, by whoever copies it together with the table.
template <typename Change>
Kstx::ErrorStatus changeLink(KxDbObjectId id, Change change) {
  auto* link = liveObject<KxDbDataLink>(id);
  if (!link) return Kstx::eNotThatKindOfClass;
  if (link->isWriteEnabled()) return change(*link);
  // Opened just for this change and closed when it goes out of scope; if that fails, its status
  // goes back to the caller.
  const KxDbObjectPointer<KxDbDataLink> open(id, KxDb::kForWrite);
  return open ? change(*open) : open.status();
}

}  // namespace

void KxDbTable::endLinks(const KxCellRange& range) {
  KxArray<KxDbTableLink> kept;
  for (const KxDbTableLink& link : links_) {
    // A link ends altogether when the range meets any part of it, so the mark is also taken from
    // its cells outside the range. Other bits of the cell state stay.
    if (!doRangesMeet(link.range, range)) {
      kept.append(link);
      continue;
    }
    changeCells(
        link.range, [](const KxDbTableCell& cell) { return (cell.state & kOfLinks) != 0; },
        [](KxDbTableCell& cell) { cell.state &= ~kOfLinks; });
  }
  links_ = kept;
}

Kstx::ErrorStatus KxDbTable::setDataLink(const KxCellRange& range, KxDbObjectId link, bool) {
  if (!TableSoundness(numRows(), numColumns()).isInside(range)) return Kstx::eOutOfRange;
  // One that has yet to be placed enters into the link with the drawing.
  if (!link.database() || (database() && link.database() != database())) return Kstx::eWrongDatabase;
  Kstx::ErrorStatus status = beginShapeChange();
  // The link has to accept the table before the table's own lists change, so a failure here leaves
  // the earlier links in place.
  if (status == Kstx::eOk && database())
    status = changeLink(link, [this](KxDbDataLink& open) { return open.addTable(objectId()); });
  if (status != Kstx::eOk) return status;
  // Copied before endLinks() removes entries, because the exchanged texts and the comparison at
  // the end need the former list.
  const KxArray<KxDbTableLink> earlier = links_;
  endLinks(range);
  KxDbTableLink linked{link, range, nullptr};
  // A table that comes from another drawing is linked anew, with the same cells.
  for (const KxDbTableLink& before : earlier)
    if (before.range == range) linked.exchanged = before.exchanged;
  links_.append(linked);
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column)
      setCellState(row, column, cellState(row, column) | kOfLinks);
  // Must come after the new link is appended: when the same link is set again, it is then found in
  // use and keeps the table.
  leaveUnusedLinks(earlier);
  return status;
}

Kstx::ErrorStatus KxDbTable::removeDataLink(int row, int column) {
  if (!isLinked(row, column)) return Kstx::eKeyNotFound;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const KxArray<KxDbTableLink> earlier = links_;
  // One cell is enough to name the link, which then ends over its full range.
  endLinks(cellAt(row, column));
  leaveUnusedLinks(earlier);
  return status;
}

Kstx::ErrorStatus KxDbTable::setExchanged(const KxCellRange& range,
                                          std::shared_ptr<const ExchangedTexts> texts) {
  for (KxDbTableLink& linked : links_) {
    // The range must match exactly; one that merely overlaps isn't taken.
    if (linked.range != range) continue;
    const Kstx::ErrorStatus status = beginChange();
    // The texts are handed over only when the change may begin.
    if (status == Kstx::eOk) linked.exchanged = std::move(texts);
    return status;
  }
  return Kstx::eKeyNotFound;
}

// A link that feeds no cell any more needn't know the table.
void KxDbTable::leaveUnusedLinks(const KxArray<KxDbTableLink>& earlier) const {
  for (const KxDbTableLink& before : earlier) {
    // One link can feed several ranges, so it lets go of the table only when none of them is left.
    const bool isUsed = std::any_of(links_.begin(), links_.end(),
                                    [&](const KxDbTableLink& now) { return now.link == before.link; });
    if (!isUsed) changeLink(before.link, [this](KxDbDataLink& open) { return open.removeTable(objectId()); });
  }
}

void KxDbTable::enterIntoLinks() const {
  // The result isn't looked at, so a link that can't be changed doesn't keep the others from
  // learning of the table.
  for (const KxDbTableLink& used : links_)
    changeLink(used.link, [this](KxDbDataLink& open) { return open.addTable(objectId()); });
}
