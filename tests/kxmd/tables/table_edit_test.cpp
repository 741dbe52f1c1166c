/*
 * Plays mouse and key input to the table editor and checks what it selects, writes, shows and
 * leaves behind. Input is given as short text steps to does, which feeds them to the host in
 * order. Selection, cell text and displayed messages are then read back through the fixture. Most
 * tests begin with addTable and clickCell, since a key acts on the cell that is selected. The last
 * two tests end an edit in many ways and look for leftovers.
 */
#include "tests/kxmd/tables/table_edit_test.h"
#include "tables/editor/command_numbers.h"
#include "tables/overlay/indicators.h"

#include "host/resources/texts.h"
#include "host/view/drawing_view.h"
#include "kxdb/data_link.h"
#include "kxdb/layer.h"
#include "tests/support/module.h"

namespace {

// The cases build on each other, each starting from the selection that the one before has left, so
// their order matters.
TEST_F(TableEditTest, CellsAreSelectedWithMouseAndKeys) {
  const KxDbObjectId table = addTable(4, 3);
  const POINT first = pixelOf(table, 1, 1), last = pixelOf(table, 2, 2);
  const struct {
    std::vector<std::wstring> steps;
    const wchar_t* selected;
  } cases[] = {
      {{mouse(L"press", first), mouse(L"release", first)}, L"B2"},
      {{text::format(L"!drag %d %d %d %d", first.x, first.y, last.x, last.y)}, L"B2:C3"},
      {{L"!key tab"}, L"C2"},
      {{L"!key right"}, L"A3"},
      {{L"!key shift+tab"}, L"C2"},
      {{L"!key up"}, L"C1"},
      {{L"!key home"}, L"A1"},
      {{L"!key down"}, L"A2"},
      {{L"!key end"}, L"C2"},
      {{L"!key pagedown"}, L"C4"},
      {{L"!key pageup"}, L"C1"},
      {{L"!key esc"}, L""},
  };
  for (const auto& one : cases) {
    does(one.steps);
    EXPECT_EQ(selected(), one.selected) << text::toUtf8(one.steps[0]);
  }
  EXPECT_FALSE(editor().isEditing());
}

TEST_F(TableEditTest, NumbersAndLettersStandForRowsAndColumns) {
  const KxDbObjectId table = addTable(3, 3);
  clickCell(table, 1, 1);
  // The table's top left corner is at 100, 250. A point just left of it hits a row number, one
  // just above it a column letter, and one that is both hits the corner, which selects everything.
  const struct {
    KxGePoint3d at;
    const wchar_t* selected;
  } cases[] = {{{97, 235, 0}, L"A2:C2"}, {{160, 252, 0}, L"B1:B3"}, {{97, 252, 0}, L"A1:C3"}};
  for (const auto& one : cases) {
    const POINT at = toPixel(one.at);
    does({mouse(L"press", at), mouse(L"release", at)});
    EXPECT_EQ(selected(), one.selected);
  }
  // The last case has left all three rows selected. The press on a row number keeps that
  // selection, so the command adds three rows and 3 become 6.
  does({mouse(L"rpress", toPixel({97, 235, 0})), L"!click 65244"});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(table)->numRows(), 6);
}

TEST_F(TableEditTest, TheFirstLetterTypedStandsInTheCell) {
  const KxDbObjectId table = addTable(3, 3);
  clickCell(table, 1, 1);
  // Typing on a selected cell starts an edit with that letter, while F2 opens the text that is
  // there and types on behind it.
  does({L"!type Bolt", L"!key ctrl+enter"});
  EXPECT_EQ(textOf(table, 1, 1), L"Bolt");
  EXPECT_FALSE(editor().isEditing());
  clickCell(table, 1, 1);
  does({L"!key f2", L"!type s", L"!key ctrl+enter"});
  EXPECT_EQ(textOf(table, 1, 1), L"Bolts");
  // Each finished edit is one undo step: the first undo takes back Bolts and the second Bolt.
  undo();
  undo();
  EXPECT_EQ(textOf(table, 1, 1), L"");
}

