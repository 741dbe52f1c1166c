/*
 * Drives the table editor with random clicks, drags, keys, buttons and menu commands, and does the
 * same to a plain grid with a plain selection. Each step sends its input through does() and
 * changes edit_ by its own simple rules, after which compare() holds the table, the selection and
 * the toolbar against edit_. Whole grids are kept for undo and redo, and these lists have to move
 * in step with the journal. The first difference ends the test with a report of the step that led
 * to it.
 */
#include "access/clipboard_access.h"
#include "host/kxcore/table_service.h"
#include "host/view/drawing_view.h"
#include "kxdb/data_link.h"
#include "kxdb/layer.h"
#include "platform/controls/tool_bar.h"
#include "platform/machine/transcript.h"
#include "platform/strings/utf16_bytes.h"
#include "tables/editor/command_numbers.h"
#include "tests/kxmd/tables/plain_edit.h"
#include "tests/kxmd/tables/random_table.h"
#include "tests/kxmd/tables/table_edit_test.h"
#include "tests/support/random_numbers.h"
#include "win/clipboard_formats.h"

namespace {

// Does what a user does to a table, and the same to a plain grid with a plain selection.
class RandomEdit : public TableEditTest {
 protected:
  RandomEdit() {
    does({L"-layer make Parts", L""});
    // One link serves all tables; makeTable() ties cells to it by its id.
    const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
    drawing.database->addKxDbObject(link.get());
    link_ = link->objectId();
    // The file of the link loses a line each time that the user asks for its changes.
    host.tableService.operations[7] = [](KxDbObjectId id, const KxCellRange&) {
      // A table with a single row stays as it is, so that it never runs out of rows.
      const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
      if (table && table->numRows() > 1) table->deleteRows(table->numRows() - 1, 1);
    };
  }

  int random(int count) { return randomBelow(engine_, count); }
  // True once in so many times: chance(3) in about a third of the calls.
  bool chance(int of) { return random(of) == 0; }
  template <typename All>
  const auto& oneOf(const All& all) {
    // A reference into the container, which must not be empty and has to outlive it.
    return *(std::begin(all) + random(static_cast<int>(std::size(all))));
  }

  void makeTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table_ = table->objectId();
    // A fresh edit also drops the selection and the fragment of the table before.
    edit_ = {};
    hasOpenedMenu_ = false;
    edit_.grid = makeRandomTable(engine_, *table);
    edit_.runsUp = table->flowDirection() == KxDbTable::kRowsRunUp;
    PlainGrid& grid = edit_.grid;
    // Rows are 6 to 10 high and columns 10 to 29 wide.
    for (int r = 0; r < grid.rowCount(); ++r) table->setRowHeight(r, 6 + random(5));
    for (int c = 0; c < grid.columnCount(); ++c) table->setColumnWidth(c, 10 + random(20));
    table->setPosition({100, 250, 0});
    // One table in three is turned, with a slope from -0.4 to 0.4, so that places on it cannot be
    // found by rows and columns alone.
    if (chance(3)) table->setDirection(KxGeVector3d{1, random(9) / 10.0 - 0.4, 0}.normal());
    table->setLayer(drawing.database->clayer());
    grid.any(grid.all(), [&](int r, int c) {
      if (grid.isFirstOfBlock(r, c) && chance(2)) {
        grid.at(r, c).text = text::format(L"%d", random(100));
        table->setValue(r, c, 0, grid.at(r, c).text);
      }
      // Drawn for each cell but locking its whole block, so larger blocks are locked more often.
      if (chance(5)) lock(*table, r, c);
      return false;
    });
    if (!chance(3)) return;
    // Widened to whole blocks, so that the link does not end inside one.
    const KxCellRange linked = grid.whole(randomRange(engine_, grid));
    table->setDataLink(linked, link_, true);
    // As a number, true is 1, which is enough for the one link of a table. Linked cells count as
    // locked.
    grid.forEach(linked, [](PlainGrid::Cell& cell) { cell.link = cell.isLocked = true; });
  }
  void lock(KxDbTable& table, int r, int c) {
    // Every cell of the block gets the lock, in the grid and in the table, so it does not matter
    // which one is asked.
    const KxCellRange block = edit_.grid.block(r, c);
    edit_.grid.forEach(block, [](PlainGrid::Cell& cell) { cell.isLocked = true; });
    for (int y = block.topRow; y <= block.bottomRow; ++y)
      for (int x = block.leftColumn; x <= block.rightColumn; ++x)
        table.setCellState(y, x, KxDb::kCellContentLocked);
  }

