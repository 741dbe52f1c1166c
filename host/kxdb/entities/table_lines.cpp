#include <algorithm>
#include <cmath>
#include <set>
#include <vector>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/entities/table_axis.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/text_field.h"

// The rows and the columns of a table.

namespace {

// Where a place ends up when others were taken out before it.
int afterDeletion(int place, int first, int count) {
  return place < first ? place : std::max(first, place - count);
}

}  // namespace

KxDbTable::Axis KxDbTable::rowAxis() {
  return {&KxDbTable::rows_, &KxDbTable::columns_, &KxDbTableCell::row, &KxCellRange::topRow,
          &KxCellRange::bottomRow};
}
KxDbTable::Axis KxDbTable::columnAxis() {
  return {&KxDbTable::columns_, &KxDbTable::rows_, &KxDbTableCell::column, &KxCellRange::leftColumn,
          &KxCellRange::rightColumn};
}

double KxDbTable::width() const { return grid().width(); }
double KxDbTable::height() const { return grid().height(); }

Kstx::ErrorStatus KxDbTable::setLineSize(const Axis& axis, int index, double size) {
  if (index < 0 || index >= (this->*axis.lines).length()) return Kstx::eOutOfRange;
  if (!(size > 0) || !std::isfinite(size)) return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status == Kstx::eOk) (this->*axis.lines)[index].size = size;
  return status;
}

Kstx::ErrorStatus KxDbTable::scaleLines(const Axis& axis, double size) {
  double before = 0;
  for (const KxDbTableLine& line : this->*axis.lines) before += line.size;
  if (!(size > 0) || !std::isfinite(size / before) || !(size / before > 0)) return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  for (KxDbTableLine& line : this->*axis.lines) line.size *= size / before;
  return status;
}

Kstx::ErrorStatus KxDbTable::setRowHeight(int row, double height) {
  return setLineSize(rowAxis(), row, height);
}
Kstx::ErrorStatus KxDbTable::setColumnWidth(int column, double width) {
  return setLineSize(columnAxis(), column, width);
}
Kstx::ErrorStatus KxDbTable::setHeight(double height) { return scaleLines(rowAxis(), height); }
Kstx::ErrorStatus KxDbTable::setWidth(double width) { return scaleLines(columnAxis(), width); }

Kstx::ErrorStatus KxDbTable::setNumRows(int count) {
  const int now = numRows();
  return count > now   ? insertRowsAndInherit(now, now - 1, count - now)
         : count < now ? deleteRows(count, now - count)
                       : Kstx::eOk;
}
Kstx::ErrorStatus KxDbTable::setNumColumns(int count) {
  const int now = numColumns();
  return count > now   ? insertColumnsAndInherit(now, now - 1, count - now)
         : count < now ? deleteColumns(count, now - count)
                       : Kstx::eOk;
}

Kstx::ErrorStatus KxDbTable::insertLines(const Axis& axis, int index, int inheritFrom, int count) {
  KxArray<KxDbTableLine>& lines = this->*axis.lines;
  const bool isAtEnd = index == lines.length();
  const long long others = (this->*axis.others).length();
  if (index < 0 || index > lines.length() || inheritFrom < 0 || inheritFrom >= lines.length() || count < 1 ||
      (static_cast<long long>(lines.length()) + count) * others > kMostCells)
    return Kstx::eOutOfRange;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const KxDbTableLine line = lines[inheritFrom];
  KxArray<KxDbTableLine> longer;
  for (int i = 0; i <= lines.length(); ++i) {
    for (int k = 0; i == index && k < count; ++k) longer.append(line);
    if (i < lines.length()) longer.append(lines[i]);
  }
  lines = longer;

  const bool isByRows = axis.place == &KxDbTableCell::row;
  // A line beside linked cells isn't fed with them, and locked for no other reason.
  const auto isFed = [&](const KxDbTableCell& cell) {
    return std::any_of(links_.begin(), links_.end(), [&](const KxDbTableLink& link) {
      return link.range.*axis.first < index && index <= link.range.*axis.last &&
             doRangesMeet(link.range, cellAt(cell.row, cell.column));
    });
  };
  std::vector<KxDbTableCell> made;
  for (int i = 0; i < cells_.length(); ++i) {
    const KxDbTableCell& cell = std::as_const(cells_)[i];
    const int place = cell.*axis.place;
    if (place == inheritFrom) {
      KxDbTableCell like = cell;
      like.contents.removeAll();
      if ((like.state & KxDb::kCellLinked) && !isFed(cell)) like.state &= ~kOfLinks;
      for (int k = 0; k < count; ++k) {
        like.*axis.place = index + k;
        made.push_back(like);
      }
    }
    if (place >= index && !isByRows) cells_[i].*axis.place += count;
  }
  if (isByRows) cells_.moveRows(static_cast<int>(cells_.from(index) - cells_.begin()), count);
  for (const KxDbTableCell& cell : made)
    cells_.insertAt(static_cast<int>(cells_.from(cell.row, cell.column) - cells_.begin()), cell);

  const auto widen = [&](KxCellRange& range) {
    if (range.*axis.first >= index) range.*axis.first += count;
    if (range.*axis.last >= index) range.*axis.last += count;
  };
  for (KxCellRange& merged : merges_) widen(merged);
  for (KxDbTableLink& link : links_) widen(link.range);
  if (!isAtEnd)
    followMovedCells(*this, [&](KxCellRange cells) {
      widen(cells);
      return std::vector{cells};
    });
  return status;
}

