/*
 * Copies the contents, format, state and grid lines of a cell into a cell of another table. The
 * target's own settings are saved before the host's copy and put back after it. The order matters:
 * replaced contents are deleted once the new ones are there, the format is applied under the
 * target's own locks, and only then is the source's state merged in. Text height, content colour
 * and grid lines are taken over only where the source overrides them, so the rest follows the
 * target's style.
 */
#include "tables/copying/cell_copy.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "kxdb/database.h"
#include "kxdb/table_style.h"
#include "tables/cells/cell_ranges.h"
#include "tables/copying/cell_locks.h"

namespace {

// What the host's copy writes over although it is the target's own.
class KeptTargetState {
 public:
  // Has to be made before the host's copy, as restore compares the table with what was read here.
  KeptTargetState(const KxDbTable& table, int row, int column)
      : row_(row),
        column_(column),
        tableStyle_(table.tableStyle()),
        layoutFlag_(table.tableLayoutFlag()),
        rowStyle_(table.cellStyle(row, -1)),
        columnStyle_(table.cellStyle(-1, column)),
        isMerged_(table.isMergedCell(row, column)),
        state_(table.cellState(row, column)) {}

  void restore(KxDbTable& table) const {
    if (table.tableStyle() != tableStyle_) table.setTableStyle(tableStyle_);
    if (table.tableLayoutFlag() != layoutFlag_) table.setTableLayoutFlag(layoutFlag_);
    if (table.cellStyle(row_, -1) != rowStyle_) table.setCellStyle(row_, -1, rowStyle_);
    if (table.cellStyle(-1, column_) != columnStyle_) table.setCellStyle(-1, column_, columnStyle_);
    // Only a merge that the copy brought along is undone; a target that was merged before stays
    // merged.
    if (!isMerged_ && table.isMergedCell(row_, column_)) {
      const TableCellRange block = blockAt(table, row_, column_);
      table.unmergeCells(block.topRow, block.bottomRow, block.leftColumn, block.rightColumn);
    }
    // The state holds the locks, which copyCellFormat reads next, so they have to be the target's
    // own again.
    table.setCellState(row_, column_, state_);
  }

 private:
  int row_, column_;
  KxDbObjectId tableStyle_;
  int layoutFlag_;
  KxString rowStyle_, columnStyle_;
  bool isMerged_;
  KxDb::CellState state_;
};

// The last contents, which were copied, come before those that stood there.
void moveCopiedContentsFirst(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn,
                             int toRow, int toColumn) {
  const int count = target.numContents(toRow, toColumn);
  const int earlier = count - source.numContents(fromRow, fromColumn);
  if (earlier <= 0) return;
  // Moving them one by one keeps their order: old, A, B becomes A, old, B and then A, B, old.
  for (int i = earlier; i < count; ++i) target.moveContent(toRow, toColumn, i, i - earlier);
}

KxDb::CellState mergedState(KxDb::CellState target, KxDb::CellState source) {
  source &= ~KxDb::kCellLinked;
  // A target without any state takes over the source's, less the link. Any other keeps its own and
  // gains at most the content lock, when it has a format lock and the source has a content lock.
  if (target == 0) return source;
  const bool locksContent = (target & kFormatLockBits) && (source & kContentLockBits);
  return locksContent ? target | KxDb::kCellContentLocked : target;
}

}  // namespace