  // --- the user's steps, and what they mean

  struct Place {
    // Label rows are shown in several fragments, so row and column alone do not give one pixel.
    int row, column, fragment;
  };
  Place randomPlace() {
    const PlainGrid& grid = edit_.grid;
    Place place{random(grid.rowCount()), random(grid.columnCount()), random(grid.partCount())};
    // The row's own part shows it in any case.
    if (!grid.isShownIn(place.fragment, place.row)) place.fragment = grid.row(place.row).part;
    return place;
  }
  POINT pixelOfCell(const Place& place) const {
    return pixelOf(table_, place.row, place.column, place.fragment);
  }
  // Whether the mouse reaches the drawing there, and not the toolbar above it.
  bool isFree(POINT at) const {
    // Changes only the copy in the parameter; the caller goes on with client coordinates.
    ClientToScreen(drawing.view.viewWindow(), &at);
    return host.machine.windows.at(at) == drawing.view.viewWindow();
  }

  void click() {
    const Place place = randomPlace();
    const POINT at = pixelOfCell(place);
    if (!isFree(at)) return;
    does({mouse(L"press", at), mouse(L"release", at)});
    // A click on any cell of a block selects all of it.
    edit_.select(edit_.grid.block(place.row, place.column), place.fragment);
  }

  void drag() {
    const Place from = randomPlace();
    Place to = randomPlace();
    to.fragment = from.fragment;
    // A drag stays within one band of one fragment; otherwise it keeps its row and only the column
    // changes.
    if (edit_.bandOf(from.fragment, from.row) != edit_.bandOf(from.fragment, to.row)) to.row = from.row;
    const POINT a = pixelOfCell(from), b = pixelOfCell(to);
    if (!isFree(a) || !isFree(b)) return;
    does({text::format(L"!drag %d %d %d %d", a.x, a.y, b.x, b.y)});
    // The union is the same in whichever direction the mouse went.
    edit_.select(
        unionCellRanges(edit_.grid.block(from.row, from.column), edit_.grid.block(to.row, to.column)),
        from.fragment);
  }

  // Esc takes back a drag, and the cells that were selected before stay so.
  void cancelDrag() {
    const POINT at = pixelOfCell(randomPlace());
    if (isFree(at)) does({mouse(L"press", at), L"!esc", mouse(L"release", at)});
  }

  // On a row's number, a column's letter, or the corner between them.
  void clickHeader() {
    // The headers are clicked only while something is selected, as their places come from the
    // overlay.
    const KxGiTableOverlay* overlay = edit_.selection ? drawing.view.surface.overlayOf(table_) : nullptr;
    if (!overlay) return;
    const int part = random(edit_.grid.partCount()), kind = random(3);
    // The numbers of all fragments stand in one list. With 4 and 3 rows shown, the second row of
    // fragment 1 is at 4 + 1 = 5.
    std::size_t number = 0;
    for (int i = 0; i < part; ++i)
      number += static_cast<std::size_t>(overlay->rowCounts[static_cast<std::size_t>(i)]);
    const int column = random(edit_.grid.columnCount()), row = random(edit_.grid.rowCount());
    if (!edit_.grid.isShownIn(part, row)) return;
    // Adds one for each row above that this fragment shows, repeated labels included.
    for (int r = 0; r < row; ++r) number += edit_.grid.isShownIn(part, r);
    // Every fragment repeats all letters: with 5 columns, column 2 of fragment 1 is at 7.
    const auto letter = static_cast<std::size_t>(part * edit_.grid.columnCount() + column);
    const auto middle = [](const KxGiTableOverlay::Indicator& box) {
      return box.corners[0] + (box.corners[3] - box.corners[0]) * 0.5;
    };
    const KxGePoint3d rowAt = middle(overlay->rowIndicators[number]),
                      columnAt = middle(overlay->columnIndicators[letter]);
    const KxGeVector3d down =
        (overlay->rowIndicators[0].corners[2] - overlay->rowIndicators[0].corners[0]).normal();
    // Goes from the row's number along the side of the table until level with the letters, which
    // also works when the table is turned. From (0,-30), with a letter at (50,0) and down as
    // (0,-1), the product is -30 and the corner (0,0).
    const KxGePoint3d corner = rowAt + down * (columnAt - rowAt).dotProduct(down);
    const POINT at = toPixel(kind == 0 ? rowAt : kind == 1 ? columnAt : corner);
    if (!isFree(at)) return;
    does({mouse(L"press", at), mouse(L"release", at)});
    if (kind == 0) edit_.selectRow(row, part);
    if (kind == 1) edit_.selectColumn(column, part);
    if (kind == 2) edit_.selectFragment(part);
  }

