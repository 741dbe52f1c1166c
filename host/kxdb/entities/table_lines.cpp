/*
 * Changes the rows and columns of a table and takes along what is numbered by them: cells, merged
 * blocks, links, the formulas that name cells, and for rows the breaks and labels. Both directions
 * share setLineSize, scaleLines, insertLines and deleteLines, which reach the right members
 * through an Axis. Each of these checks its input, calls beginShapeChange, and only then touches
 * the table. In insertLines and deleteLines the order matters: what needs the old numbers is
 * gathered first, then lines and cells move, then the ranges, and followMovedCells comes last.
 */
#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <vector>

#include "host/kxdb/entities/fitting_rows.h"
#include "host/kxdb/entities/growing_sums.h"
#include "host/kxdb/entities/range_pieces.h"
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
  // Deleting 2 lines from 3 on leaves 2 at 2, brings 3, 4 and 5 to 3, and 7 to 5: what lay within
  // the gap lands on the line behind it.
  return place < first ? place : std::max(first, place - count);
}

bool namesCell(const KxDbField& formula, const KxDbTable& table, const KxCellRange& cell) {
  const std::vector<NamedByFormula> all = cellsNamedBy(formula);
  return std::any_of(all.begin(), all.end(), [&](const NamedByFormula& named) {
    return named.table == table.objectId() && isRangeWithin(cell, named.cells);
  });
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
  // Tests the factor, not only the size: without lines or with a sum of 0 it isn't finite, and for
  // a tiny size it may come out as 0. Heights of 2 and 3 set to 10 give the factor 2, so 4 and 6.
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
  const bool isByRows = axis.place == &KxDbTableCell::row;
  std::optional<FittingRows::Known> known;
  // Taken while the columns have their old numbers, and handed to keep only after cells, merged
  // blocks and links have their new ones.
  if (fittingRows_ && !isByRows) known = fittingRows_->knownAfter(*this, index, count);
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const GrowingSums growing(*this, axis.first, axis.last, index);
  const KxDbTableLine line = lines[inheritFrom];
  KxArray<KxDbTableLine> longer;
  for (int i = 0; i <= lines.length(); ++i) {
    for (int k = 0; i == index && k < count; ++k) longer.append(line);
    if (i < lines.length()) longer.append(lines[i]);
  }
  lines = longer;

  // A line beside linked cells isn't fed with them, and locked for no other reason.
  const auto isFed = [&](const KxDbTableCell& cell) {
    return std::any_of(links_.begin(), links_.end(), [&](const KxDbTableLink& link) {
      return link.range.*axis.first < index && index <= link.range.*axis.last &&
             doRangesMeet(link.range, cellAt(cell.row, cell.column));
    });
  };
  // Gathered apart, since inserting into cells_ during the walk would shift the cells that are
  // still to come.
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
  // Must come before the new cells go in, or these would be moved along.
  if (isByRows) cells_.moveRows(static_cast<int>(cells_.from(index) - cells_.begin()), count);
  for (const KxDbTableCell& cell : made)
    cells_.insertAt(static_cast<int>(cells_.from(cell.row, cell.column) - cells_.begin()), cell);

  // What isn't there yet doesn't move when the table only grows.
  const auto widen = [&](KxCellRange& range) {
    if (isAtEnd) return;
    // Both ends move on their own: with 2 lines more at 3 the range 2 to 4 becomes 2 to 6, at 2 it
    // becomes 4 to 6, and at 5 it stays.
    if (range.*axis.first >= index) range.*axis.first += count;
    if (range.*axis.last >= index) range.*axis.last += count;
  };
  for (KxCellRange& merged : merges_) widen(merged);
  for (KxDbTableLink& link : links_) widen(link.range);
  if (known) fittingRows_->keep(*this, std::move(*known));
  KxCellRange newCells{0, 0, numRows() - 1, numColumns() - 1};
  newCells.*axis.first = index;
  newCells.*axis.last = index + count - 1;
  followMovedCells(*this, [&](const KxDbField& formula, const NamedByFormula& named) {
    KxCellRange cells = named.cells;
    std::vector<KxCellRange> sum = named.sum;
    widen(cells);
    std::for_each(sum.begin(), sum.end(), widen);
    std::vector<KxCellRange> now{cells};
    if (growing.isRightBehind(formula, named)) now[0].*axis.last = newCells.*axis.last;
    if (growing.isRightBefore(formula, named)) now[0].*axis.first = index;
    // Each comes to the range that it continues.
    for (const KxCellRange& between : newWithin(sum, newCells, *this)) {
      // A piece of the new cells goes to the range of the sum with which it makes one whole range,
      // or to the first if there is none. cells and sum were both widened, so they can be
      // compared, and the piece is added only when this call is for the chosen range.
      const auto next = std::find_if(sum.begin(), sum.end(), [&](const KxCellRange& range) {
        std::vector<KxCellRange> both{range};
        addCells(both, between);
        return both.size() == 1;
      });
      if (cells == (next == sum.end() ? sum.front() : *next)) addCells(now, between);
    }
    return now;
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
    // A copy, because the cell is emptied next. Emptied it must be, or deleteLines would drop the
    // fields of contents that live on in another cell.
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

Kstx::ErrorStatus KxDbTable::deleteLines(const Axis& axis, int first, int count) {
  KxArray<KxDbTableLine>& lines = this->*axis.lines;
  // At least one line has to stay. The last test subtracts instead of adding, so that first +
  // count can't overflow.
  if (first < 0 || count < 1 || count >= lines.length() || first > lines.length() - count)
    return Kstx::eOutOfRange;
  const bool isByRows = axis.place == &KxDbTableCell::row;
  std::optional<FittingRows::Known> known;
  if (fittingRows_ && !isByRows) known = fittingRows_->knownAfter(*this, first, -count);
  const Kstx::ErrorStatus status = beginShapeChange();
  if (status != Kstx::eOk) return status;
  const int next = first + count;
  const std::vector<KxCellRange> beheaded = keepMergedContents(axis, first, next);
  KxArray<KxDbTableLine> fewer;
  for (int i = 0; i < lines.length(); ++i)
    if (i < first || i >= next) fewer.append(lines[i]);
  lines = fewer;

  KxArray<KxDbObjectId> fields;
  // Backwards, so that a removal shifts only cells already dealt with.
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
    // The end is taken as the line behind the last one. With 4 to 6 deleted, 2 to 5 ends before 4
    // and becomes 2 to 3; 5 to 6 becomes 4 to 3, which is empty.
    range.*axis.first = afterDeletion(range.*axis.first, first, count);
    range.*axis.last = afterDeletion(range.*axis.last + 1, first, count) - 1;
    return range.*axis.first <= range.*axis.last;
  };
  // Who names a single cell goes on to name its line. Only where that has gone, it is the next one that is
  // left of a merged block. What the block shows counts once in a formula that names several of its cells.
  const auto cellAfter = [&, blocks = merges_](const KxDbField& formula,
                                               KxCellRange cell) -> std::vector<KxCellRange> {
    // blocks was copied while merges_ had its old numbers, as the cell named by the formula still
    // does.
    const auto found = std::find_if(blocks.begin(), blocks.end(),
                                    [&](const KxCellRange& block) { return isRangeWithin(cell, block); });
    const KxCellRange block = found == blocks.end() ? cell : *found;
    KxCellRange left = block;
    if (!shrink(left)) return {};
    const bool isHidden = cell != firstOf(block);
    int& line = cell.*axis.first;
    line = cell.*axis.last = std::min(afterDeletion(line, first, count), left.*axis.last);
    if (isHidden && cell == firstOf(left) && namesCell(formula, *this, firstOf(block))) {
      if (line == left.*axis.last) return {};
      cell.*axis.last = ++line;
    }
    return {cell};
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
  if (known) fittingRows_->keep(*this, std::move(*known));
  // Sums go on counting the same contents, also those that have moved within their merged block.
  followMovedCells(*this, [&](const KxDbField& formula, const NamedByFormula& named) {
    const KxCellRange& cells = named.cells;
    if (named.sum.empty()) return cellAfter(formula, cells);
    std::vector<KxCellRange> now;
    if (KxCellRange rest = cells; shrink(rest)) now.push_back(rest);
    // The answer of shrink isn't needed: each of these blocks reaches behind the deleted lines, so
    // something of it is left.
    for (const KxCellRange& block : beheaded) {
      KxCellRange left = block;
      shrink(left);
      followBlock(now, cells, block, left, *this);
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
    // With a break before row 6 and 2 rows put in at 6, inheriting from 5 moves the break to 8;
    // inheriting from 6 leaves it at 6, and the new rows open the fragment.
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
  // Of 10 rows the last 2 are labels, so they begin at 8. Without 7 and 8 the border comes to 7,
  // and of the 8 rows left 1 is a label.
  const int firstBottomLabel = afterDeletion(before - bottomLabelCount_, first, count);
  topLabelCount_ = afterDeletion(topLabelCount_, first, count);
  bottomLabelCount_ = numRows() - firstBottomLabel;
  for (int& row : breakRows_) row = afterDeletion(row, first, count);
  // Comes last, as it measures the breaks against the new label counts and rows.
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
  // A set, since breaks within deleted rows fall together: 4 and 6 both come to 4 when rows 4 to 6
  // go.
  const std::set<int> rows(breakRows_.begin(), breakRows_.end());
  breakRows_.removeAll();
  // The first fragment keeps all top labels, the last all bottom ones, and both at least one row.
  // Of 10 rows with 2 top labels and none below, breaks from 2 to 9 stay.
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
  // The first fragment repeats no top labels and the last no bottom ones, so each kind is read at
  // the other end. Without labels the band found there is the fragment's own, and the list stays
  // empty.
  const TableGrid::Band &top = grid.fragments.back().bands.front(),
                        &bottom = grid.fragments.front().bands.back();
  if (top.first != grid.ownRows(count - 1).first) topLabels = rowsOf(top);
  if (bottom.first != grid.ownRows(0).first) bottomLabels = rowsOf(bottom);
}
