/*
 * Models how a table's selection and cells should change under clicks, keys, buttons and menu
 * commands, to be compared with the real editor. The state is a plain grid, the selected range and
 * the fragment in which it was selected; nearly each change of the selection goes through select,
 * which keeps the range and the fragment in line with the grid. The table of operations pairs a
 * test of whether a command is possible with the function that carries it out, and these functions
 * rely on that test having passed. Except for framed, the methods that use the selection expect
 * one to exist.
 */
#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "tables/editor/command_numbers.h"
#include "tables/toolbar/toolbar_layout.h"
#include "tests/kxmd/tables/plain_grid.h"

// A plain grid with a plain selection, and what each step of a user means for them.
class PlainTableEdit {
 public:
  PlainGrid grid;
  // True where higher row numbers stand higher up. Above and below then swap their meaning for row
  // numbers, as do the up and down keys.
  bool runsUp = false;
  std::optional<KxCellRange> selection;
  int fragment = 0;  // that shows it

  // --- the selection

  // Rows that a fragment shows together: its own ones, the labels above or those below.
  int bandOf(int part, int r) const {
    // Gives 0 for the fragment's own rows, 1 for labels repeated above them, 2 for those repeated
    // below, and -1 for rows it doesn't show. Ownership comes first, so a label row counts as 0 in
    // its own part. The first part repeats nothing above and the last nothing below. A part number
    // past the end, as may remain after rows were deleted, gives -1.
    if (part >= grid.partCount()) return -1;
    const PlainGrid::Row& row = grid.row(r);
    if (row.part == part) return 0;
    if (row.isTopLabel && part > 0) return 1;
    return row.isBottomLabel && part < grid.partCount() - 1 ? 2 : -1;
  }

  // The fragment is judged by the top row of what grid.whole returns, not of the range passed in.
  // If the wanted part doesn't show that row, the part that owns it takes over.
  void select(const KxCellRange& range, int part) {
    selection = grid.whole(range);
    fragment = bandOf(part, selection->topRow) >= 0 ? part : grid.row(selection->topRow).part;
  }

  // The cells with a frame around them, such as B2:C4.
  std::wstring framed() const {
    if (!selection) return L"";
    // The frame ends where the fragment stops showing the rows together. With rows 4 to 7 of
    // column 1 selected in fragment 0 and a break before row 6, the loop stops at row 5 and the
    // name is B5:B6.
    const int band = bandOf(fragment, selection->topRow);
    int last = selection->topRow;
    while (last < selection->bottomRow && bandOf(fragment, last + 1) == band) ++last;
    const auto name = [](int r, int c) {
      // The letter is counted on from A, so names are right for the columns 0 to 25.
      return text::format(L"%c%d", static_cast<wchar_t>(L'A' + c), r + 1);
    };
    const std::wstring from = name(selection->topRow, selection->leftColumn),
                       to = name(last, selection->rightColumn);
    return from == to ? from : from + L":" + to;
  }

  // From the first to the last cell of a line that isn't merged, or to its ends.
  void selectRow(int r, int part) {
    const auto isPlain = [&](int c) { return grid.at(r, c).block == 0; };
    // Merged cells are left off at both ends but stay within the range if plain cells surround
    // them.
    const auto [left, right] = ends(0, grid.columnCount() - 1, isPlain);
    select({r, left, r, right}, part);
  }
  void selectColumn(int c, int part) {
    // Labels that the part merely repeats aren't included, as just its own rows count.
    const auto [top, bottom] = ownRows(part);
    const auto [first, last] = ends(top, bottom, [&](int r) { return grid.at(r, c).block == 0; });
    select({first, c, last, c}, part);
  }
  void selectFragment(int part) {
    const auto [top, bottom] = ownRows(part);
    select({top, 0, bottom, grid.columnCount() - 1}, part);
  }

