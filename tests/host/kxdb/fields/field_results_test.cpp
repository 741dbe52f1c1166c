/*
 * Checks that fields in tables and texts follow the cells, objects, settings and file names they
 * read, and that undo and redo bring the results along. The helpers of the fixture make each
 * change in an undo step, and results are read once the step has ended. The first tests take one
 * kind of dependency each, with values worked out by hand. The last one makes random edits, undos,
 * redos and reopenings, and compares the table with a small model that is kept once for each step
 * of the journal.
 */
#include <numbers>

#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/value_format.h"
#include "kxdb/cell_names.h"
#include "tests/host/kxdb/fields/field_steps.h"
#include "tests/support/contents.h"
#include "tests/support/random_numbers.h"

namespace {

TEST_F(FieldResultsTest, FollowWhateverStandsAroundThem) {
  // Rows and columns count from 0 in the helpers, while formulas use names: row 1, column 0 is A2,
  // and row 0, column 2 is C1.
  const KxDbObjectId table = addTable(4, 3);
  write(table, 2, 0, L"100");
  put(table, 1, 0, L"\\AcExpr (A3*2)", L"", L" \u20AC");
  write(table, 0, 0, L"=A2");
  write(table, 0, 2, L"5");
  put(table, 0, 1, L"\\AcExpr (C1+1)", L"{\\L", L"}");
  write(table, 1, 1, L"=B1*2");
  // A3 becomes 50 and C1 becomes 7. So A2 = 50*2 = 100 and A1 = 100, while B1 = 7+1 = 8 and B2 =
  // 16. The currency behind A2 and the underline around B1 must not hide their numbers from the
  // formulas that read them.
  write(table, 2, 0, L"50");
  write(table, 0, 2, L"7");
  EXPECT_EQ(textAt(table, 1), L"100 \u20AC");
  EXPECT_EQ(textAt(table, 0), L"100");
  EXPECT_EQ(textAt(table, 1, 1), L"16");

  set(L"LUPREC", 0);
  // The display now has no decimals, but the cell below has to read the 3.5 itself: 3.5*1000 =
  // 3500, where a rounded 4 would give 4000.
  put(table, 2, 1, L"\\AcExpr (7/2)", L"{\\L", L"}");
  write(table, 3, 1, L"=B3*1000");
  EXPECT_EQ(textAt(table, 3, 1), L"3500");
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"=(7/2)"), std::wstring::npos) << "an underlined formula is listed, too";

  write(table, 2, 2, L"5");
  for (const wchar_t* value : {L"1", L"2"}) {
    // The 3 is the text in front of the field and #### the field's own. C4 lies within C3:C4, so a
    // new number in C3 can't give it a value either.
    put(table, 3, 2, L"\\AcExpr (Sum(C3:C4))", L"3");
    write(table, 2, 2, value);
    EXPECT_EQ(textAt(table, 3, 2), L"3####") << "it includes itself";
  }
}

TEST_F(FieldResultsTest, FollowUnitsObjectsAndRows) {
  type({L"circle 500,0 100"});
  const KxDbObjectId circle = newest(), table = addTable(2, 3);
  put(table, 0, 0, areaOf(circle));
  write(table, 1, 0, L"=A1");
  put(table, 1, 2, L"\\AcExpr (5/2)", L"", L" \u20AC");
  EXPECT_EQ(textAt(table, 1, 2), L"2.5000 \u20AC");
  set(L"LUNITS", 4);
  EXPECT_EQ(textAt(table, 1, 2), L"2.5000 \u20AC") << "money isn't measured in feet";
  // The radius of 100 gives an area of pi*10000 square inches, and a square foot has 144 of them.
  // Both the area and the cell that reads it have to change over.
  const double feet = std::numbers::pi * 10'000 / 144;
  KxDbObjectPointer<KxDbTable> open(table);
  EXPECT_NEAR(*shownNumber(open->value(0, 0)), feet, 1e-9);
  EXPECT_NEAR(*shownNumber(open->value(1, 0)), feet, 1e-9);
  // Closed before the undo, which changes what this table shows, and opened anew to see the
  // result.
  open.close();
  undo();
  open = KxDbObjectPointer<KxDbTable>(table);
  EXPECT_EQ(shownNumber(open->value(1, 0)), shownNumber(open->value(0, 0)));
  open.close();

  // The table has two rows, so B3 doesn't exist yet and the sum can't be worked out. The inserted
  // row brings B3 with a 4, and as B2 is empty the sum is 4.
  write(table, 0, 1, L"=Sum(B2:B3)");
  EXPECT_EQ(textAt(table, 0, 1), L"####");
  {
    // Row and value share a step, so one undo takes both away and the formula fails again.
    const UndoStep step(&database, L"rows");
    const KxDbObjectPointer<KxDbTable> rows(table, KxDb::kForWrite);
    rows->insertRowsAndInherit(2, 1, 1);
    rows->setValue(2, 1, 0, 4);
  }
  EXPECT_EQ(textAt(table, 0, 1), L"4");
  undo();
  EXPECT_EQ(textAt(table, 0, 1), L"####");
  redo();
  EXPECT_EQ(textAt(table, 0, 1), L"4");
}