// A merged block shows what its first cell holds, which goes on to the first one that is left. Answers the
// blocks that lose theirs.
std::vector<KxCellRange> KxDbTable::keepMergedContents(const Axis& axis, int first, int next) {
  std::vector<KxCellRange> blocks;
  for (const KxCellRange& block : merges_)
    if (block.*axis.first >= first && block.*axis.first < next && block.*axis.last >= next)
      blocks.push_back(block);
  for (const KxCellRange& block : blocks) {
    const KxDbTableCell* held = findCell(block.topRow, block.leftColumn);
    KxDbTableCell moved = held ? *held : KxDbTableCell();
    changeCell(block.topRow, block.leftColumn, [](KxDbTableCell& cell) { cell.contents.removeAll(); });
    KxCellRange left = block;
    left.*axis.first = next;
    changeCell(left.topRow, left.leftColumn, [&](KxDbTableCell& cell) {
      moved.row = cell.row;
      moved.column = cell.column;
      moved.state = cell.state;
      moved.edges = cell.edges;
      cell = moved;
    });
  }
  return blocks;
}

namespace {

KxCellRange firstOf(const KxCellRange& block) { return cellAt(block.topRow, block.leftColumn); }

int sizeOf(const KxCellRange& cells) {
  return (cells.bottomRow - cells.topRow + 1) * (cells.rightColumn - cells.leftColumn + 1);
}

// As one range with those beside it, where they make one.
void addCell(std::vector<KxCellRange>& ranges, const KxCellRange& cell) {
  const auto hasCell = [&](const KxCellRange& range) { return isRangeWithin(cell, range); };
  if (std::any_of(ranges.begin(), ranges.end(), hasCell)) return;
  for (KxCellRange& range : ranges) {
    const KxCellRange both{std::min(range.topRow, cell.topRow), std::min(range.leftColumn, cell.leftColumn),
                           std::max(range.bottomRow, cell.bottomRow),
                           std::max(range.rightColumn, cell.rightColumn)};
    if (sizeOf(both) > sizeOf(range) + 1) continue;
    range = both;
    return;
  }
  ranges.push_back(cell);
}

std::vector<KxCellRange> without(const KxCellRange& left, const std::vector<KxCellRange>& ranges) {
  std::vector<KxCellRange> others;
  for (const KxCellRange& range : ranges) {
    if (!doRangesMeet(left, range)) {
      others.push_back(range);
      continue;
    }
    const int top = std::max(left.topRow, range.topRow), bottom = std::min(left.bottomRow, range.bottomRow);
    for (const KxCellRange& part :
         {KxCellRange{range.topRow, range.leftColumn, top - 1, range.rightColumn},
          KxCellRange{top, range.leftColumn, bottom, left.leftColumn - 1},
          KxCellRange{top, left.rightColumn + 1, bottom, range.rightColumn},
          KxCellRange{bottom + 1, range.leftColumn, range.bottomRow, range.rightColumn}})
      if (part.topRow <= part.bottomRow && part.leftColumn <= part.rightColumn) others.push_back(part);
  }
  return others;
}

// Whether formulas with the cell have another result than without it. A mere text, such as a heading, stays
// among the cells of a sum, so that this goes on counting the rows that are put in beside it.
bool hasWeight(const KxDbTableCell* cell) {
  if (!cell || cell->contents.isEmpty()) return false;
  const KxDbCellContent& content = cell->contents[0];
  const KxString* text = content.value.get<KxString>();
  return !content.field.isNull() || (text ? withoutCodes(*text) == kNoResult : !content.value.isEmpty());
}

}  // namespace