  void press(std::wstring_view key) {
    const int band = bandOf(fragment, selection->topRow);
    // Moves start from the first block of the selection, however far the selection reaches.
    const KxCellRange all = grid.all(), first = grid.block(selection->topRow, selection->leftColumn);
    // Down means a higher row number unless the rows run up: then the comparison turns it into a
    // step back.
    if (key == L"up" || key == L"down") return moveVertically((key == L"down") != runsUp);
    if (key == L"home" || key == L"end")
      return select(grid.block(selection->topRow, key == L"home" ? 0 : all.rightColumn), fragment);
    if (key == L"pageup" || key == L"pagedown")
      return select(grid.block(key == L"pageup" ? 0 : all.bottomRow, selection->leftColumn), fragment);
    // Any key not named so far steps backward. Where there is no next block, the selection shrinks
    // to its first one.
    const KxCellRange next = adjacent(key == L"tab" || key == L"right").value_or(first);
    // From a part's own rows the selection moves on into whichever part owns the next row. Among
    // repeated labels it stays in the fragment.
    select(next, band == 0 ? grid.row(next.topRow).part : fragment);
  }

  // What is selected in a table that something else has changed: the last row that begins with something
  // when those cells are gone.
  void keepInside() {
    // A range that still fits is selected anew all the same, because blocks and parts may have
    // changed around it.
    const KxCellRange all = grid.all();
    if (selection->bottomRow <= all.bottomRow && selection->rightColumn <= all.rightColumn)
      return select(*selection, fragment);
    // The search for text in column 0 goes up from the last row and ends at row 0, even if that is
    // empty too.
    int row = all.bottomRow;
    while (row > 0 && grid.at(row, 0).text.empty()) --row;
    select({row, 0, row, 0}, fragment);
  }

  // --- what buttons and menus do to the selected cells

  struct Operation {
    int button, command;  // 0 for none
    bool (PlainTableEdit::*isPossible)() const;
    void (PlainTableEdit::*apply)();  // null where only the look is compared
    const wchar_t* label = L"";       // of the step that U takes back
  };
  // The conditions and actions are private, so callers reach them through the pointers in this
  // table.
  static std::span<const Operation> operations();

  // Locked cells keep their texts, whereas fill writes into them as well; isAnyLocked tells
  // beforehand whether there are some.
  void empty() {
    forEachBlock([](PlainGrid::Cell& cell) {
      if (!cell.isLocked) cell.text.clear();
    });
  }
  void fill(const std::wstring& text) {
    forEachBlock([&](PlainGrid::Cell& cell) { cell.text = text; });
  }
  bool isAnyLocked() const {
    return anyBlock([](const PlainGrid::Cell& cell) { return cell.isLocked; });
  }
  // A merge asks before it throws texts away.
  bool losesText() const {
    // Looks at each cell but the upper left one, whose text a merge keeps.
    return grid.any(*selection, [&](int r, int c) {
      return (r != selection->topRow || c != selection->leftColumn) && !grid.at(r, c).text.empty();
    });
  }

 private:
  // Narrows a range to the first and last index that pass the test. From 0 to 4 with 1 and 3
  // passing, the result is 1 to 3, with 2 included. If none passes, the whole range comes back, so
  // callers never get an empty one.
  template <typename Test>
  static std::pair<int, int> ends(int first, int last, Test isTaken) {
    int from = first, to = last;
    while (from <= last && !isTaken(from)) ++from;
    while (to >= first && !isTaken(to)) --to;
    return from > last ? std::pair(first, last) : std::pair(from, to);
  }
  // For a part that owns no rows this gives the whole table, as ends does when nothing passes.
  std::pair<int, int> ownRows(int part) const {
    return ends(0, grid.rowCount() - 1, [&](int r) { return grid.row(r).part == part; });
  }

  // A step in reading order, or none where the table or the labels end.
  std::optional<KxCellRange> adjacent(bool isForward) const {
    const int step = isForward ? 1 : -1, columns = grid.columnCount();
    // Cells are numbered row by row. With 3 columns, row 1 and column 2 give 5, and a step forward
    // leads to 6, which is row 2, column 0.
    int at = selection->topRow * columns + selection->leftColumn;
    const int band = bandOf(fragment, selection->topRow);
    for (at += step; at >= 0 && at < grid.rowCount() * columns; at += step) {
      const int r = at / columns, c = at % columns;
      const KxCellRange block = grid.block(r, c);
      // A block is met in its top row alone. Going forward it counts at its left column, which
      // also skips the rest of the block where the step began. Going backward its right end comes
      // first, so any column will do.
      if (block.topRow != r || (isForward && block.leftColumn != c)) continue;
      // From repeated labels the next block must belong to the same band, or there is no step. The
      // part's own rows know no such limit.
      return band > 0 && bandOf(fragment, r) != band ? std::nullopt : std::optional(block);
    }
    return std::nullopt;
  }