TEST_F(FieldResultsTest, AreReadByFormulasAlsoWhenTheyHadToWait) {
  type({L"circle 500,0 1"});
  const KxDbObjectId circle = newest(), table = addTable(3, 1), other = addTable(1, 1);
  // A1 shows no decimals, yet the formulas read the whole number: an area of 3.14159... appears as
  // 3, while A2 shows 6.28318531 and the other table ten times that.
  put(table, 0, 0, areaOf(circle) + L" \\f \"%lu2%pr0\"");
  write(table, 1, 0, L"=A1*2");
  write(other, 0, 0, text::format(L"=Table(%llu).A2*10", table.number()));
  set(L"FIELDEVAL", 0);
  const auto texts = [&] { return textAt(table, 0) + L"|" + textAt(table, 1) + L"|" + textAt(other, 0); };
  const KxDbObjectId field = KxDbObjectPointer<KxDbTable>(table)->fieldId(0, 0);
  // Three ways to work a field out by hand: with the whole database, by the open field, and by its
  // id. The last two start at A1 alone and still have to reach A2 and the cell in the other table.
  const std::function<void()> updates[] = {
      [&] { vrdbEvaluateFields(&database, 32, true); },
      [&] { KxDbObjectPointer<KxDbField>(field, KxDb::kForWrite)->evaluate(); },
      [&] { kxdbEvaluateFieldWidthSub(field); },
  };
  std::wstring before = L"3|6.28318531|62.83185307";
  for (int i = 0; i < 3; ++i) {
    SCOPED_TRACE(i);
    const double radius = 10 * (i + 1);
    {
      const UndoStep step(&database, L"SCALE");
      KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->setRadius(radius);
    }
    // Typing into another cell of the table and clearing it must not bring the waiting results up
    // to date.
    write(table, 2, 0, L"7");
    write(table, 2, 0, L"");
    EXPECT_EQ(texts(), before);
    {
      const UndoStep step(&database, L"UPDATEFIELD");
      updates[i]();
    }
    const double area = std::numbers::pi * radius * radius;
    // For a radius of 10 this is 314|628.31853072|6283.18530718, which is also what the next round
    // expects to see until its own update.
    before = text::format(L"%.0f|%.8f|%.8f", area, area * 2, area * 20);
    EXPECT_EQ(texts(), before);
  }
}

TEST_F(FieldResultsTest, BelongToNoStep) {
  type({L"circle 500,0 2"});
  const KxDbObjectId circle = newest();
  KxDbObjectId ids[2];
  // One field follows an object that undo changes, the other the name of the file, which undo
  // doesn't change.
  const std::wstring codes[] = {areaOf(circle) + L" \\f \"%lu2%pr0\"", L"\\AcVar Filename \\f \"%fn2\""};
  for (int i = 0; i < 2; ++i) {
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(text.get());
    auto* field = new KxDbField;
    field->setFieldCode(codes[i].c_str());
    text->setContents(L"%<\\_FldIdx 0>%", {field});
    ids[i] = text->objectId();
  }
  const auto all = [&] {
    std::wstring texts;
    for (const KxDbObjectId& id : ids) {
      KxString text;
      KxDbObjectPointer<KxDbMText>(id)->text(text);
      texts += std::wstring(text.view()) + L"|";
    }
    return texts;
  };
  save(L"C:\\A.dwg");
  {
    const UndoStep step(&database, L"SCALE");
    KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->setRadius(4);
  }
  // The radius of 4 gives pi*16, about 50.27; the earlier radius of 2 gave about 12.57, shown as
  // 13 when the scaling is undone below.
  EXPECT_EQ(all(), L"50|A|");
  // Gives the journal a step before the save to B. The first undo then takes back this circle, as
  // the save and the new name are no step to undo.
  type({L"circle 0,0 1"});
  save(L"C:\\B.dwg");
  EXPECT_EQ(all(), L"50|B|");
  undo();
  EXPECT_EQ(all(), L"50|B|") << "only the circle is gone";
  undo();
  EXPECT_EQ(all(), L"13|B|");
  redo();
  EXPECT_EQ(all(), L"50|B|");
}

TEST_F(FieldResultsTest, HaveTheUnitsInWhichTheirCommandLeavesTheDrawing) {
  const KxDbObjectId table = addTable(2, 1);
  set(L"LUNITS", 2);
  {
    // The steps inside set and put are nested in this one. The field is made while LUNITS is 4,
    // but its text has to fit the 2 in force when the outer step ends.
    const UndoStep step(&database, L"report");
    set(L"LUNITS", 4);
    put(table, 1, 0, L"\\AcVar TEXTSIZE", L"", L" high");
    set(L"LUNITS", 2);
  }
  EXPECT_EQ(textAt(table, 1), L"2.5000 high");
}