  void pressKey() {
    constexpr const wchar_t* kKeys[] = {L"tab",  L"shift+tab", L"left", L"right",  L"up",
                                        L"down", L"home",      L"end",  L"pageup", L"pagedown"};
    const std::wstring key = oneOf(kKeys);
    does({L"!key " + key});
    // Without a selection the key is still sent, and compare() then expects no change.
    if (edit_.selection) edit_.press(key);
  }

  void type() {
    if (!edit_.selection) return;
    // Typing goes into the first cell of the selection, however large that is.
    PlainGrid::Cell& cell = edit_.grid.at(edit_.selection->topRow, edit_.selection->leftColumn);
    // Nothing may change here, and the selection stays.
    if (cell.isLocked || edit_.grid.isOnLockedLayer) return does({L"!type x"});
    // Typed texts begin with t, pasted ones with p, and those of a new table are bare numbers, so
    // a failure shows where a text came from.
    cell.text = text::format(L"t%d", random(100));
    does({L"!type " + cell.text, L"!key ctrl+enter"});
    edit_.selection.reset();
  }

  void escape() {
    does({L"!key esc"});
    edit_.selection.reset();
  }

  void empty() {
    does({L"!key delete"});
    if (edit_.selection && !edit_.grid.isOnLockedLayer) edit_.empty();
  }

  void cut() {
    // For the grid, cutting is the same as emptying; what lands on the clipboard is not compared.
    does({L"!key ctrl+x"});
    if (edit_.selection && !edit_.grid.isOnLockedLayer) edit_.empty();
  }

  // A text from another program goes into all selected cells, or into none when one of them is locked.
  void paste() {
    if (!edit_.selection) return;
    const std::wstring copied = text::format(L"p%d", random(100));
    {
      // The inner block ends the access before ctrl+v is sent, as Windows lets only one window at
      // a time have the clipboard open.
      const ClipboardAccess clipboard(drawing.view.viewWindow());
      EmptyClipboard();
      const std::string bytes = text::toUtf16Bytes(copied);
      clipboard.write(CF_UNICODETEXT, {bytes.begin(), bytes.end()});
    }
    std::vector<std::wstring> steps{L"!key ctrl+v"};
    const bool isPossible = !edit_.grid.isOnLockedLayer && !edit_.isAnyLocked();
    // A locked cell brings up a message that has to be closed; a locked layer does not, and the
    // extra click would be left over.
    if (!isPossible && !edit_.grid.isOnLockedLayer) steps.push_back(L"!click ok");
    does(steps);
    if (isPossible) edit_.fill(copied);
  }

  void operate() {
    // Larger tables get no more operations, which keeps them from growing on and on.
    if (!edit_.selection || edit_.grid.rowCount() > 10 || edit_.grid.columnCount() > 7) return;
    const PlainTableEdit::Operation& operation = oneOf(PlainTableEdit::operations());
    // Operations without apply are not carried out; for them the menu is only opened and compared.
    const bool isDone = operation.apply && (edit_.*operation.isPossible)();
    std::vector<std::wstring> steps;
    const POINT at = pixelOfCell({edit_.selection->topRow, edit_.selection->leftColumn, edit_.fragment});
    if (operation.button && operation.apply && (!operation.command || chance(2))) {
      steps = {text::format(L"!click %d", operation.button)};
      // A greyed button is not clicked; compareButtons() checks its state.
      if (!isDone) return;
    } else if (isFree(at)) {
      // An operation that is not possible still opens the menu, which Esc then closes.
      steps = {mouse(L"rpress", at), isDone ? text::format(L"!click %d", operation.command) : L"!esc"};
    } else {
      return;
    }
    const bool isChange = isDone && !edit_.grid.isOnLockedLayer;
    // Merging asks first when texts would be lost.
    if (isChange && operation.command == TableCommand::MergeAll && edit_.losesText())
      steps.push_back(L"!click yes");
    // Marks where the transcript ends now, so that compareMenu() finds the menu of this step and
    // not an older one.
    const std::size_t shown = host.machine.transcript.entries().size();
    const std::size_t done = journal().done();
    // The menu offers what was possible before the operation, so it is compared with this copy.
    const PlainTableEdit before = edit_;
    does(steps);
    if (steps.size() > 1) compareMenu(before, shown);
    hasOpenedMenu_ |= steps.size() > 1;
    if (!isChange) return;
    (edit_.*operation.apply)();
    // An operation that came to nothing may leave no entry, and the last label would then belong
    // to an earlier step.
    if (journal().done() > done) {
      EXPECT_EQ(journal().steps().back().label, operation.label);
    }
  }