TEST_F(TableEditTest, KeysThatWriteNothingLeaveTheCellAlone) {
  const KxDbObjectId table = addTable(3, 3);
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setValue(1, 1, 0, L"Bolt");
  clickCell(table, 1, 1);
  // These keys have no letter to write and must not end the edit either.
  for (const wchar_t* key : {L"19", L"145", L"173", L"95", L"f13", L"f24", L"alt", L"ctrl"}) {
    does({std::wstring(L"!key ") + key});
    EXPECT_TRUE(editor().isEditing()) << text::toUtf8(key);
  }
  // What ends an edit in which nothing was written.
  for (const wchar_t* end : {L"!press 5 5", L"!key tab", L"!key ctrl+enter"}) {
    // Each way of ending is tried twice: once after keys that write nothing, and once after a
    // letter that was taken back. The old text has to survive both. The closing Esc drops the
    // selection, so every round starts alike.
    clickCell(table, 1, 1);
    does({L"!key ctrl+alt+q", end, L"!release 5 5", L"!key esc"});
    EXPECT_EQ(textOf(table, 1, 1), L"Bolt") << text::toUtf8(end);
    clickCell(table, 1, 1);
    does({L"!type x", L"!key ctrl+z", end, L"!release 5 5", L"!key esc"});
    EXPECT_EQ(textOf(table, 1, 1), L"Bolt") << text::toUtf8(end);
  }
  // The counterpart: a letter that stays is kept when a click elsewhere ends the edit, and it
  // replaces the old text.
  clickCell(table, 1, 1);
  does({L"!type x", L"!press 5 5", L"!release 5 5"});
  EXPECT_EQ(textOf(table, 1, 1), L"x");
}

// Many keyboards write so with AltGr.
TEST_F(TableEditTest, CtrlWithAltWritesLetters) {
  const KxDbObjectId table = addTable(3, 3);
  clickCell(table, 1, 1);
  // The keys are held down one by one and released before the 5, so the first character arrives
  // with both held and the second with neither.
  does({L"!keydown ctrl", L"!keydown alt", L"!type €", L"!keyup alt", L"!keyup ctrl", L"!type 5",
        L"!key ctrl+enter"});
  EXPECT_EQ(textOf(table, 1, 1), L"€5");
  clickCell(table, 1, 1);
  // With Alt held as well, Ctrl+X must not be taken for the cut command.
  does({L"!key ctrl+alt+x", L"!key esc"});
  EXPECT_EQ(textOf(table, 1, 1), L"€5") << "it doesn't cut";
}

TEST_F(TableEditTest, AFastDoubleClickGoesIntoTheTextOfACell) {
  const KxDbObjectId table = addTable(3, 3);
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setValue(1, 1, 0, L"Bolt");
  for (const wchar_t* text : {L"Bolts", L"Boltss"}) {
    // Ctrl+End moves behind the existing text, so each round adds one s to what the last one left.
    does({mouse(L"dblclick", pixelOf(table, 1, 1)), L"!key ctrl+end", L"!type s", L"!key ctrl+enter"});
    EXPECT_EQ(textOf(table, 1, 1), text) << shown();
    clickCell(table, 0, 0);  // the next one comes while cells are selected
  }
}

TEST_F(TableEditTest, LabelsStandBesideTheirTableAfterItHasChanged) {
  const KxDbObjectId table = addTable(3, 3);
  editor().setTableId(table);
  editor().selectTableAsPickfirst();
  // A reference to the overlay that the message filter itself keeps, so the sizes read further
  // down show what was refreshed in the meantime.
  ShownOverlay& labels = CKxTableMsgFilter::current()->indicators;
  showIndicatorsOf(table, labels);
  ASSERT_EQ(labels.drawable.rowIndicators.size(), 3U);
  // The table is changed without the editor. The labels follow only when messages are handled,
  // which the short wait allows.
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setNumRows(5);
  does({L"!wait 1"});
  EXPECT_EQ(labels.drawable.rowIndicators.size(), 5U);
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setNumColumns(4);
  does({L"!wait 1"});
  EXPECT_EQ(labels.drawable.columnIndicators.size(), 4U);
}