  void moveVertically(bool isForward) {
    const KxCellRange block = grid.block(selection->topRow, selection->leftColumn);
    // Going forward, the step starts below the whole block, not below its first row: from a block
    // over rows 4 to 6 it leads to row 7.
    const int row = isForward ? block.bottomRow : selection->topRow, next = row + (isForward ? 1 : -1);
    // A block may end in the next fragment.
    const int band = std::max(bandOf(fragment, row), 0);
    // No row follows here. A selection over several columns shrinks to its first block, while one
    // within a single column stays as it is.
    if (next < 0 || next == grid.rowCount()) {
      // A block that reaches over a break stays where it was selected.
      if (selection->leftColumn < selection->rightColumn) select(block, fragment);
      return;
    }
    // Repeated labels aren't left by this step: the row is kept and its block is selected again.
    const bool stays = band > 0 && bandOf(fragment, next) != band;
    const int to = stays ? row : next;
    select(grid.block(to, selection->leftColumn), band == 0 ? grid.row(to).part : fragment);
  }

  // --- what is possible

  template <typename Test>
  bool anyBlock(Test test) const {
    // Just the first cell of a block is tested, so what the cells covered by it hold doesn't
    // count.
    return grid.any(*selection,
                    [&](int r, int c) { return grid.isFirstOfBlock(r, c) && test(grid.at(r, c)); });
  }
  bool isOneBlock() const { return grid.block(selection->topRow, selection->leftColumn) == *selection; }
  // Exists so that commands without a condition fit into the table of operations.
  bool isAlways() const { return true; }
  bool isAnyUnlocked() const {
    return anyBlock([](const PlainGrid::Cell& cell) { return !cell.isLocked; });
  }
  bool isOneUnlocked() const { return isOneBlock() && isAnyUnlocked(); }
  bool hasSeveralRows() const { return selection->topRow < selection->bottomRow; }
  bool hasSeveralColumns() const { return selection->leftColumn < selection->rightColumn; }
  bool canMerge() const { return !isOneBlock() && !isAnyLocked(); }
  // Some merged block must be there and none of them locked. Locked cells that aren't merged don't
  // matter.
  bool canUnmerge() const {
    return anyBlock([](const PlainGrid::Cell& cell) { return cell.block != 0; }) &&
           !anyBlock([](const PlainGrid::Cell& cell) { return cell.block != 0 && cell.isLocked; });
  }

  KxCellRange wholeRows() const {
    return {selection->topRow, 0, selection->bottomRow, grid.all().rightColumn};
  }
  KxCellRange wholeColumns() const {
    return {0, selection->leftColumn, grid.all().bottomRow, selection->rightColumn};
  }
  // Whether a link feeds cells of these lines and others.
  bool cutsLink(const KxCellRange& lines) const {
    // If the range around a linked cell reaches beyond the lines, the union grows and differs from
    // them. With a link over rows 1 to 3, row 2 alone would cut it, but rows 1 to 3 together would
    // not.
    return grid.any(lines, [&](int r, int c) {
      return unionCellRanges(lines, grid.around(r, c, &PlainGrid::Cell::link)) != lines;
    });
  }
  bool canDeleteRows() const {
    // At least one row has to remain, so with 3 rows at most 2 can go. deleteRows relies on this.
    return selection->bottomRow - selection->topRow + 1 < grid.rowCount() && !cutsLink(wholeRows());
  }
  bool canDeleteColumns() const {
    return selection->rightColumn - selection->leftColumn + 1 < grid.columnCount() &&
           !cutsLink(wholeColumns());
  }
  // No line comes between those that a link feeds.
  bool canInsertRow(bool isBefore) const {
    // The new row would come between the selection and this one. At the edge of the table there is
    // none, and nothing can be separated. With a link over rows 1 to 3 and row 2 selected, row 1
    // has the same link in the same column, so inserting before is refused.
    const int beside = isBefore ? selection->topRow - 1 : selection->bottomRow + 1;
    return beside < 0 || beside == grid.rowCount() || !grid.any(wholeRows(), [&](int r, int c) {
      return grid.at(r, c).link != 0 && grid.at(r, c).link == grid.at(beside, c).link;
    });
  }
  bool canInsertColumn(bool isBefore) const {
    // The same rule turned by a quarter: links are compared along each row with the column beside
    // the selection.
    const int beside = isBefore ? selection->leftColumn - 1 : selection->rightColumn + 1;
    return beside < 0 || beside == grid.columnCount() || !grid.any(wholeColumns(), [&](int r, int c) {
      return grid.at(r, c).link != 0 && grid.at(r, c).link == grid.at(r, beside).link;
    });
  }
  // Above means before in row numbers, unless the rows run up.
  bool canInsertAbove() const { return canInsertRow(!runsUp); }
  bool canInsertBelow() const { return canInsertRow(runsUp); }
  bool canInsertLeft() const { return canInsertColumn(true); }
  bool canInsertRight() const { return canInsertColumn(false); }
  // Asks the first cells of blocks, unlike holdsLink, which looks at covered cells too. The
  // toolbar button uses this one and the menu the other.
  bool isLinked() const {
    return anyBlock([](const PlainGrid::Cell& cell) { return cell.link != 0; });
  }

