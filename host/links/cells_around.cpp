/*
 * Works out what becomes of the cells around a linked list when its rows and columns move, and
 * moves them along. The constructor marks out the cells that belong to the list: beside_ for its
 * rows, above_ for its columns. used() tells which lines hold something, homeless() and doubtful()
 * put into sentences what would be lost or land beside something else, and mayMove() tells whether
 * merged cells allow the move. follow() then changes the table. Lines in the moves count from the
 * first linked row or column, while the texts go by places in the sheet, to which shown_ leads.
 */
#include "host/links/cells_around.h"

#include <algorithm>

#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/moved_merges.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "host/links/running_formulas.h"
#include "kxcore/extras.h"
#include "kxdb/cell_names.h"
#include "kxdb/field.h"
#include "strings/format.h"

namespace {

std::vector<int> targetsOf(const std::vector<LineMove>& moves) {
  std::vector<int> to;
  for (const LineMove& move : moves)
    to.push_back(move.to < static_cast<int>(moves.size()) ? move.to : LineMove::kGone);
  return to;
}

// What a reader knows the row by.
std::wstring nameOfRow(const SheetTexts& sheet, int row) {
  constexpr int kTexts = 2;
  std::wstring name;
  int count = 0;
  // The texts are ordered by row and then column, so the row's cells follow one another. Empty
  // ones don't count: "", "Bolt", "M8", "20" give "Bolt M8".
  for (auto cell = sheet.lower_bound({row, 0}); cell != sheet.end() && cell->first.first == row; ++cell)
    if (!cell->second.empty() && ++count <= kTexts) name += (name.empty() ? L"" : L" ") + cell->second;
  return name;
}

}  // namespace

CellsAround::CellsAround(const KxDbTable& table, const KxCellRange& linked, const KxCellRange& shown)
    : table_(table), linked_(linked), shown_(shown), beside_(linked), above_(linked) {
  // As many rows as are shown, which may differ from those linked: a list linked from table row 3
  // that shows sheet rows 0 to 4 takes rows 3 to 7.
  beside_.bottomRow = linked.topRow + shown.bottomRow - shown.topRow;
  above_.rightColumn = linked.leftColumn + shown.rightColumn - shown.leftColumn;
  beside_.leftColumn = above_.topRow = 0;
  beside_.rightColumn = table.numColumns() - 1;
  above_.bottomRow = table.numRows() - 1;
  for (const KxDbTableLink& other : table.links())
    if (!(other.range == linked)) endAt(other.range);
}

// What stands between two links belongs to the upper or left one.
void CellsAround::endAt(const KxCellRange& range) {
  if (doRangesMeet(range, linked_)) return;
  // With columns 4 to 6 linked, another link at 8 to 9 ends the stretch at 7. One at 0 to 1 makes
  // it begin at 4, as columns 2 and 3 belong to that link. The limits only ever tighten, so the
  // order of the links doesn't matter.
  if (doRangesMeet(range, beside_)) {
    if (range.leftColumn > linked_.rightColumn)
      beside_.rightColumn = std::min(beside_.rightColumn, range.leftColumn - 1);
    else
      beside_.leftColumn = std::max(beside_.leftColumn, linked_.leftColumn);
  }
  if (doRangesMeet(range, above_)) {
    if (range.topRow > linked_.bottomRow)
      above_.bottomRow = std::min(above_.bottomRow, range.topRow - 1);
    else
      above_.topRow = std::max(above_.topRow, linked_.topRow);
  }
}

bool CellsAround::isOwn(int row, int column) const {
  // A formula that runs down its column isn't anyone's own entry: fillDown() can make it again
  // from a neighbour.
  return table_.numContents(row, column) > 0 && !isFormulaOfColumn(row, column);
}

bool CellsAround::isFormulaOfColumn(int row, int column) const {
  const KxDbField* formula = soleFieldOf(table_, row, column);
  // Compares the neighbour's code with that of a copy shifted there: =A2*B2 is like =A3*B3 in the
  // row below. The lambda uses formula without a test, so the return below has to check it first.
  const auto isLikeNext = [&](int step) {
    const KxDbField* next = soleFieldOf(table_, row + step, column);
    return next && next->getFieldCode() == codeOfCopy(*formula, step, 0);
  };
  // The start of a running total differs from what follows: =B1 in C1 with =C1+B2 in C2. It still
  // belongs to the column because the cell below names it.
  const KxDbField* below = soleFieldOf(table_, row + 1, column);
  const bool isGoneOnFrom = below && namesCell(*below, row, column);
  return formula && (isLikeNext(-1) || isLikeNext(1) || isGoneOnFrom);
}