// One link may feed several tables, which were looked at before and after its update.
TEST_F(TableEditTest, ATipTellsOfTheLastUpdateInEachTable) {
  const KxDbObjectId first = addTable(3, 3), second = addTable(3, 3);
  KxDbObjectPointer<KxDbDataLink> made(new KxDbDataLink);
  made->setName(L"Prices");
  made->setDataAdapterId(L"AcExcel");
  made->setConnectionString(L"C:\\prices.xlsx");
  drawing.database->addKxDbObject(made.get());
  const KxDbObjectId link = made->objectId();
  made.close();
  // Moves the first table away, as both were placed at the same spot and the mouse would meet just
  // one of them.
  KxDbObjectPointer<KxDbTable>(first, KxDb::kForWrite)->setPosition({100, 100, 0});
  std::int64_t time = 1'700'000'000;  // November 14, 2023, 22:13:20
  // Both tables share the link, but its status is set one second later for the second. The tips
  // therefore have to show 22:13:20 for the first and 22:13:21 for the second.
  for (const KxDbObjectId& id : {first, second}) {
    KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setDataLink({0, 0, 2, 2}, link, true);
    KxDbObjectPointer<KxDbDataLink>(link, KxDb::kForWrite)
        ->setUpdateStatus({.direction = 1, .time = time++, .status = 0, .error = {}});
    editor().setTableId(id);
    editor().selectTableAsPickfirst();
    does({mouse(L"move", pixelOf(id, 1, 1)), L"!wait 500"});
  }
  EXPECT_NE(shown().find(L"22:13:20"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"22:13:21"), std::wstring::npos) << shown();
  // Loads the English texts, so the tip that comes next can be looked for by an English word.
  speak(host.machine.modules, readTexts(englishFolder()));
  does({mouse(L"move", toPixel({140, 235, 0})), L"!wait 500"});
  EXPECT_NE(shown().find(L"  Color   "), std::wstring::npos) << shown();
}

TEST_F(TableEditTest, AMouseThatRestsOnALineIsToldThatItIsATable) {
  const KxDbObjectId table = addTable(3, 3);
  clickCell(table, 1, 1);
  // The second point is 40 to the right of the table's left edge, on the line between two columns
  // rather than inside a cell.
  const POINT inside = pixelOf(table, 2, 1), line = toPixel({140, 235, 0});
  does({mouse(L"move", inside), L"!wait 500"});
  EXPECT_EQ(shown().find(L"Table\r"), std::wstring::npos);
  does({mouse(L"move", line), L"!wait 500"});
  EXPECT_NE(shown().find(L"Table\r"), std::wstring::npos);
}