  // Also where it feeds what a merged block covers.
  bool holdsLink() const {
    return grid.any(*selection, [&](int r, int c) { return grid.at(r, c).link != 0; });
  }

  // --- and what it does

  template <typename Change>
  void forEachBlock(Change change) {
    // The search never succeeds, so it visits the whole selection and the change reaches each
    // block whose first cell lies there.
    grid.any(*selection, [&](int r, int c) {
      if (grid.isFirstOfBlock(r, c)) change(grid.at(r, c));
      return false;
    });
  }
  void insertAbove() { insertRows(!runsUp); }
  void insertBelow() { insertRows(runsUp); }
  void insertRows(bool isBefore) {
    KxCellRange range = *selection;
    // A single block brings one new row, even if it spans several; otherwise as many come as are
    // selected.
    const int count = isOneBlock() ? 1 : range.bottomRow - range.topRow + 1;
    isBefore ? grid.insertRows(range.topRow, range.topRow, count)
             : grid.insertRows(range.bottomRow + 1, range.bottomRow, count);
    // The selection follows the rows that were pushed on. With rows 2 and 3 selected and two
    // inserted before them, it becomes 4 to 5. Rows inserted after the selection don't move it.
    if (isBefore) range = {range.bottomRow + 1, range.leftColumn, range.bottomRow + count, range.rightColumn};
    select(range, fragment);
  }
  void insertLeft() { insertColumns(true); }
  void insertRight() { insertColumns(false); }
  void insertColumns(bool isBefore) {
    KxCellRange range = *selection;
    const int count = isOneBlock() ? 1 : range.rightColumn - range.leftColumn + 1;
    isBefore ? grid.insertColumns(range.leftColumn, range.leftColumn, count)
             : grid.insertColumns(range.rightColumn + 1, range.rightColumn, count);
    // As with rows: columns 1 and 2 with two new ones before them become 3 and 4.
    if (isBefore) range = {range.topRow, range.rightColumn + 1, range.bottomRow, range.rightColumn + count};
    select(range, fragment);
  }
  void deleteRows() {
    KxCellRange range = *selection;
    grid.eraseRows(range.topRow, range.bottomRow);
    // The selection keeps its row numbers and so takes the rows that moved up. If the last ones
    // went, it is pulled back: after deleting rows 3 and 4 of 5, the last row is 2 and the
    // selection becomes row 2.
    const int last = grid.rowCount() - 1;
    range.topRow = std::min(range.topRow, last);
    range.bottomRow = std::min(range.bottomRow, last);
    select(range, fragment);
  }
  void deleteColumns() {
    KxCellRange range = *selection;
    grid.eraseColumns(range.leftColumn, range.rightColumn);
    // canDeleteColumns has left at least one column, so this isn't negative.
    const int last = grid.columnCount() - 1;
    range.leftColumn = std::min(range.leftColumn, last);
    range.rightColumn = std::min(range.rightColumn, last);
    select(range, fragment);
  }
  void mergeAll() { grid.merge(*selection, CellMerge::All); }
  void unmerge() { grid.unmerge(*selection); }
  void lockContents() {
    grid.forEach(*selection, [](PlainGrid::Cell& cell) { cell.isLocked = true; });
  }
  void unlock() {
    grid.forEach(*selection, [](PlainGrid::Cell& cell) { cell.isLocked = false; });
  }
  // The file has lost its last line.
  void updateLink() {
    // A single row is never removed, so the grid doesn't become empty. The selection may have been
    // in the row that went, hence keepInside.
    if (grid.rowCount() > 1) grid.eraseRows(grid.rowCount() - 1, grid.rowCount() - 1);
    keepInside();
  }
};