SheetMoves::Used CellsAround::used() const {
  const auto isUsed = [&](const KxCellRange& range) {
    for (int row = range.topRow; row <= range.bottomRow; ++row)
      for (int column = range.leftColumn; column <= range.rightColumn; ++column)
        if (isOwn(row, column)) return true;
    return false;
  };
  SheetMoves::Used used;
  // Entry i stands for row beside_.topRow + i. The linked cells lie within the stretch and count
  // as well.
  for (int row = beside_.topRow; row <= beside_.bottomRow; ++row)
    used.rows.push_back(isUsed({row, beside_.leftColumn, row, beside_.rightColumn}));
  for (int column = above_.leftColumn; column <= above_.rightColumn; ++column)
    used.columns.push_back(isUsed({above_.topRow, column, above_.bottomRow, column}));
  return used;
}

// Merged cells are still somewhere while one of their lines is.
std::wstring CellsAround::namesIn(const KxCellRange& range, const SheetTexts& changes,
                                  const SheetMoves& moves) const {
  // Only merging across the moving lines helps. If rows 4 and 5 are merged and row 4 goes while
  // row 5 has a sure place, a cell in row 4 isn't reported.
  const auto isHeld = [&](int row, int column) {
    int top = row, bottom = row, left = column, right = column;
    table_.isMergedCell(row, column, &top, &bottom, &left, &right);
    const auto isSure = [](const std::vector<LineMove>& lines, int first, int last) {
      // A merged block may reach beyond the list, so its lines are cut to those that have a move.
      for (int line = std::max(first, 0); line <= last && line < static_cast<int>(lines.size()); ++line)
        if (const LineMove& move = lines[static_cast<std::size_t>(line)]; move.to >= 0 && move.isSure)
          return true;
      return false;
    };
    const bool isRow = range.topRow == range.bottomRow;
    return isRow ? top < bottom && isSure(moves.rows(), top - linked_.topRow, bottom - linked_.topRow)
                 : left < right &&
                       isSure(moves.columns(), left - linked_.leftColumn, right - linked_.leftColumn);
  };
  std::wstring names;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      // From the table to the sheet: with the list linked from row 3 and shown from row 0, table
      // row 5 is sheet row 2.
      const std::pair place(row - linked_.topRow + shown_.topRow,
                            column - linked_.leftColumn + shown_.leftColumn);
      const bool isLinked = isRangeWithin(cellAt(row, column), linked_);
      // Cells of the list itself are named only if changes has their place; the others if they
      // hold something of their own that no merged block keeps.
      if (isLinked ? changes.contains(place) : isOwn(row, column) && !isHeld(row, column))
        names += (names.empty() ? L"" : L", ") + cellName(row, column);
    }
  return names;
}

std::vector<std::wstring> CellsAround::homeless(const SheetMoves& moves, const SheetTexts& changes,
                                                const SheetTexts& before, const SheetTexts& now) const {
  std::vector<std::wstring> sentences;
  const std::vector<int> rows = targetsOf(moves.rows()), columns = targetsOf(moves.columns());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    // Rows with a sure target need no words. Those with an unsure one are reported with their old
    // and new names, those that are gone as a loss.
    if (rows[i] >= 0 && moves.rows()[i].isSure) continue;
    const int row = linked_.topRow + static_cast<int>(i);
    const std::wstring cells = namesIn({row, beside_.leftColumn, row, beside_.rightColumn}, changes, moves);
    if (cells.empty()) continue;
    const std::wstring name = nameOfRow(before, shown_.topRow + static_cast<int>(i));
    if (rows[i] >= 0)
      sentences.push_back(text::format(L"%s of the table belonged to \"%s\", where \"%s\" stands now.", cells,
                                       name, nameOfRow(now, shown_.topRow + rows[i])));
    else if (name.empty())
      sentences.push_back(text::format(L"No row is left for %s of the table, which would go.", cells));
    else
      sentences.push_back(
          text::format(L"%s of the table belonged to \"%s\", which isn't among the linked cells any more, "
                       L"and would go with it.",
                       cells, name));
  }
  for (std::size_t i = 0; i < columns.size(); ++i) {
    // Of the columns only those that are gone are reported.
    if (columns[i] >= 0) continue;
    const int column = linked_.leftColumn + static_cast<int>(i);
    const std::wstring cells = namesIn({above_.topRow, column, above_.bottomRow, column}, changes, moves);
    if (!cells.empty())
      sentences.push_back(text::format(
          L"The column of %s of the table isn't among the linked ones any more, and they would go with it.",
          cells));
  }
  return sentences;
}

namespace {

// With another size, say, and another weight. Numbers alone change while a part stays the same.
bool hasOnlyItsName(const SheetMoves& moves, const SheetTexts& before, const SheetTexts& now, int row) {
  int same = 0, changed = 0;
  bool hasOtherWords = false;
  for (auto cell = before.lower_bound({row, 0}); cell != before.end() && cell->first.first == row; ++cell) {
    const auto place = moves.to(cell->first);
    // Empty cells and those whose place is gone count neither as same nor as changed.
    if (cell->second.empty() || !place) continue;
    const std::wstring text = textAt(now, *place);
    if (text == cell->second)
      ++same;
    else
      ++changed;
    hasOtherWords = hasOtherWords || (text != cell->second && hasLetter(text) && hasLetter(cell->second));
  }
  return same == 1 && changed > 1 && hasOtherWords;
}

}  // namespace