TEST_F(TableEditTest, LockedTablesAndCellsStayAsTheyAre) {
  const KxDbObjectId id = addTable(3, 3);
  {
    const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
    table->setValue(0, 0, 0, L"kept");
    table->setCellState(0, 0, KxDb::kCellContentLocked);
    table->setValue(1, 1, 0, L"free");
  }
  clickCell(id, 0, 0);
  // Each of these would change or open the cell if it weren't locked.
  does({L"!type x", L"!key f2", L"!key space", L"!key delete"});
  EXPECT_NE(shown().find(L"Cannot edit a data locked cell."), std::wstring::npos);
  const KxDbObjectId layer = drawing.database->clayer();
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(true);
  // Counts how often the message about a locked layer has been shown so far. The number only
  // grows, so callers compare it with a running count.
  const auto complaints = [&] {
    const std::wstring all = shown();
    int count = 0;
    for (std::size_t at = all.find(L"锁定的图层"); at != all.npos; at = all.find(L"锁定的图层", at + 1))
      ++count;
    return count;
  };
  int count = 0;
  // Each change has to bring exactly one more message, even the one that types three letters.
  for (const wchar_t* change : {L"!type xyz", L"!key f2", L"!key delete", L"!key ctrl+x", L"!click 64695"}) {
    clickCell(id, 1, 1);
    does({change});
    EXPECT_EQ(complaints(), ++count) << text::toUtf8(change);
  }
  does({mouse(L"dblclick", pixelOf(id, 1, 1))});
  EXPECT_EQ(complaints(), ++count);
  // This would move the table; the position checked at the end shows that it stayed.
  does({L"!key ctrl+right"});
  EXPECT_EQ(textOf(id, 0, 0), L"kept");
  EXPECT_EQ(textOf(id, 1, 1), L"free");
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->numRows(), 3);
  EXPECT_TRUE(KxDbObjectPointer<KxDbTable>(id)->position() == KxGePoint3d(100, 250, 0));
}

TEST_F(TableEditTest, ACancelledDragLeavesTheSelection) {
  const KxDbObjectId table = addTable(6, 2, 10, 20);
  // Rows 0 to 2 form the first part and rows 3 to 5 the second, so the selection set below runs
  // across the break.
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->breakBefore({3}, 0, 0);
  const POINT first = pixelOf(table, 1, 0), second = pixelOf(table, 4, 0, 1);
  editor().beginEdit(table, false, {0, 0, 4, 0});
  // Esc comes between press and release, so the release arrives when the drag is already over.
  does({mouse(L"press", second), L"!esc", mouse(L"release", second)});
  // The name covers the rows of the first part only, while the table still holds the whole
  // selection, rows 0 to 4.
  EXPECT_EQ(selected(), L"A1:A3");
  EXPECT_TRUE(KxDbObjectPointer<KxDbTable>(table)->getSubSelection() == (TableCellRange{0, 0, 4, 0}));
  // A plain click works again, so nothing of the cancelled drag is still waiting.
  does({mouse(L"press", first), mouse(L"release", first)});
  EXPECT_EQ(selected(), L"A2");
}

TEST_F(TableEditTest, AMergedBlockIsUnlockedWhole) {
  const KxDbObjectId id = addTable(2, 2);
  {
    const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
    // Counts through the four cells: 0 and 1 are the first row, 2 and 3 the second.
    for (int i = 0; i < 4; ++i) table->setCellState(i / 2, i % 2, KxDb::kCellContentLocked);
    table->mergeCells(0, 0, 0, 1);
  }
  editor().beginEdit(id, false, {0, 0, 0, 1});
  editor().onCommand(TableCommand::Unlock);
  // The covered cell of the block has to be unlocked along with the first one, and the row below
  // has to stay locked.
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->cellState(0, 1), 0);
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->cellState(1, 0), KxDb::kCellContentLocked);
}

