/*
 * Makes random changes to two tables, a circle and two settings, with undo and redo in between,
 * and compares the results after each round with a full evaluation. Each round makes a step of
 * changes or goes through the journal, then evaluates the fields and takes down all cells as text.
 * The same cells are then taken down once more after the stored results were set aside, and both
 * must agree.
 */
#include <numeric>

#include "kxdb/cell_names.h"
#include "tests/host/kxdb/fields/field_steps.h"
#include "tests/support/random_numbers.h"

namespace {

// Whatever is done to two tables whose formulas read both of them, these say what they would say if all were
// worked out anew.
class RandomChanges : public FieldResultsTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  // Gives 0 to count - 1, so count has to be above 0.
  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }
  // An item that is listed twice comes twice as often: {31, 31, 0} gives 31 two times out of
  // three.
  template <typename Item, std::size_t count>
  const Item& oneOf(const Item (&items)[count]) {
    return items[random(count)];
  }

  KxCellRange cellsIn(const KxDbTable& table) {
    const int top = random(table.numRows()), left = random(table.numColumns());
    // Stays inside the table: with 8 rows and top 5, random(3) adds 0 to 2, so the last row is 7
    // at most.
    return {top, left, top + random(table.numRows() - top), left + random(table.numColumns() - left)};
  }

  std::wstring formula(KxDbObjectId own) {
    const KxDbObjectId id = oneOf(tables_);
    // The second table may be erased at this point and then has no size to choose cells from.
    if (!liveObject<KxDbTable>(id)) return L"1/4";
    const KxCellRange cells = cellsIn(*Table(id));
    const std::wstring first = cellName(cells.topRow, cells.leftColumn),
                       last = cellName(cells.bottomRow, cells.rightColumn),
                       place = id == own ? L"" : text::format(L"Table(%%<\\_ObjId %llu>%%).", id.number());
    // Either two single cells or a function over the whole range. Cells of the table's own have no
    // table before them; for the other one, a function has to go inside Evaluate. The range may
    // also include the cell that the formula is written to.
    if (random(3) == 0) return place + first + L"*2+" + place + last;
    const std::wstring function = oneOf({L"Sum(", L"Average(", L"Count("}) + first + L":" + last + L")";
    return place.empty() ? function : place + L"Evaluate(" + function + L")";
  }

  void writeCell(KxDbObjectId id, int row, int column) {
    const std::wstring fields[] = {areaOf(circle_), L"\\AcVar TEXTSIZE",
                                   L"\\AcExpr (" + formula(id) + L") \\f \"%lu2%pr1\""};
    // Half of the writes end in the default and type plain contents, among them texts, units and
    // an empty one.
    switch (random(4)) {
      case 0:
        return put(id, row, column, oneOf(fields), oneOf({L"", L"", L"{\\L"}), oneOf({L"", L"", L" kg"}));
      case 1:
        return put(id, row, column, L"\\AcExpr (" + formula(id) + L")");
      default:
        write(id, row, column,
              oneOf({L"7", L"12.5", L"1,234.50", L"2,5", L"12 pcs", L"Bolt", L"$3.20", L"50%", L"12'-6\"",
                     L"", L"0", L"{\\L4}"}));
    }
  }

  void changeTable(KxDbObjectId id) {
    const Table table(id, KxDb::kForWrite);
    const KxCellRange cells = cellsIn(*table);
    const auto& [row, column, lastRow, lastColumn] = cells;
    std::vector<int> places(static_cast<std::size_t>(lastRow - row + 1));
    // Filled from the back, so three rows get 2, 1, 0.
    std::iota(places.rbegin(), places.rend(), 0);
    switch (random(9)) {
      case 0:
        // The status is dropped here and below, as a refused change is just a round with less to
        // compare.
        return void(table->mergeCells(row, lastRow, column, lastColumn));
      case 1:
        return void(table->unmergeCells(row, lastRow, column, lastColumn));
      case 2:
        return void(table->insertRowsAndInherit(row, row, 1));
      case 3:
        return void(table->insertColumnsAndInherit(column, column, 1));
      case 4:
        // The comparison serves as the count, 1 or 0. No deletion takes a table below 4 rows or 2
        // columns, which keeps random away from a count of 0.
        return void(table->deleteRows(row, table->numRows() > 4));
      case 5:
        return void(table->deleteColumns(column, table->numColumns() > 2));
      case 6:
        return void(table->moveRows({row, 0, lastRow, table->numColumns() - 1}, places, lastRow - row));
      case 7:
        return void(table->setDataFormat(row, column, oneOf({L"", L"%lu2%pr1", L"%lu2%pr2%ds44%th46"})));
      default:
        table->setDataType(row, column, oneOf({KxValue::kGeneral, KxValue::kReal, KxValue::kText}), 0);
    }
  }

  void change() {
    const KxDbObjectId id = oneOf(tables_);
    switch (random(20)) {
      case 0:
        return void(KxDbObjectPointer<KxDbCircle>(circle_, KxDb::kForWrite)->setRadius(1 + random(9)));
      case 1:
        return set(L"LUNITS", oneOf({2, 2, 4}));
      case 2:
        return set(L"FIELDEVAL", oneOf({31, 31, 0}));
      case 3:
        // Only the second table is ever erased, so there is always one left to change. It may be
        // gone already, hence the test.
        if (const Table table(tables_[1], KxDb::kForWrite); table) table->erase();
        return;
    }
    const auto* table = liveObject<KxDbTable>(id);
    if (!table) return;
    if (random(3) == 0) return changeTable(id);
    writeCell(id, random(table->numRows()), random(table->numColumns()));
  }

  std::wstring shown() const {
    std::wstring all;
    for (const KxDbObjectId& id : tables_)
      if (const Table table(id); table)
        for (int row = 0; row < table->numRows(); ++row)
          for (int column = 0; column < table->numColumns(); ++column)
            all += cellName(row, column) + L" " + std::wstring(table->textString(row, column).view()) + L" " +
                   std::wstring(table->value(row, column).format(L"%.17g").view()) + L"\n";
    return all;
  }

  std::wstring workedOutAnew() {
    FieldResults& results = database.state().results;
    // With the results emptied, the update can't rely on anything known. They are put back
    // afterwards, so that the next round goes on from the stored state that is being tested.
    const FieldResults known = std::exchange(results, {});
    bringFieldsUpToDate(database);
    results = known;
    return shown();
  }

  KxDbObjectId circle_, tables_[2];
  RandomNumbers engine_;
};

TEST_F(RandomChanges, AreFollowedByAllThatReadsThem) {
  type({L"circle 500,0 1"});
  circle_ = newest();
  tables_[0] = addTable(8, 3);
  tables_[1] = addTable(4, 3);
  for (int i = 0; i < 300; ++i) {
    SCOPED_TRACE(i);
    if (random(4) > 0) {
      const UndoStep step(&database, L"changes");
      // One to three changes share a step and are undone together.
      for (int more = random(3); more >= 0; --more) change();
    } else if (random(2) ? journal.canUndo() : !journal.canRedo()) {
      // The first three steps stay, so undoing doesn't reach back to the start of the journal.
      if (journal.done() > 3) undo();
    } else if (journal.canRedo()) {
      redo();
    }
    vrdbEvaluateFields(&database, 16, true);  // FIELDEVAL may have come back
    // Has to be taken before workedOutAnew, which updates the fields of the same database.
    const std::wstring now = shown();
    ASSERT_EQ(now, workedOutAnew());
  }
}

}  // namespace