std::vector<std::wstring> CellsAround::doubtful(const SheetMoves& moves, const SheetTexts& before,
                                                const SheetTexts& now) const {
  std::vector<std::wstring> sentences;
  for (std::size_t i = 0; i < moves.rows().size(); ++i) {
    const LineMove& move = moves.rows()[i];
    const int row = linked_.topRow + static_cast<int>(i), shown = shown_.topRow + static_cast<int>(i);
    // Takes up just the rows that homeless() passes over: those with a sure target, where the
    // match rests on a single text.
    if (move.to < 0 || !move.isSure || !hasOnlyItsName(moves, before, now, shown)) continue;
    // Without changes no linked cell is named, only what stands beside the list.
    const std::wstring cells = namesIn({row, beside_.leftColumn, row, beside_.rightColumn}, {}, moves);
    if (!cells.empty())
      sentences.push_back(
          text::format(L"What stood beside \"%s\" (%s of the table) stands beside \"%s\" now.",
                       nameOfRow(before, shown), cells, nameOfRow(now, shown_.topRow + move.to)));
  }
  return sentences;
}

bool CellsAround::mayMove(const SheetMoves& moves) const {
  const auto isFree = [&](const std::vector<LineMove>& lines, const MovedLines& moved) {
    return areInPlace(lines) || movedMerges(table_, moved);
  };
  const bool isListMerged =
      std::any_of(table_.merges().begin(), table_.merges().end(),
                  [&](const KxCellRange& block) { return doRangesMeet(block, linked_); });
  // Merged cells that touch the list itself rule out any move of its lines.
  if (isListMerged) return areInPlace(moves.rows()) && areInPlace(moves.columns());
  const std::vector<int> rows = targetsOf(moves.rows()), columns = targetsOf(moves.columns());
  return isFree(moves.rows(),
                {&KxCellRange::topRow, &KxCellRange::bottomRow, beside_, rows, moves.filledBefore().first}) &&
         isFree(moves.columns(), {&KxCellRange::leftColumn, &KxCellRange::rightColumn, above_, columns,
                                  moves.filledBefore().second});
}

void CellsAround::follow(KxDbTable& open, const SheetMoves& moves) const {
  const auto move = [&](const std::vector<LineMove>& lines, const KxCellRange& within, const auto& change,
                        int SheetMoves::Place::*line) {
    // False also when nothing has to move, so no formulas are filled in or put back then.
    if (areInPlace(lines)) return false;
    return (open.*change)(within, targetsOf(lines), {moves.filledBefore().*line, moves.filledNow().*line}) ==
           Kstx::eOk;
  };
  std::vector<int> withFormulas;
  std::vector<RunningFormulas> running;
  for (int column = beside_.leftColumn; column <= beside_.rightColumn; ++column) {
    // The list fills its own columns, so only formulas beside it are gathered. That has to happen
    // before the rows move, while each formula still has its old neighbours.
    if (column >= linked_.leftColumn && column <= linked_.rightColumn) continue;
    RunningFormulas formulas(table_, column, beside_.topRow, beside_.bottomRow);
    bool hasFormulas = !formulas.isEmpty();
    for (int row = beside_.topRow; row <= beside_.bottomRow && !hasFormulas; ++row)
      hasFormulas = isFormulaOfColumn(row, column);
    if (hasFormulas) withFormulas.push_back(column);
    running.push_back(std::move(formulas));
  }
  if (move(moves.rows(), beside_, &KxDbTable::moveRows, &SheetMoves::Place::first)) {
    const std::vector<int> to = targetsOf(moves.rows());
    fillDown(open, withFormulas, to, moves.filledNow().first);
    for (const RunningFormulas& formulas : running) formulas.putBack(open, to);
  }
  // The columns move last because withFormulas and running go by the column numbers from before.
  move(moves.columns(), above_, &KxDbTable::moveColumns, &SheetMoves::Place::second);
}

void CellsAround::fillDown(KxDbTable& open, const std::vector<int>& columns, const std::vector<int>& to,
                           int lastFilled) const {
  for (int i = 0; i <= lastFilled; ++i) {
    // A row that is nobody's target is new. With targets 0 and 2 and the last filled row 3, rows 1
    // and 3 get formulas.
    if (std::find(to.begin(), to.end(), i) != to.end()) continue;
    const int row = beside_.topRow + i;
    for (const int column : columns)
      for (const int step : {1, -1}) {
        if (open.numContents(row, column) > 0 || open.isMergedCell(row, column) ||
            !soleFieldOf(open, row - step, column) || open.isMergedCell(row - step, column))
          continue;
        open.copyFrom(open, KxDbTable::kCopyCells, cellAt(row - step, column), cellAt(row, column));
        // The copy still has its neighbour's references; shifted by a step of 1, =A2*B2 becomes
        // =A3*B3.
        kxdbShiftCopiedFormulas(open.fieldId(row, column), step, 0);
      }
  }
}