// Whatever ends it, nothing of an edit is left.
TEST_F(TableEditTest, AnEndedEditLeavesNothingBehind) {
  const KxDbObjectId table = addTable(3, 3);
  // Lets pending work finish, so that it isn't counted as part of the first edit.
  does({L"!wait 1"});
  const Ledger::Counts before = host.machine.ledger.counts();
  // The endings run one after another on the same table. Those that leave the layout or drawing
  // therefore come back to it, and erasing the table has to be last.
  const std::pair<const char*, std::function<void()>> endings[] = {
      {"Esc", [&] { does({L"!key esc"}); }},
      {"Esc as a whole line", [&] { does({L"!esc"}); }},
      {"Enter", [&] { does({L"!key enter"}); }},
      {"a command",
       [&] {
         does({L"line", L"!esc"});
       }},
      {"another layout",
       [&] {
         does({L"layout", L"set", L"Layout1", L"layout", L"set", L"Model"});
       }},
      {"another drawing",
       [&] {
         Document& other = host.documents.create();
         host.documents.activateDocument(&drawing, false, false);
         host.documents.beforeDocumentClose(&other, false);
         host.documents.appContextCloseDocument(&other);
       }},
      {"erasing the table", [&] { does({L"erase"}); }},
  };
  for (const auto& [what, end] : endings) {
    SCOPED_TRACE(what);
    clickCell(table, 1, 1);
    ASSERT_TRUE(editor().isEditing());
    ASSERT_NE(editor().toolbarWindow(), nullptr);
    end();
    EXPECT_FALSE(editor().isEditing());
    EXPECT_EQ(editor().toolbarWindow(), nullptr);
    EXPECT_EQ(drawing.view.surface.overlayOf(table), nullptr);
    // Gives timers and delayed clean-up time to run before the counts are compared.
    does({L"!wait 100"});
    for (const wchar_t* kind : {L"window", L"highlighted entity", L"timer", L"selection set"})
      EXPECT_EQ(host.machine.ledger.count(kind), before.contains(kind) ? before.at(kind) : 0)
          << text::toUtf8(kind);
  }
}

// The same while the user drags, or has a menu open.
TEST_F(TableEditTest, AnEditMayEndWhileTheUserIsInTheMiddleOfSomething) {
  // Declared ahead of the endings because they refer to it, while each round below puts a new
  // table in it.
  KxDbObjectId table;
  const std::pair<const char*, std::function<void()>> endings[] = {
      {"erasing the table", [&] { KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->erase(); }},
      {"another layout", [&] { CVrSystem::instance()->vrLayoutManager()->setCurrentLayout(L"Layout1"); }},
      {"another drawing", [&] { host.documents.create(); }},
      {"the module",
       [&] {
         withdrawTableEditor();
         CKxTableMsgFilter::withdraw();
       }},
  };
  for (const bool isMenu : {false, true})
    for (const auto& [what, end] : endings) {
      SCOPED_TRACE(what);
      // Puts back what the previous ending may have changed: the active drawing, the layout, and
      // the filter and editor that the last ending withdraws.
      host.documents.activateDocument(&drawing, false, false);
      CVrSystem::instance()->vrLayoutManager()->setCurrentLayout(L"Model");
      CKxTableMsgFilter::install();
      installTableEditor();
      table = addTable(3, 3);
      clickCell(table, 1, 1);
      ASSERT_TRUE(editor().isEditing());
      const POINT at = pixelOf(table, 1, 1);
      int asked = 0;
      // The host asks here for more input while the drag or menu is still running. The first call
      // presses the button, the second carries out the ending in the midst of it and then releases
      // the button or closes the menu, and the third has nothing more, so run returns.
      host.machine.user.more = [&, &end = end]() -> std::optional<std::wstring> {
        if (++asked == 1) return mouse(isMenu ? L"rpress" : L"press", at);
        if (asked == 2) end();
        return asked == 2 ? std::optional<std::wstring>(isMenu ? L"!esc" : mouse(L"release", at))
                          : std::nullopt;
      };
      host.commandLine.run();
      // The function refers to variables of this round and must not be called after they are gone.
      host.machine.user.more = nullptr;
      does({L"!esc", L"!wait 100"});
      // Once the editor is withdrawn there may be no current one, so that is asked before its
      // state.
      EXPECT_FALSE(KxEdTableInplaceEditor::current() && editor().isEditing());
      EXPECT_EQ(drawing.view.surface.overlayOf(table), nullptr);
      EXPECT_EQ(host.machine.ledger.count(L"highlighted entity"), 0);
      // Only one of the endings erases the table. In the other rounds it goes here, so that it
      // doesn't lie under the next one.
      if (!table.isErased()) KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->erase();
    }
}

}  // namespace