  void undo() {
    if (earlier_.empty()) return;
    // The grid carries its layer flag along, so undoing a layer command restores that as well.
    later_.push_back(std::exchange(edit_.grid, earlier_.back()));
    earlier_.pop_back();
    // Named with its class, since the plain name would call this method again.
    TableEditTest::undo();
    // The selection is not part of what is undone, but the table may now be smaller than it.
    if (edit_.selection) edit_.keepInside();
  }
  void redo() {
    if (later_.empty()) return;
    // The mirror of undo(): the present grid goes to earlier_ and the last undone one comes back.
    earlier_.push_back(std::exchange(edit_.grid, later_.back()));
    later_.pop_back();
    journal().redo();
    does({L"!wait 1"});
    if (edit_.selection) edit_.keepInside();
  }

  // Commands that the user types while cells are selected. They end an edit in which he has opened no menu.
  void typeCommand() {
    PlainGrid& grid = edit_.grid;
    if (chance(2)) {
      grid.isOnLockedLayer = !grid.isOnLockedLayer;
      does({grid.isOnLockedLayer ? L"-layer lock Parts" : L"-layer unlock Parts", L""});
    } else {
      // Does not touch the table, so the grid stays the same even if the journal gets an entry.
      does({L"circle 0,0 1"});
    }
    if (!hasOpenedMenu_) edit_.selection.reset();
  }

  void step() {
    // The weights add up to 38, the number drawn from below. Both have to change together, or the
    // search runs past the end or never reaches the last kinds.
    constexpr std::pair<int, void (RandomEdit::*)()> kKinds[] = {
        {6, &RandomEdit::click},       {4, &RandomEdit::drag},   {8, &RandomEdit::pressKey},
        {2, &RandomEdit::type},        {1, &RandomEdit::empty},  {9, &RandomEdit::operate},
        {3, &RandomEdit::clickHeader}, {1, &RandomEdit::escape}, {1, &RandomEdit::typeCommand},
        {1, &RandomEdit::cancelDrag},  {1, &RandomEdit::cut},    {1, &RandomEdit::paste},
    };
    // Undo and redo move the grids between the lists themselves, so they must not reach the
    // recording below.
    if (const int way = random(12); way < 2) return way == 0 ? undo() : redo();
    // Each weight is taken off until the rest fits: 12 becomes 6, then 2, which is below 8 and
    // means pressKey.
    int kind = random(38);
    const auto* chosen = kKinds;
    while (kind >= chosen->first) kind -= chosen++->first;
    const PlainGrid before = edit_.grid;
    const std::size_t done = journal().done();
    (this->*chosen->second)();
    // One step may make one entry at most, as only one grid is kept for it.
    ASSERT_LE(journal().done(), done + 1);
    // The edit ends with the selection, and so does the memory of its menu.
    hasOpenedMenu_ = hasOpenedMenu_ && edit_.selection;
    if (journal().done() == done) return;
    // An entry in the journal means one more grid to go back to, and whatever was undone can no
    // longer be redone.
    earlier_.push_back(before);
    later_.clear();
  }

  // --- what has to be so after each of them

  void compare() {
    const PlainGrid& grid = edit_.grid;
    const KxDbObjectPointer<KxDbTable> table(table_);
    ASSERT_EQ(table->numRows(), grid.rowCount());
    ASSERT_EQ(table->numColumns(), grid.columnCount());
    grid.any(grid.all(), [&](int r, int c) {
      // The first cell speaks for its block, whose extent is compared below.
      if (!grid.isFirstOfBlock(r, c)) return false;
      EXPECT_EQ(std::wstring(table->textString(r, c).view()), grid.at(r, c).text) << r << " " << c;
      EXPECT_EQ((table->cellState(r, c) & 1) != 0, grid.at(r, c).isLocked) << r << " " << c;
      EXPECT_EQ(table->isLinked(r, c), grid.at(r, c).link != 0) << r << " " << c;
      EXPECT_TRUE(blockAt(*table, r, c) == grid.block(r, c)) << r << " " << c;
      // Stops at the first wrong cell.
      return HasFailure();
    });
    const TableBreaks breaks(*table);
    // Checked first, because the loop below uses the parts as indexes.
    ASSERT_EQ(breaks.count(), grid.partCount());
    for (int r = 0; r < grid.rowCount(); ++r)
      EXPECT_TRUE(breaks.fragments[grid.row(r).part].contains(r)) << r;
    EXPECT_EQ(selected(), edit_.framed());
    EXPECT_EQ(editor().isEditing(), edit_.selection.has_value());
    if (edit_.selection && editor().toolbarWindow()) compareButtons();
  }