TEST_F(FieldResultsTest, GrowTheRowsOfTheirTableInTheStepThatChangesThem) {
  type({L"circle 500,0 1"});
  const KxDbObjectId circle = newest(), table = addTable(2, 1);
  const auto height = [&] { return KxDbObjectPointer<KxDbTable>(table)->height(); };
  const auto change = [&](KxDbObjectId id, double factor) {
    const UndoStep step(&database, L"SCALE");
    KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->transformBy(KxGeMatrix3d::scaling(factor, {}));
  };
  // The column is narrow enough that a longer number needs another line.
  KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setColumnWidth(0, 40);
  put(table, 0, 0, areaOf(circle), L"Area: ");
  const double low = height();
  // A factor of 1000 makes the area a million times as large, so the text gets longer. Undo and
  // redo have to give exactly the same heights again.
  change(circle, 1000);
  const double high = height();
  EXPECT_GT(high, low);
  undo();
  EXPECT_EQ(height(), low);
  redo();
  EXPECT_EQ(height(), high);

  put(table, 1, 0, L"\\AcVar Filename");
  // A circle made and undone leaves something to redo. The row that grows during the save must
  // neither throw that away nor count as a change since the save.
  type({L"circle 0,0 1"});
  undo();
  save(L"C:\\A name that takes more than a line.dwg");
  EXPECT_GT(height(), high);
  EXPECT_EQ(database.state().dbmod, 0);
  EXPECT_TRUE(journal.canRedo()) << "the row has grown on its own";

  // A recomputed table of another size isn't changed by rounding.
  for (const double factor : {0.1, 0.3, 0.6, 1.2, 1.2, 0.8}) {
    change(table, factor);
    // The undo after recompute has to take back the scaling itself, which leaves one step fewer. A
    // recompute that had altered the table would stand in its way.
    const std::size_t steps = journal.done();
    KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->recompute(true);
    undo();
    EXPECT_EQ(journal.done(), steps - 1) << factor;
    redo();
  }
}

// Tables in which everything may follow from everything, beside a plain calculation.
class RandomResults : public FieldResultsTest {
 protected:
  static constexpr int kRows = 5, kColumns = 3;