void copyTableCell(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                   int toColumn) {
  if (!source.has(fromRow, fromColumn) || !target.has(toRow, toColumn)) return;
  // The host adds copied contents behind those present. With A, B copied onto X, Y, Z, two are
  // replaced: X, Y, Z, A, B loses its first two and is then reordered to A, B, Z.
  const int copied = source.numContents(fromRow, fromColumn), present = target.numContents(toRow, toColumn);
  // An empty cell is empty there too: the old value would pass for one of what was copied.
  const int replaced = copied == 0 ? present : std::min(copied, present);
  const KeptTargetState kept(target, toRow, toColumn);
  target.copyFrom(source, KxDbTable::kCopyCells, {fromRow, fromColumn, fromRow, fromColumn},
                  {toRow, toColumn, toRow, toColumn});
  // Not before: a table takes long to add a cell that has become empty.
  for (int i = replaced - 1; i >= 0; --i) target.deleteContent(toRow, toColumn, i);
  moveCopiedContentsFirst(source, target, fromRow, fromColumn, toRow, toColumn);
  kept.restore(target);
  // The copied contents stand at the front by now, so the source's content numbers fit the target
  // too.
  for (int i = 0; i < source.numContents(fromRow, fromColumn); ++i)
    kxdbEvaluateFieldWidthSub(target.fieldId(toRow, toColumn, i));

  copyCellFormat(source, target, fromRow, fromColumn, toRow, toColumn);
  // Only after copyCellFormat, which would stop short at a format lock that came from the source.
  target.setCellState(toRow, toColumn,
                      mergedState(target.cellState(toRow, toColumn), source.cellState(fromRow, fromColumn)));

  // The first cell brings the lines of its whole block, the others bring none. For a block in rows
  // 2 to 3 that is copied from 2/1 to 5/4, cell 3/1 gives its lines to 6/4.
  const TableCellRange block = blockAt(source, fromRow, fromColumn);
  if (block.topRow != fromRow || block.leftColumn != fromColumn) return;
  for (int row = block.topRow; row <= block.bottomRow; ++row)
    for (int column = block.leftColumn; column <= block.rightColumn; ++column)
      copyCellGridLines(source, target, row, column, row + toRow - fromRow, column + toColumn - fromColumn);
}

// --- format

namespace {

void copyOverrides(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                   int toColumn) {
  const int overrides = source.getOverride(fromRow, fromColumn, 0);
  if (overrides & KxDb::kOverridesAlignment)
    target.setAlignment(toRow, toColumn, source.alignment(fromRow, fromColumn));
  if (overrides & KxDb::kOverridesTextHeight)
    target.setTextHeight(toRow, toColumn, 0, source.textHeight(fromRow, fromColumn));
  if (overrides & KxDb::kOverridesColor)
    target.setContentColor(toRow, toColumn, 0, source.contentColor(fromRow, fromColumn));
}

void copyContentSizes(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                      int toColumn) {
  constexpr double kNothing = 1e-10;
  for (int i = 0; i < source.numContents(fromRow, fromColumn); ++i) {
    const double scale = source.scale(fromRow, fromColumn, i);
    const bool isAutoScaled = source.isAutoScale(fromRow, fromColumn, i);
    // A scale of practically zero isn't passed on as a scale; the auto scale flag is written
    // instead.
    if (isAutoScaled || std::abs(scale) < kNothing)
      target.setAutoScale(toRow, toColumn, i, isAutoScaled);
    else
      target.setScale(toRow, toColumn, i, scale);
    target.setRotation(toRow, toColumn, i, source.rotation(fromRow, fromColumn, i));
    // The alignment of a block is copied even where it isn't an override.
    if (source.contentType(fromRow, fromColumn, i) == KxDb::kCellContentBlock)
      target.setAlignment(toRow, toColumn, source.alignment(fromRow, fromColumn));
  }
}

// None where the drawing shows through.
using Background = std::optional<KxCmColor>;

Background backgroundOf(const KxDbTable& table, int row, int column) {
  return table.isBackgroundColorNone(row, column) ? Background() : table.backgroundColor(row, column);
}

void setBackground(KxDbTable& table, int row, int column, const Background& background) {
  if (background)
    table.setBackgroundColor(row, column, *background);
  else
    table.setBackgroundColorNone(row, column, true);
}

// A table without a style of its own has the drawing's current one. False when there is none.
bool findRowBackground(const KxDbTable& table, int row, Background& background) {
  const KxDbObjectId own = table.tableStyle();
  const KxDbObjectPointer<KxDbTableStyle> style(
      own.isNull() && table.database() ? table.database()->tablestyle() : own);
  const KxString name = table.cellStyle(row, -1);
  if (!style || name.isEmpty()) return false;
  // A row style without a background leaves the caller's value as it is, empty, and that still
  // counts as an answer, unlike the false above.
  for (const KxDbTableCellStyle& cells : style->cellStyles())
    if (name.compareNoCase(cells.name.view()) == 0 && cells.hasBackground) background = cells.background;
  return true;
}

// A cell that looks like its row also does so in the other table.
void copyBackground(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                    int toColumn) {
  Background ofSourceRow, ofTargetRow;
  if (!findRowBackground(source, fromRow, ofSourceRow) || !findRowBackground(target, toRow, ofTargetRow))
    return;
  const Background copied = backgroundOf(source, fromRow, fromColumn);
  // A red cell in a white row stays red. A white one there only looks like its row, so in a grey
  // target row it becomes grey, and nothing is written when it already is.
  if (copied != ofSourceRow)
    setBackground(target, toRow, toColumn, copied);
  else if (backgroundOf(target, toRow, toColumn) != ofTargetRow)
    setBackground(target, toRow, toColumn, ofTargetRow);
}

void copyContentLayout(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                       int toColumn) {
  // Spacing and layout matter only between several contents.
  if (source.numContents(fromRow, fromColumn) < 2) return;
  for (const KxDb::CellMargin kind : {KxDb::kCellMarginHorzSpacing, KxDb::kCellMarginVertSpacing})
    target.setMargin(toRow, toColumn, kind, source.margin(fromRow, fromColumn, kind));
  target.setContentLayout(toRow, toColumn, source.contentLayout(fromRow, fromColumn));
}

}  // namespace

