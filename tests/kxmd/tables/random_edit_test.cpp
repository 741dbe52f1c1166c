#include "host/kxdb/drawing_state.h"
#include "platform/controls/tool_bar.h"
#include "tables/toolbar/toolbar_layout.h"
#include "tests/kxmd/tables/random_table.h"
#include "tests/kxmd/tables/table_edit_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Does what a user does to a table, and the same to a plain grid with a plain selection.
class RandomEdit : public TableEditTest {
 protected:
  int random(int count) { return randomBelow(engine_, count); }
  bool chance(int of) { return random(of) == 0; }

  void makeTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table_ = table->objectId();
    grid_ = makeRandomTable(engine_, *table);
    for (int r = 0; r < grid_.rowCount(); ++r) table->setRowHeight(r, 5 + random(5));
    for (int c = 0; c < grid_.columnCount(); ++c) table->setColumnWidth(c, 10 + random(20));
    table->setPosition({100, 250, 0});
    runsUp_ = table->flowDirection() == KxDbTable::kRowsRunUp;
    grid_.any(grid_.all(), [&](int r, int c) {
      if (grid_.isFirstOfBlock(r, c) && chance(2)) {
        grid_.at(r, c).text = text::format(L"%d", random(100));
        table->setValue(r, c, 0, grid_.at(r, c).text);
      }
      if (chance(5)) lock(*table, r, c);
      return false;
    });
    selection_.reset();
  }
  void lock(KxDbTable& table, int r, int c) {
    const KxCellRange block = grid_.block(r, c);
    grid_.forEach(block, [](PlainGrid::Cell& cell) { cell.isLocked = true; });
    for (int y = block.topRow; y <= block.bottomRow; ++y)
      for (int x = block.leftColumn; x <= block.rightColumn; ++x)
        table.setCellState(y, x, KxDb::kCellContentLocked);
  }

  // --- the plain selection

  struct Place {
    int row, column, fragment;
  };
  Place randomPlace() {
    Place place{random(grid_.rowCount()), random(grid_.columnCount()), random(grid_.partCount())};
    if (!grid_.isShownIn(place.fragment, place.row)) place.fragment = grid_.row(place.row).part;
    return place;
  }
  // Rows that a fragment shows together: its own ones, the labels above or those below.
  int bandOf(int fragment, int r) const {
    if (fragment >= grid_.partCount()) return -1;
    const PlainGrid::Row& row = grid_.row(r);
    if (row.part == fragment) return 0;
    if (row.isTopLabel && fragment > 0) return 1;
    return row.isBottomLabel && fragment < grid_.partCount() - 1 ? 2 : -1;
  }

  void select(const KxCellRange& range, int fragment) {
    selection_ = grid_.whole(range);
    fragment_ = bandOf(fragment, selection_->topRow) >= 0 ? fragment : grid_.row(selection_->topRow).part;
  }

  std::wstring framed() const {
    if (!selection_) return L"";
    const int band = bandOf(fragment_, selection_->topRow);
    int last = selection_->topRow;
    while (last < selection_->bottomRow && bandOf(fragment_, last + 1) == band) ++last;
    const auto name = [](int r, int c) {
      return text::format(L"%c%d", static_cast<wchar_t>(L'A' + c), r + 1);
    };
    const std::wstring from = name(selection_->topRow, selection_->leftColumn),
                       to = name(last, selection_->rightColumn);
    return from == to ? from : from + L":" + to;
  }

  // --- the user's steps, and what they mean

  // Whether the mouse reaches the drawing there, and not the toolbar above it.
  bool isFree(POINT at) const {
    ClientToScreen(drawing.view.viewWindow(), &at);
    return host.machine.windows.at(at) == drawing.view.viewWindow();
  }

  void click() {
    const Place place = randomPlace();
    const POINT at = pixelOf(table_, place.row, place.column, place.fragment);
    if (!isFree(at)) return;
    does({mouse(L"press", at), mouse(L"release", at)});
    select(grid_.block(place.row, place.column), place.fragment);
  }

  void drag() {
    const Place from = randomPlace();
    Place to = randomPlace();
    if (bandOf(from.fragment, from.row) != bandOf(from.fragment, to.row)) to.row = from.row;
    const POINT a = pixelOf(table_, from.row, from.column, from.fragment),
                b = pixelOf(table_, to.row, to.column, from.fragment);
    if (!isFree(a) || !isFree(b)) return;
    does({text::format(L"!drag %d %d %d %d", a.x, a.y, b.x, b.y)});
    select(unionCellRanges(grid_.block(from.row, from.column), grid_.block(to.row, to.column)),
           from.fragment);
  }

  // A step in reading order, or none where the table or the labels end.
  std::optional<KxCellRange> adjacent(bool isForward) const {
    const int step = isForward ? 1 : -1, columns = grid_.columnCount();
    int at = selection_->topRow * columns + selection_->leftColumn;
    const int band = bandOf(fragment_, selection_->topRow);
    for (at += step; at >= 0 && at < grid_.rowCount() * columns; at += step) {
      const int r = at / columns, c = at % columns;
      const KxCellRange block = grid_.block(r, c);
      if (block.topRow != r || (isForward && block.leftColumn != c)) continue;
      return band > 0 && bandOf(fragment_, r) != band ? std::nullopt : std::optional(block);
    }
    return std::nullopt;
  }

  void moveVertically(bool isForward) {
    const KxCellRange block = grid_.block(selection_->topRow, selection_->leftColumn);
    const int row = isForward ? block.bottomRow : selection_->topRow, next = row + (isForward ? 1 : -1);
    const int band = bandOf(fragment_, row);
    const bool isAtEdge = next < 0 || next == grid_.rowCount();
    if (isAtEdge && selection_->leftColumn == selection_->rightColumn) return;
    const bool stays = isAtEdge || (band > 0 && bandOf(fragment_, next) != band);
    const int to = stays ? row : next;
    select(grid_.block(to, selection_->leftColumn), band == 0 ? grid_.row(to).part : fragment_);
  }

  // From a fragment's own rows the selection goes to where the row belongs.
  void goTo(const KxCellRange& block, int band) {
    select(block, band == 0 ? grid_.row(block.topRow).part : fragment_);
  }

  void pressKey() {
    const wchar_t* keys[] = {L"tab",  L"shift+tab", L"left", L"right",  L"up",
                             L"down", L"home",      L"end",  L"pageup", L"pagedown"};
    const std::wstring key = keys[random(std::size(keys))];
    does({L"!key " + key});
    if (!selection_) return;
    const int band = bandOf(fragment_, selection_->topRow);
    const KxCellRange all = grid_.all();
    if (key == L"up" || key == L"down") return moveVertically((key == L"down") != runsUp_);
    if (key == L"home" || key == L"end")
      return select(grid_.block(selection_->topRow, key == L"home" ? 0 : all.rightColumn), fragment_);
    if (key == L"pageup" || key == L"pagedown")
      return select(grid_.block(key == L"pageup" ? 0 : all.bottomRow, selection_->leftColumn), fragment_);
    const auto next = adjacent(key == L"tab" || key == L"right");
    goTo(next.value_or(grid_.block(selection_->topRow, selection_->leftColumn)), band);
  }

  void type() {
    if (!selection_) return;
    PlainGrid::Cell& cell = grid_.at(selection_->topRow, selection_->leftColumn);
    if (cell.isLocked) return does({L"!type x"});
    const std::wstring text = text::format(L"t%d", random(100));
    does({L"!type " + text, L"!key ctrl+enter"});
    cell.text = text;
    selection_.reset();
  }

  void escape() {
    does({L"!key esc"});
    selection_.reset();
  }

  void empty() {
    does({L"!key delete"});
    if (!selection_) return;
    grid_.any(*selection_, [&](int r, int c) {
      if (grid_.isFirstOfBlock(r, c) && !grid_.at(r, c).isLocked) grid_.at(r, c).text.clear();
      return false;
    });
  }

  void takeBack() {
    undo();
    if (!earlier_.empty()) {
      grid_ = earlier_.back();
      earlier_.pop_back();
    }
    keepSelection();
  }

  // A command ends an edit unless the user has opened a menu in it. What was selected may be gone.
  void keepSelection() {
    if (!editor().isEditing()) selection_.reset();
    if (!selection_) return;
    const KxCellRange all = grid_.all();
    if (selection_->bottomRow <= all.bottomRow && selection_->rightColumn <= all.rightColumn)
      return select(*selection_, fragment_);
    int row = all.bottomRow;
    while (row > 0 && grid_.at(row, 0).text.empty()) --row;
    select({row, 0, row, 0}, fragment_);
  }

  // --- operations on the selected cells, by their buttons and their entries in the menu

  struct Operation {
    int button, command;
    bool (RandomEdit::*isPossible)() const;
    void (RandomEdit::*apply)();
  };

  bool isOneBlock() const { return grid_.block(selection_->topRow, selection_->leftColumn) == *selection_; }
  bool isAlways() const { return true; }
  bool canDeleteRows() const { return selection_->bottomRow - selection_->topRow + 1 < grid_.rowCount(); }
  bool canDeleteColumns() const {
    return selection_->rightColumn - selection_->leftColumn + 1 < grid_.columnCount();
  }
  bool hasLocked(bool mergedOnly) const {
    return grid_.any(*selection_, [&](int r, int c) {
      return grid_.isFirstOfBlock(r, c) && grid_.at(r, c).isLocked &&
             (!mergedOnly || grid_.at(r, c).block != 0);
    });
  }
  bool canMerge() const { return !isOneBlock() && !hasLocked(false); }
  bool canUnmerge() const {
    return !hasLocked(true) &&
           grid_.any(*selection_, [&](int r, int c) { return grid_.at(r, c).block != 0; });
  }

  void insertAbove() { insertRows(!runsUp_); }
  void insertBelow() { insertRows(runsUp_); }
  void insertRows(bool isBefore) {
    KxCellRange range = *selection_;
    const int count = isOneBlock() ? 1 : range.bottomRow - range.topRow + 1;
    isBefore ? grid_.insertRows(range.topRow, range.topRow, count)
             : grid_.insertRows(range.bottomRow + 1, range.bottomRow, count);
    if (isBefore) range = {range.bottomRow + 1, range.leftColumn, range.bottomRow + count, range.rightColumn};
    select(range, fragment_);
  }
  void insertLeft() { insertColumns(true); }
  void insertRight() { insertColumns(false); }
  void insertColumns(bool isBefore) {
    KxCellRange range = *selection_;
    const int count = isOneBlock() ? 1 : range.rightColumn - range.leftColumn + 1;
    isBefore ? grid_.insertColumns(range.leftColumn, range.leftColumn, count)
             : grid_.insertColumns(range.rightColumn + 1, range.rightColumn, count);
    if (isBefore) range = {range.topRow, range.rightColumn + 1, range.bottomRow, range.rightColumn + count};
    select(range, fragment_);
  }
  void deleteRows() {
    KxCellRange range = *selection_;
    grid_.eraseRows(range.topRow, range.bottomRow);
    const int last = grid_.rowCount() - 1;
    range.topRow = std::min(range.topRow, last);
    range.bottomRow = std::min(range.bottomRow, last);
    select(range, fragment_);
  }
  void deleteColumns() {
    KxCellRange range = *selection_;
    grid_.eraseColumns(range.leftColumn, range.rightColumn);
    const int last = grid_.columnCount() - 1;
    range.leftColumn = std::min(range.leftColumn, last);
    range.rightColumn = std::min(range.rightColumn, last);
    select(range, fragment_);
  }
  void mergeAll() { grid_.merge(*selection_, CellMerge::All); }
  void unmerge() { grid_.unmerge(*selection_); }
  void lockContents() { setLocked(true); }
  void unlock() { setLocked(false); }
  void setLocked(bool isLocked) {
    grid_.any(*selection_, [&](int r, int c) {
      if (grid_.isFirstOfBlock(r, c)) grid_.at(r, c).isLocked = isLocked;
      return false;
    });
  }

  static const std::vector<Operation>& operations() {
    static const std::vector<Operation> all = {
        {TableTool::RowsAbove, 65244, &RandomEdit::isAlways, &RandomEdit::insertAbove},
        {TableTool::RowsBelow, 65245, &RandomEdit::isAlways, &RandomEdit::insertBelow},
        {TableTool::DeleteRows, 65246, &RandomEdit::canDeleteRows, &RandomEdit::deleteRows},
        {TableTool::ColumnsLeft, 65240, &RandomEdit::isAlways, &RandomEdit::insertLeft},
        {TableTool::ColumnsRight, 65241, &RandomEdit::isAlways, &RandomEdit::insertRight},
        {TableTool::DeleteColumns, 65242, &RandomEdit::canDeleteColumns, &RandomEdit::deleteColumns},
        {TableTool::Unmerge, 65204, &RandomEdit::canUnmerge, &RandomEdit::unmerge},
        {0, 65201, &RandomEdit::canMerge, &RandomEdit::mergeAll},
        {0, 65214, &RandomEdit::isAlways, &RandomEdit::unlock},
        {0, 65215, &RandomEdit::isAlways, &RandomEdit::lockContents},
    };
    return all;
  }

  void operate() {
    if (!selection_) return;
    const Operation& operation =
        operations()[static_cast<std::size_t>(random(static_cast<int>(operations().size())))];
    if (!(this->*operation.isPossible)() || grid_.rowCount() > 10 || grid_.columnCount() > 7) return;
    std::vector<std::wstring> steps;
    const POINT at = pixelOf(table_, selection_->topRow, selection_->leftColumn, fragment_);
    if (operation.button && chance(2))
      steps = {text::format(L"!click %d", operation.button)};
    else if (isFree(at))
      steps = {mouse(L"rpress", at), text::format(L"!click %d", operation.command)};
    else
      return;
    const bool losesText = grid_.any(*selection_, [&](int r, int c) {
      return (r != selection_->topRow || c != selection_->leftColumn) && !grid_.at(r, c).text.empty();
    });
    if (operation.command == 65201 && losesText) steps.push_back(L"!click yes");
    does(steps);
    (this->*operation.apply)();
  }

  void step() {
    const std::pair<int, void (RandomEdit::*)()> kinds[] = {
        {6, &RandomEdit::click},  {4, &RandomEdit::drag},     {8, &RandomEdit::pressKey},
        {2, &RandomEdit::type},   {1, &RandomEdit::empty},    {8, &RandomEdit::operate},
        {1, &RandomEdit::escape}, {2, &RandomEdit::takeBack},
    };
    int kind = random(32);
    const auto* chosen = kinds;
    while (kind >= chosen->first) kind -= chosen++->first;
    const PlainGrid before = grid_;
    const std::size_t done = journal().done();
    (this->*chosen->second)();
    if (journal().done() > done) earlier_.push_back(before);
  }

  // --- what has to be so after each of them

  void compare() {
    const KxDbObjectPointer<KxDbTable> table(table_);
    ASSERT_EQ(table->numRows(), grid_.rowCount());
    ASSERT_EQ(table->numColumns(), grid_.columnCount());
    grid_.any(grid_.all(), [&](int r, int c) {
      if (!grid_.isFirstOfBlock(r, c)) return false;
      EXPECT_EQ(std::wstring(table->textString(r, c).view()), grid_.at(r, c).text) << r << " " << c;
      EXPECT_EQ((table->cellState(r, c) & 1) != 0, grid_.at(r, c).isLocked) << r << " " << c;
      EXPECT_TRUE(blockAt(*table, r, c) == grid_.block(r, c)) << r << " " << c;
      return HasFailure();
    });
    const TableBreaks breaks(*table);
    ASSERT_EQ(breaks.count(), grid_.partCount());
    for (int r = 0; r < grid_.rowCount(); ++r)
      EXPECT_TRUE(breaks.fragments[grid_.row(r).part].contains(r)) << r;
    EXPECT_EQ(selected(), framed());
    EXPECT_EQ(editor().isEditing(), selection_.has_value());
    if (selection_ && editor().toolbarWindow()) compareButtons();
  }

  void compareButtons() {
    ToolBar& bar = controlBehind<ToolBar>(editor().toolbarWindow()->GetDlgItem(TableTool::Bar)->m_hWnd);
    for (const Operation& operation : operations())
      if (operation.button) {
        const bool isEnabled = bar.find(static_cast<UINT>(operation.button))->fsState & TBSTATE_ENABLED;
        EXPECT_EQ(isEnabled, (this->*operation.isPossible)()) << operation.button;
      }
  }

  Journal& journal() const { return drawing.database->state().journal; }

  KxDbObjectId table_;
  PlainGrid grid_;
  bool runsUp_ = false;
  std::optional<KxCellRange> selection_;
  int fragment_ = 0;
  std::vector<PlainGrid> earlier_;
  RandomNumbers engine_;
};

TEST_F(RandomEdit, IsThatOfAPlainGrid) {
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    makeTable();
    journal().discard();
    earlier_.clear();
    for (int j = 0; j < 50 && !HasFailure(); ++j) {
      const std::wstring before = framed();
      step();
      compare();
      if (HasFailure())
        ADD_FAILURE() << "in step " << j << " of table " << i << ": " << text::toUtf8(before) << " and then "
                      << text::toUtf8(lastSteps) << ", " << grid_.rowCount() << " rows, fragment "
                      << fragment_ << " of " << grid_.partCount();
    }
    escape();
    KxDbObjectPointer<KxDbTable>(table_, KxDb::kForWrite)->erase();
  }
}

}  // namespace