  void compareButtons() {
    ToolBar& bar = controlBehind<ToolBar>(editor().toolbarWindow()->GetDlgItem(TableTool::Bar)->m_hWnd);
    // Looks at all buttons and not just the one last used, so a state that was not brought up to
    // date shows at once.
    for (const PlainTableEdit::Operation& operation : PlainTableEdit::operations())
      if (operation.button) {
        const bool isEnabled = bar.find(static_cast<UINT>(operation.button))->fsState & TBSTATE_ENABLED;
        EXPECT_EQ(isEnabled, (edit_.*operation.isPossible)()) << operation.button;
      }
  }

  // The menu was shown after so many entries of the transcript.
  void compareMenu(const PlainTableEdit& edit, std::size_t shown) {
    // Skips ahead to the first dialog since the mark, which is the menu.
    const auto& entries = host.machine.transcript.entries();
    while (shown < entries.size() && entries[shown].channel != Channel::Dialog) ++shown;
    ASSERT_LT(shown, entries.size());
    std::map<int, bool> items;
    // The largest value stands for no greyed submenu, so the comparison of indents needs no extra
    // case.
    std::size_t greyedFrom = std::wstring::npos;  // what stands further in belongs to a greyed submenu
    std::wistringstream lines(entries[shown].text);
    for (std::wstring line; std::getline(lines, line);) {
      const std::size_t indent = line.find_first_not_of(L' ');
      // A line no deeper than the greyed one is outside its submenu again.
      if (indent <= greyedFrom) greyedFrom = std::wstring::npos;
      const bool isGreyed = line.find(L" (disabled)") != std::wstring::npos;
      // A greyed line ending in a colon opens a submenu. If it is indented by 2, a command
      // indented by 4 below it counts as not offered, even without a mark of its own.
      if (greyedFrom == std::wstring::npos && isGreyed && line.back() == L':') greyedFrom = indent;
      // Commands begin with their number, at which stoi stops reading; blank lines and titles fall
      // out here.
      if (indent < line.size() && iswdigit(static_cast<wint_t>(line[indent])))
        items[std::stoi(line.substr(indent))] = !isGreyed && greyedFrom == std::wstring::npos;
    }
    for (const PlainTableEdit::Operation& operation : PlainTableEdit::operations())
      if (operation.command) {
        // A command that the menu does not list is added as false and so counts as not offered.
        const bool isOffered = items[operation.command];
        EXPECT_EQ(isOffered, (edit.*operation.isPossible)()) << operation.command << " in\n"
                                                             << text::toUtf8(entries[shown].text);
      }
  }

  Journal& journal() const { return drawing.database->state().journal; }

  KxDbObjectId table_, link_;
  PlainTableEdit edit_;
  // The newest grid is at the back of each list.
  std::vector<PlainGrid> earlier_, later_;
  bool hasOpenedMenu_ = false;  // in this edit
  RandomNumbers engine_;
};

TEST_F(RandomEdit, IsThatOfAPlainGrid) {
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    makeTable();
    // Making the table must not be undoable: the journal and both lists start out empty together.
    journal().discard();
    earlier_.clear();
    later_.clear();
    for (int j = 0; j < 50 && !HasFailure(); ++j) {
      // Kept for the report, as the step may change the selection.
      const std::wstring before = edit_.framed();
      lastSteps.clear();
      step();
      compare();
      if (HasFailure())
        ADD_FAILURE() << "in step " << j << " of table " << i << ": " << text::toUtf8(before) << " and then "
                      << text::toUtf8(lastSteps) << ", " << edit_.grid.rowCount() << " rows, fragment "
                      << edit_.fragment << " of " << edit_.grid.partCount();
    }
    // Ends the edit before its table is erased.
    escape();
    // typeCommand() may have left the layer locked, while the grid of the next table starts out as
    // unlocked.
    does({L"-layer unlock Parts", L""});
    KxDbObjectPointer<KxDbTable>(table_, KxDb::kForWrite)->erase();
  }
}

}  // namespace