Kstx::ErrorStatus KxDbTable::deleteLines(const Axis& axis, int first, int count) {
  KxArray<KxDbTableLine>& lines = this->*axis.lines;
  if (first < 0 || count < 1 || count >= lines.length() || first > lines.length() - count)
    return Kstx::eOutOfRange;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const int next = first + count;
  const std::vector<KxCellRange> beheaded = keepMergedContents(axis, first, next);
  KxArray<KxDbTableLine> fewer;
  for (int i = 0; i < lines.length(); ++i)
    if (i < first || i >= next) fewer.append(lines[i]);
  lines = fewer;

  const bool isByRows = axis.place == &KxDbTableCell::row;
  KxArray<KxDbObjectId> fields;
  for (int i = cells_.length(); i-- > 0;) {
    const KxDbTableCell& cell = std::as_const(cells_)[i];
    const int place = cell.*axis.place;
    if (place >= first && place < next) {
      for (const KxDbCellContent& content : cell.contents) fields.append(content.field);
      cells_.removeAt(i);
    } else if (place >= first && !isByRows) {
      cells_[i].*axis.place = place - count;
    }
  }
  if (isByRows) cells_.moveRows(static_cast<int>(cells_.from(first) - cells_.begin()), -count);
  dropFields(fields);

  // Answers whether anything of the range is left.
  const auto shrink = [&](KxCellRange& range) {
    range.*axis.first = afterDeletion(range.*axis.first, first, count);
    range.*axis.last = afterDeletion(range.*axis.last + 1, first, count) - 1;
    return range.*axis.first <= range.*axis.last;
  };
  KxArray<KxCellRange> merges;
  for (KxCellRange merged : merges_)
    if (shrink(merged) && (merged.topRow < merged.bottomRow || merged.leftColumn < merged.rightColumn))
      merges.append(merged);
  merges_ = merges;
  const KxArray<KxDbTableLink> earlier = links_;
  links_.removeAll();
  for (KxDbTableLink link : earlier)
    if (shrink(link.range)) links_.append(link);
  leaveUnusedLinks(earlier);
  // Formulas go on naming the same contents, also those that have moved within their merged block.
  followMovedCells(*this, [&](const KxCellRange& cells) {
    std::vector<KxCellRange> now;
    if (KxCellRange rest = cells; shrink(rest)) now.push_back(rest);
    for (const KxCellRange& block : beheaded) {
      KxCellRange left = block;
      shrink(left);
      if (isRangeWithin(firstOf(block), cells))
        addCell(now, firstOf(left));
      else if (hasWeight(findCell(left.topRow, left.leftColumn)))
        now = without(left, now);
    }
    return now;
  });
  return status;
}

Kstx::ErrorStatus KxDbTable::insertRowsAndInherit(int index, int inheritFrom, int count) {
  const int firstBottomLabel = numRows() - bottomLabelCount_;
  const Kstx::ErrorStatus status = insertLines(rowAxis(), index, inheritFrom, count);
  if (status != Kstx::eOk) return status;
  // On the border of two fragments, or of the labels, the new rows go where the one is that they inherit
  // from.
  const auto moved = [&](int border) {
    return border > index || (border == index && inheritFrom < index) ? border + count : border;
  };
  for (int& row : breakRows_) row = moved(row);
  topLabelCount_ = moved(topLabelCount_);
  bottomLabelCount_ = numRows() - moved(firstBottomLabel);
  return status;
}

Kstx::ErrorStatus KxDbTable::insertColumnsAndInherit(int index, int inheritFrom, int count) {
  return insertLines(columnAxis(), index, inheritFrom, count);
}

Kstx::ErrorStatus KxDbTable::deleteRows(int first, int count) {
  const int before = numRows();
  const Kstx::ErrorStatus status = deleteLines(rowAxis(), first, count);
  if (status != Kstx::eOk) return status;
  const int firstBottomLabel = afterDeletion(before - bottomLabelCount_, first, count);
  topLabelCount_ = afterDeletion(topLabelCount_, first, count);
  bottomLabelCount_ = numRows() - firstBottomLabel;
  for (int& row : breakRows_) row = afterDeletion(row, first, count);
  dropUnsoundBreaks();
  return status;
}

Kstx::ErrorStatus KxDbTable::deleteColumns(int first, int count) {
  return deleteLines(columnAxis(), first, count);
}

Kstx::ErrorStatus KxDbTable::breakBefore(const KxArray<int>& rows, int topLabels, int bottomLabels) {
  if (!TableSoundness(numRows(), numColumns()).breaks(rows, topLabels, bottomLabels))
    return Kstx::eInvalidInput;
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  breakRows_ = rows;
  topLabelCount_ = topLabels;
  bottomLabelCount_ = bottomLabels;
  return status;
}

// Fragments without rows go, and so do those that would split the labels.
void KxDbTable::dropUnsoundBreaks() {
  const std::set<int> rows(breakRows_.begin(), breakRows_.end());
  breakRows_.removeAll();
  for (const int row : rows)
    if (row >= std::max(topLabelCount_, 1) && row <= numRows() - std::max(bottomLabelCount_, 1))
      breakRows_.append(row);
  if (breakRows_.isEmpty()) topLabelCount_ = bottomLabelCount_ = 0;
}

void kxdbGetTableBreakInfo(const KxDbTable* table, KxArray<KxArray<int>>& fragments, KxArray<int>& topLabels,
                           KxArray<int>& bottomLabels) {
  fragments.removeAll();
  topLabels.removeAll();
  bottomLabels.removeAll();
  if (!table) return;
  const auto rowsOf = [](const TableGrid::Band& band) {
    KxArray<int> rows;
    for (int row = band.first; row <= band.last; ++row) rows.append(row);
    return rows;
  };
  const TableGrid& grid = table->grid();
  const int count = static_cast<int>(grid.fragments.size());
  for (int i = 0; i < count; ++i) fragments.append(rowsOf(grid.ownRows(i)));
  if (count == 1) return;
  const TableGrid::Band &top = grid.fragments.back().bands.front(),
                        &bottom = grid.fragments.front().bands.back();
  if (top.first != grid.ownRows(count - 1).first) topLabels = rowsOf(top);
  if (bottom.first != grid.ownRows(0).first) bottomLabels = rowsOf(bottom);
}