void copyCellFormat(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                    int toColumn) {
  int dataType = 0, unitType = 0;
  source.getDataType(fromRow, fromColumn, dataType, unitType);
  target.setCellStyle(toRow, toColumn, source.cellStyle(fromRow, fromColumn));
  target.setDataType(toRow, toColumn, dataType, unitType);
  target.setDataFormat(toRow, toColumn, source.dataFormat(fromRow, fromColumn));

  const TableCellRange block = blockAt(source, fromRow, fromColumn);
  const bool isFirst = block.topRow == fromRow && block.leftColumn == fromColumn;
  // The whole block goes along with its first cell unless cells in it are locked: rows 2 to 3
  // copied to row 5 merge rows 5 to 6. copyTableCell has restored the target before this, so the
  // merge isn't undone.
  if (isFirst && source.isMergedCell(fromRow, fromColumn) && !rangeHasLockedCells(source, block))
    target.mergeCells(toRow, toRow + block.bottomRow - block.topRow, toColumn,
                      toColumn + block.rightColumn - block.leftColumn);

  // With a format lock, the target's overrides, content sizes, background and layout stay as they
  // are.
  if (target.cellState(toRow, toColumn) & kFormatLockBits) return;
  copyOverrides(source, target, fromRow, fromColumn, toRow, toColumn);
  copyContentSizes(source, target, fromRow, fromColumn, toRow, toColumn);
  copyBackground(source, target, fromRow, fromColumn, toRow, toColumn);
  copyContentLayout(source, target, fromRow, fromColumn, toRow, toColumn);
}

// --- lines

namespace {

struct Edge {
  KxDb::GridLine line, neighboursLine;
  int rows, columns;  // from the cell to the one that shares the line
};

// A cell's top line is also the bottom line of the cell one row above, hence -1 and 0; the other
// sides follow the same pattern.
constexpr Edge kEdges[] = {{KxDb::kGridLineTop, KxDb::kGridLineBottom, -1, 0},
                           {KxDb::kGridLineBottom, KxDb::kGridLineTop, 1, 0},
                           {KxDb::kGridLineLeft, KxDb::kGridLineRight, 0, -1},
                           {KxDb::kGridLineRight, KxDb::kGridLineLeft, 0, 1}};

}  // namespace

void copyCellGridLines(const KxDbTable& source, KxDbTable& target, int fromRow, int fromColumn, int toRow,
                       int toColumn) {
  if (!target.has(toRow, toColumn)) return;
  for (const Edge& edge : kEdges) {
    const int besideRow = toRow + edge.rows, besideColumn = toColumn + edge.columns;
    const bool isShared = target.has(besideRow, besideColumn);
    const bool comesFirst = edge.rows + edge.columns < 0;
    // The cells above and to the left come earlier when a block is copied, so a line that they
    // override isn't replaced. Below and to the right the copied cell wins.
    if (comesFirst && isShared && target.getOverride(besideRow, besideColumn, edge.neighboursLine)) continue;
    if (!source.getOverride(fromRow, fromColumn, edge.line)) continue;
    const KxGridProperty look = source.getGridProperty(fromRow, fromColumn, edge.line);
    target.setGridProperty(toRow, toColumn, edge.line, look);
    // Both cells hold the line between them, so both get the same look and can't disagree.
    if (isShared) target.setGridProperty(besideRow, besideColumn, edge.neighboursLine, look);
  }
}
