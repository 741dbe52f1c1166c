/*
 * Presses random keys in the cell editor of random tables and checks that it goes where a plain
 * search over a copy of the grid goes. CellKeys keeps the table and its PlainGrid alike, and
 * KeySearch finds the target of a key. The callback that supplies the keys also does the checking:
 * it compares the editor's place with at_, then picks a key and moves at_ ahead of the editor.
 * Once an edit is over, it starts another until the keys of this table are used up.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/table_service.h"
#include "kxdb/database.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/kxmd/tables/random_table.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"

namespace {

// The cells that keys lead to, found by looking through a plain grid.
class KeySearch {
 public:
  KeySearch(const PlainGrid& grid, bool runsUp, const CellPlace& from)
      : grid_(grid), runsUp_(runsUp), from_(from), block_(grid.block(from.row, from.column)) {}

  using Cell = std::optional<std::pair<int, int>>;

  // Empty when the key leads nowhere. Left and right act like shift+tab and tab, except that among
  // repeated label rows they stop at the first and the last cell.
  Cell target(std::wstring_view key) const {
    if (key == L"tab") return next();
    if (key == L"shift+tab") return previous();
    if (key == L"left")
      return isLabel(from_.row) && !isLabel(from_.row - 1) && from_.column == 0 ? Cell() : previous();
    if (key == L"right")
      return isLabel(from_.row) && !isLabel(block_.bottomRow + 1) &&
                     block_.rightColumn == grid_.columnCount() - 1
                 ? Cell()
                 : next();
    // Up raises the row number when rows run up. Down in a table that runs down compares false
    // with false and so gives 1 too. Enter goes the way of down.
    return vertical((key == L"up") == runsUp_ ? 1 : -1);
  }

  bool endsWithEnter() const {
    return runsUp_ ? block_.topRow == 0 : block_.bottomRow == grid_.rowCount() - 1;
  }

 private:
  bool isFree(int r, int c) const { return grid_.isFirstOfBlock(r, c) && !grid_.at(r, c).isLocked; }
  // Whether the fragment shows the row again that belongs to another one.
  bool isLabel(int r) const {
    // The row and the starting row must both be repeats of the same kind, top or bottom. The
    // bounds come first, since callers also ask about -1 and the row past the end.
    return r >= 0 && r < grid_.rowCount() && grid_.row(from_.row).part != from_.fragment &&
           grid_.row(r).part != from_.fragment && grid_.isShownIn(from_.fragment, r) &&
           grid_.row(r).isTopLabel == grid_.row(from_.row).isTopLabel;
  }

  Cell next() const {
    const KxCellRange all = grid_.all();
    if (block_.bottomRow == all.bottomRow && block_.rightColumn == all.rightColumn) return {};
    Cell found;
    grid_.any(all, [&](int r, int c) {
      // Pairs compare by row first, so what counts is reading order: after (1, 2) comes (1, 3),
      // then (2, 0).
      const bool isFound = std::pair(r, c) > std::pair(from_.row, from_.column) && isFree(r, c);
      if (isFound) found = {r, c};
      return isFound;
    });
    return found;
  }

  Cell previous() const {
    int r = block_.topRow, c = block_.leftColumn;
    do {
      if (--c < 0) {
        c = grid_.columnCount() - 1;
        if (--r < 0) return {};
      }
      // The walk goes on from the first cell of the block it hit. Stepping back into a block over
      // rows 0 and 1 from row 1 thus leads to row 0.
      const KxCellRange block = grid_.block(r, c);
      r = block.topRow;
      c = block.leftColumn;
    } while (grid_.at(r, c).isLocked);
    return Cell({r, c});
  }

  Cell vertical(int step) const {
    const bool isAmongLabels = isLabel(from_.row);
    for (KxCellRange block = block_;;) {
      const int r = step > 0 ? block.bottomRow + 1 : block.topRow - 1;
      if (r < 0 || r >= grid_.rowCount() || (isAmongLabels && !isLabel(r))) return {};
      // The column follows the block: passing a locked block over columns 1 and 2 from column 2
      // continues in column 1.
      block = grid_.block(r, block.leftColumn);
      if (!grid_.at(block.topRow, block.leftColumn).isLocked) return Cell({block.topRow, block.leftColumn});
    }
  }

  // Only referred to, so the grid must outlive the search. block_ is worked out once and doesn't
  // follow later changes of the grid.
  const PlainGrid& grid_;
  const bool runsUp_;
  const CellPlace from_;
  const KxCellRange block_;
};

class CellKeys : public InplaceTest {
 protected:
  int random(int count) { return randomBelow(engine_, count); }

  void makeTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    id_ = table->objectId();
    grid_ = makeRandomTable(engine_, *table);
    runsUp_ = table->flowDirection() == KxDbTable::kRowsRunUp;
    for (int r = 0; r < grid_.rowCount(); ++r)
      for (int c = 0; c < grid_.columnCount(); ++c) {
        grid_.at(r, c).isLocked = random(4) == 0;
        table->setCellState(r, c, grid_.at(r, c).isLocked);
      }
  }

  void start() {
    const KxCellRange all = grid_.all();
    const int r = random(all.bottomRow + 1), c = random(all.rightColumn + 1);
    const KxCellRange block = grid_.block(r, c);
    at_ = {block.topRow, block.leftColumn, random(grid_.partCount())};
    // The random fragment may not show this row, so the edit then starts in the part that the row
    // belongs to.
    if (!grid_.isShownIn(at_.fragment, at_.row)) at_.fragment = grid_.row(at_.row).part;
    host.tableService.editCell(id_, at_.row, at_.column, at_.fragment, 0, false, false, false);
  }

  // What the user presses next, while the grid follows.
  std::wstring nextKey() {
    const wchar_t* keys[] = {L"tab", L"tab", L"shift+tab", L"enter", L"left", L"right", L"up", L"down"};
    const std::wstring key = keys[random(std::size(keys))];
    const KeySearch search(grid_, runsUp_, at_);
    // Asked before the grid can grow below, since the last row decides it.
    isOver_ = key == L"enter" && search.endsWithEnter();
    auto target = search.target(key);
    if (!target && key == L"tab") {
      // Tab with no free cell after it makes the table grow. The new row takes over the data of
      // the last row, but its cells start from their defaults, and the edit goes to its first one.
      grid_.rows.push_back(grid_.rows.back());
      for (PlainGrid::Cell& cell : grid_.rows.back().cells) cell = {};
      target = {grid_.rowCount() - 1, 0};
    }
    if (target && !isOver_) std::tie(at_.row, at_.column) = *target;
    return L"!key " + key;
  }

  RandomNumbers engine_;
  PlainGrid grid_;
  bool runsUp_ = false;
  KxDbObjectId id_;
  CellPlace at_;
  bool isOver_ = false;
};

TEST_F(CellKeys, LeadWhereAPlainSearchLeads) {
  for (int i = 0; i < 60 && !HasFailure(); ++i) {
    makeTable();
    // No session is open at the first call, which is what the callback checks.
    isOver_ = true;
    int left = 25;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (!editor.session()) {
        EXPECT_TRUE(isOver_) << i;
        if (left == 0 || HasFailure()) return std::nullopt;
        start();
        isOver_ = false;
        return L"!wait 1";
      }
      const CellPlace now = editor.editedCell().place;
      EXPECT_TRUE(now.row == at_.row && now.column == at_.column)
          << i << ": " << now.row << " " << now.column << " for " << at_.row << " " << at_.column;
      EXPECT_TRUE(grid_.isShownIn(now.fragment, now.row));
      // The search doesn't foretell the fragment, so it is taken from the editor; the next search
      // depends on it.
      at_.fragment = now.fragment;
      if (left == 0 || HasFailure()) {
        isOver_ = true;
        // The next call then finds no session and, with no keys left, returns nullopt to end the
        // run.
        return L"!key esc";
      }
      --left;
      return nextKey();
    };
    host.commandLine.run();
    host.machine.user.more = nullptr;
    KxDbObjectPointer<KxDbTable>(id_, KxDb::kForWrite)->erase();
  }
}

}  // namespace