  struct Cell {
    enum Kind { Number, Sum, Product, Area } kind = Number;
    double number = 0;
    int first = 0, last = 0;  // of the cells that it names, counted by rows
    int look = 0;             // plain, underlined, or with a currency behind it
  };
  // What the table should show at one point of the journal: its cells, the circle's radius and
  // LUNITS. The defaults match a new table and the circle that the test draws first.
  struct Model {
    std::vector<Cell> cells = std::vector<Cell>(kRows * kColumns);
    double radius = 1;
    int units = 2;
  };

  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }
  static std::wstring nameOf(int cell) { return std::wstring(cellName(cell / kColumns, cell % kColumns)); }

  // None for one that follows from itself, or from such a one.
  static std::optional<double> valueOf(const Model& model, int cell, std::set<int> asked = {}) {
    const Cell& held = model.cells[static_cast<std::size_t>(cell)];
    // The set is passed by value, so it holds just the cells on the way to this one. A cell named
    // twice, as in A1*A1, is fine; a cell met again on its own way has no value.
    if (!asked.insert(cell).second) return std::nullopt;
    if (held.kind == Cell::Number) return held.number;
    if (held.kind == Cell::Area)
      return std::numbers::pi * model.radius * model.radius / (model.units == 4 ? 144 : 1);
    if (held.kind == Cell::Product) {
      const auto first = valueOf(model, held.first, asked), last = valueOf(model, held.last, asked);
      return first && last ? std::optional(*first * *last / 100) : std::nullopt;
    }
    double sum = 0;
    // The first cell comes before the last when counted by rows, but its column may lie further
    // right. From 2 (C1) to 3 (A2) the block covers rows 0 to 1 and columns 0 to 2.
    const int left = std::min(held.first % kColumns, held.last % kColumns),
              right = std::max(held.first % kColumns, held.last % kColumns);
    for (int row = held.first / kColumns; row <= held.last / kColumns; ++row)
      for (int column = left; column <= right; ++column) {
        const auto value = valueOf(model, row * kColumns + column, asked);
        // A single cell without a value leaves the whole sum without one, as the table does.
        if (!value) return std::nullopt;
        sum += *value;
      }
    return sum;
  }

  void writeCell(int place, const Cell& cell) {
    const int row = place / kColumns, column = place % kColumns;
    // The numbers are eighths up to 124.875, which %g writes in full with its six digits, so cell
    // and model hold the same value.
    if (cell.kind == Cell::Number) return write(table_, row, column, text::format(L"%g", cell.number));
    const std::wstring first = nameOf(cell.first), last = nameOf(cell.last);
    const std::wstring code = cell.kind == Cell::Area  ? areaOf(circle_)
                              : cell.kind == Cell::Sum ? L"\\AcExpr (Sum(" + first + L":" + last + L"))"
                                                       : L"\\AcExpr (" + first + L"*" + last + L"/100)";
    put(table_, row, column, code, cell.look == 1 ? L"{\\L" : L"", cell.look == 1 ? L"}" : L"");
  }

  void change(Model& model) {
    // One time in eight the radius changes, one time in eight the units, and otherwise a cell is
    // rewritten.
    switch (random(8)) {
      case 0: {
        model.radius = 1 + random(50);
        const UndoStep step(&database, L"radius");
        KxDbObjectPointer<KxDbCircle>(circle_, KxDb::kForWrite)->setRadius(model.radius);
        return;
      }
      case 1:
        if (journal.canRedo()) return;  // what can be redone stays so, in the new unit
        model.units = random(2) ? 4 : 2;
        return set(L"LUNITS", model.units);
      default:
        const int place = random(kRows * kColumns);
        Cell& cell = model.cells[static_cast<std::size_t>(place)];
        cell = {.kind = static_cast<Cell::Kind>(random(4)),
                .number = random(1000) / 8.0,
                .first = random(kRows * kColumns),
                .last = random(kRows * kColumns),
                .look = random(2)};
        // A range has to start in the row where it ends or above it, as valueOf counts rows
        // upwards.
        if (cell.last < cell.first) std::swap(cell.first, cell.last);
        writeCell(place, cell);
    }
  }

  void compare(const Model& model) {
    const KxDbObjectPointer<KxDbTable> table(table_);
    for (int cell = 0; cell < kRows * kColumns; ++cell) {
      const KxValue shown = table->value(cell / kColumns, cell % kColumns);
      const auto wanted = valueOf(model, cell);
      // A text in the cell, such as ####, counts as no number. An empty cell passes as 0, which is
      // what the model holds for cells not yet written.
      const auto number = shown.get<KxString>() ? std::nullopt : shownNumber(shown);
      ASSERT_EQ(number.has_value() || shown.isEmpty(), wanted.has_value()) << nameOf(cell);
      if (wanted) {
        // The tolerance grows with the value and stays at 1e-9 below 1, as chained products can
        // get large.
        ASSERT_NEAR(number.value_or(0), *wanted, 1e-9 * std::max(1.0, std::abs(*wanted))) << nameOf(cell);
      }
    }
  }

  void reopen() {
    const std::string before = contentsOf(database);
    // The steps refer to contents that loading replaces, so they go first.
    journal.discard();
    ASSERT_EQ(loadDrawing(database, storedDrawing(database)), Kstx::eOk);
    const KxArray<KxDbObjectId> ids =
        KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId())->entityIds();
    // The circle was drawn before the table, so it comes first in model space. The old ids are of
    // no use after loading.
    circle_ = ids[0];
    table_ = ids[1];
    vrdbEvaluateFields(&database, 1, false);
    ASSERT_TRUE(contentsOf(database) == before) << "opening changes nothing";
  }

  KxDbObjectId circle_, table_;
  RandomNumbers engine_;
};

TEST_F(RandomResults, AreWhatAPlainCalculationSays) {
  type({L"circle 500,0 1"});
  circle_ = newest();
  table_ = addTable(kRows, kColumns);
  // Drops the steps that made the circle and the table, so that the journal starts at 0 steps,
  // beside states[0].
  journal.discard();
  std::vector<Model> states(1);
  // A failed ASSERT in compare or change leaves just that method, so the loop has to ask for
  // failures itself.
  for (int i = 0; i < 150 && !HasFailure(); ++i) {
    SCOPED_TRACE(i);
    const std::size_t done = journal.done();
    if (i % 50 == 49) {
      // Reopening empties the journal, so the present state becomes the first again.
      states = {states[done]};
      reopen();
    } else if (random(4) > 0) {
      Model model = states[done];
      change(model);
      // Some changes leave no step, such as a unit that is set already, and then the model is
      // dropped. Otherwise states that could have been redone are cut off: with 3 steps done and
      // six states held, a change makes it 4 steps, states 0 to 3 stay and the new one becomes
      // number 4.
      if (journal.done() > done) {
        states.resize(journal.done());
        states.push_back(model);
      }
    } else if (random(2) ? journal.canUndo() : !journal.canRedo()) {
      if (journal.canUndo()) undo();
    } else if (journal.canRedo()) {
      redo();
    }
    compare(states[journal.done()]);
  }
}

}  // namespace