inline std::span<const PlainTableEdit::Operation> PlainTableEdit::operations() {
  using Edit = PlainTableEdit;
  // Entries whose action is null must not be applied; they just say whether the button or command
  // is available. Updating a link stands here twice, because button and menu have different
  // conditions for it.
  static constexpr Operation kAll[] = {
      {TableTool::RowsAbove, TableCommand::InsertRowsAbove, &Edit::canInsertAbove, &Edit::insertAbove,
       L"Insert row(s) above"},
      {TableTool::RowsBelow, TableCommand::InsertRowsBelow, &Edit::canInsertBelow, &Edit::insertBelow,
       L"Insert row(s) below"},
      {TableTool::DeleteRows, TableCommand::DeleteRows, &Edit::canDeleteRows, &Edit::deleteRows,
       L"Delete row(s)"},
      {TableTool::ColumnsLeft, TableCommand::InsertColumnsLeft, &Edit::canInsertLeft, &Edit::insertLeft,
       L"Insert column(s) left"},
      {TableTool::ColumnsRight, TableCommand::InsertColumnsRight, &Edit::canInsertRight, &Edit::insertRight,
       L"Insert column(s) right"},
      {TableTool::DeleteColumns, TableCommand::DeleteColumns, &Edit::canDeleteColumns, &Edit::deleteColumns,
       L"Delete column(s)"},
      {TableTool::Unmerge, TableCommand::Unmerge, &Edit::canUnmerge, &Edit::unmerge, L"Unmerge cells"},
      {TableTool::UpdateLink, 0, &Edit::isLinked, &Edit::updateLink, L"Update data link"},
      {0, TableCommand::UpdateLink, &Edit::holdsLink, &Edit::updateLink, L"Update data link"},
      {0, TableCommand::MergeAll, &Edit::canMerge, &Edit::mergeAll, L"Merge cells"},
      {0, TableCommand::Unlock, &Edit::isAlways, &Edit::unlock, L"Edit Cell Lock"},
      {0, TableCommand::LockContent, &Edit::isAlways, &Edit::lockContents, L"Edit Cell Lock"},
      {0, TableCommand::DeleteAllContents, &Edit::isAnyUnlocked, &Edit::empty, L"Delete Cell Contents"},
      {TableTool::Merge, 0, &Edit::canMerge, nullptr},
      {TableTool::Block, TableCommand::InsertBlock, &Edit::isAnyUnlocked, nullptr},
      {TableTool::Field, 0, &Edit::isAnyUnlocked, nullptr},
      {TableTool::Formula, 0, &Edit::isAnyUnlocked, nullptr},
      {0, TableCommand::EditField, &Edit::isOneUnlocked, nullptr},
      {0, TableCommand::InsertSum, &Edit::isOneUnlocked, nullptr},
      {0, TableCommand::EditText, &Edit::isAnyUnlocked, nullptr},
      {0, TableCommand::Cut, &Edit::isAnyUnlocked, nullptr},
      {0, TableCommand::Copy, &Edit::isAlways, nullptr},
      {0, TableCommand::MatchCell, &Edit::isOneBlock, nullptr},
      {0, TableCommand::SizeColumnsEqually, &Edit::hasSeveralColumns, nullptr},
      {0, TableCommand::SizeRowsEqually, &Edit::hasSeveralRows, nullptr},
  };
  // The array is static, so the span stays valid after the call.
  return kAll;
}
