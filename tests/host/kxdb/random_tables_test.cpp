/*
 * Edits a table with random steps, undoes and redoes them, and compares the drawing with full
 * copies of its contents kept for the steps. Along the way it checks what is derived from the
 * table against the table worked out or drawn anew: row heights, the boxes known for its rows and
 * what pick windows find. The journal's count of done steps is the index into the kept copies, so
 * the two must move together.
 */
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgi/picture.h"
#include "host/kxgi/table_reach.h"
#include "host/view/drawing_view.h"
#include "host/view/pick_window.h"
#include "kxdb/clone.h"
#include "kxdb/curves.h"
#include "kxdb/field.h"
#include "kxdb/text_style.h"
#include "tests/support/contents.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Edits a table in all ways, with a whole copy of the drawing kept beside each step.
class RandomTables : public DocumentTest {
 protected:
  // The block and its line serve two ends: cells can show the block, and changeOthers can alter
  // the line, so that the table's look changes while the table itself is left alone.
  RandomTables() {
    const KxDbObjectPointer<KxDbBlockTable> blocks(database.symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(L"Mark");
    blocks->add(block.get());
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setEndPoint({3, 2, 0});
    block->appendKxDbEntity(line.get());
    block_ = block->objectId();
    line_ = line->objectId();
  }

  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }

  void makeTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(database.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table_ = table->objectId();
    table->setPosition({random(100) / 3.0, 20, 0});
    table->setRowHeight(0, 8);
    table->setColumnWidth(0, 12);
    table->setNumRows(2 + random(40));
    table->setNumColumns(1 + random(6));
    // Fewer values than cells, at places that may repeat, so at least one cell is given none and
    // others may be overwritten.
    for (int i = random(table->numRows() * table->numColumns()); i > 0; --i)
      table->setValue(random(table->numRows()), random(table->numColumns()), 0, i);
  }

  std::wstring randomText() {
    return random(5) == 0 ? std::wstring(static_cast<std::size_t>(random(30)), L'W')
                          : text::format(L"%d and more", random(1000));
  }

  void changeContents(KxDbTable& table, int row, int column) {
    switch (random(7)) {
      case 0:
        table.deleteContent(row, column);
        return;
      case 1:
        // In A1 or B2 this formula refers to its own cell.
        writeTyped(table, row, column, 0, L"=A1+B2*2");
        return;
      case 2:
        table.setValue(row, column, table.createContent(row, column, -1), randomText());
        return;
      case 3:
        table.setBlockTableRecordId(row, column, 0, block_);
        return;
      default:
        table.setValue(row, column, 0, random(2) ? KxValue(randomText()) : KxValue(random(100)));
        table.growRows(row, row);
    }
  }

  void changeLook(KxDbTable& table, int row, int column) {
    switch (random(8)) {
      case 0:
        table.setAlignment(row, column, 1 + random(9));
        return;
      case 1:
        table.setTextHeight(row, column, 1 + random(9));
        return;
      case 2:
        table.setGridProperty(row, column, KxDb::kGridLineTop, {.color = {}, .isVisible = random(2) == 0});
        return;
      case 3:
        table.setCellState(row, column, random(2));
        return;
      case 4:
        table.setRotation(row, column, 0, random(4));
        return;
      case 5:
        table.setCellStyle(row, random(2) ? -1 : column, random(2) ? L"_TITLE" : L"_DATA");
        return;
      case 6:
        table.setMargin(row, column, KxDb::kCellMarginLeft, random(5));
        return;
      default:
        table.clearCellOverrides(row, column);
    }
  }

  void changeLines(KxDbTable& table, int row, int column) {
    switch (random(8)) {
      case 0:
      case 1:
        // Growth stops at 60 rows, so this can lead to at most 59 + 5 = 64. The place may equal
        // the row count, which adds after the last row.
        if (table.numRows() < 60) table.insertRowsAndInherit(random(table.numRows() + 1), row, 1 + random(5));
        return;
      case 2:
        if (table.numColumns() < 8) table.insertColumnsAndInherit(column, column, 1);
        return;
      case 3:
        table.deleteRows(row, 1 + random(5));
        return;
      case 4:
        table.deleteColumns(column, 1);
        return;
      case 5:
        table.setColumnWidth(column, 5 + random(20));
        return;
      case 6:
        table.breakBefore(random(2) ? KxArray<int>{row} : KxArray<int>(), 0, 0);
        return;
      default:
        table.setRowHeight(row, 3 + random(20));
    }
  }

  void change(KxDbTable& table) {
    const int row = random(table.numRows()), column = random(table.numColumns());
    // A range of up to four rows by three columns, cut off at the table's edge.
    const int lastRow = std::min(row + random(4), table.numRows() - 1),
              lastColumn = std::min(column + random(3), table.numColumns() - 1);
    switch (random(12)) {
      case 0:
        table.mergeCells(row, lastRow, column, lastColumn);
        return;
      case 1:
        table.unmergeCells(row, lastRow, column, lastColumn);
        return;
      case 2:
        // The source is a range of the same size at the top left, which may overlap the target:
        // rows 2 to 4 are filled from rows 0 to 2, sharing row 2.
        table.copyFrom(table, KxDbTable::kCopyCells, {0, 0, lastRow - row, lastColumn - column},
                       {row, column, lastRow, lastColumn});
        return;
      case 3:
        table.transformBy(random(2) ? KxGeMatrix3d::translation({random(9) / 7.0, 1, 0})
                                    : KxGeMatrix3d::rotation(random(5), KxGeVector3d::kZAxis));
        return;
      case 4:
      case 5:
        changeLines(table, row, column);
        return;
      case 6:
      case 7:
        changeLook(table, row, column);
        return;
      default:
        changeContents(table, row, column);
    }
  }

  void changeOthers() {
    // Neither change touches the table, yet both can alter what it shows: the line through the
    // block, the style through the width of its letters.
    if (random(2))
      KxDbObjectPointer<KxDbLine>(line_, KxDb::kForWrite)->setEndPoint({1.0 + random(9), 2, 0});
    else
      KxDbObjectPointer<KxDbTextStyleTableRecord>(database.textstyle(), KxDb::kForWrite)
          ->setXScale(1 + random(3) / 2.0);
  }

  void edit() {
    constexpr int kOnDemand = 32;
    // One to four changes. The table is opened anew for each of its changes and closed after it,
    // so that one is finished before the next begins.
    for (int i = random(4); i >= 0; --i)
      if (random(15) == 0)
        changeOthers();
      else
        change(*KxDbObjectPointer<KxDbTable>(table_, KxDb::kForWrite));
    vrdbEvaluateFields(&database, kOnDemand, true);
    if (random(2)) fit();
  }

  static std::vector<double> heightsOf(const KxDbTable& table) {
    std::vector<double> heights;
    for (const KxDbTableLine& row : table.rows()) heights.push_back(row.size);
    return heights;
  }

  // After that no row lacks room, whatever was measured before.
  void fit() {
    const KxDbObjectPointer<KxDbTable> table(table_, KxDb::kForWrite);
    table->recompute(true);
    const std::vector<double> fitting = heightsOf(*table);
    // growRows adds height where contents lack room. After recompute it should find nothing to
    // add, so the heights before and after must agree.
    table->growRows(0, table->numRows() - 1);
    const std::vector<double> all = heightsOf(*table);
    constexpr double kNothing = 1e-9;
    for (std::size_t row = 0; row < all.size(); ++row) EXPECT_NEAR(fitting[row], all[row], kNothing) << row;
  }

  // What a file holds that is saved while a step is at work.
  std::string savedBeforeStep() {
    // The file is read into a database of its own, so the comparison does not disturb the one
    // under edit or its open step. Fields are refreshed after reading, as they are before the
    // comparisons in the test.
    EXPECT_EQ(writeDrawing(database, L"C:\\before.dwg", true), Kstx::eOk);
    KxDbDatabase read(false);
    EXPECT_EQ(read.readDwgFile(L"C:\\before.dwg"), Kstx::eOk);
    bringFieldsUpToDate(read);
    return contentsOf(read);
  }

  // Of each row that has something in it.
  static std::vector<Box> boxesOf(const KxDbTable& table, const TableReach& reach) {
    std::vector<Box> boxes;
    // The test accepts whatever it is shown and notes the box on the way. Calling look for each
    // row below is done for that side effect; its answer is dropped.
    const RowTest look = reach.rowsWithin(table, [&](const EntityBox& box) {
      boxes.push_back(box);
      return true;
    });
    for (const TableGrid::Fragment& fragment : table.grid().fragments)
      for (const TableGrid::Band& band : fragment.bands)
        for (int row = band.first; row <= band.last; ++row) look(fragment, band, row);
    return boxes;
  }

  // What is known of the table's rows, against the table drawn anew.
  void compareReach() {
    const ViewedThrough everything{KxDbObjectId()};
    const KxDbObjectPointer<KxDbTable> table(table_);
    Picture whole{KxGsView()};
    whole.draw(*table);
    Box drawn;
    for (const Picture::Element& element : whole.elements()) drawn.add(Box(element.points));
    const EntityBox known = EntityBoxes::of(table_);
    constexpr double kNothing = 1e-6;
    const auto isInside = [&](const Box& inner, const Box& outer) {
      return inner.least.x > outer.least.x - kNothing && inner.least.y > outer.least.y - kNothing &&
             inner.most.x < outer.most.x + kNothing && inner.most.y < outer.most.y + kNothing;
    };
    EXPECT_TRUE(isInside(drawn, known));
    // A box that is not tight may be larger than the drawing, but must still hold it.
    if (known.isTight) {
      EXPECT_TRUE(isInside(known, drawn));
    }

    const TableReach* rows = EntityBoxes::of(database).rowsOf(*table);
    if (!rows) return;
    // Built afresh from the table, this shows what a record carried along through the edits ought
    // to say. Two boxes count as equal when each lies inside the other.
    TableReach anew;
    ASSERT_TRUE(anew.follow(*table, {}));
    const std::vector<Box> boxes = boxesOf(*table, *rows), newBoxes = boxesOf(*table, anew);
    ASSERT_EQ(boxes.size(), newBoxes.size());
    for (std::size_t i = 0; i < boxes.size(); ++i)
      EXPECT_TRUE(isInside(boxes[i], newBoxes[i]) && isInside(newBoxes[i], boxes[i])) << i;

    // A random point on the diagonal of the drawn box; the rows within 1 of it are then drawn by
    // themselves.
    const KxGePoint3d at = drawn.least + (drawn.most - drawn.least) * (random(100) / 100.0);
    const auto isNear = [&](const Box& box) {
      return box.least.x <= at.x + 1 && box.most.x >= at.x - 1 && box.least.y <= at.y + 1 &&
             box.most.y >= at.y - 1;
    };
    TableRows some(*table, rows->rowsWithin(*table, isNear));
    Picture part{KxGsView()};
    part.draw(some);
    const auto countNear = [&](const Picture& picture) {
      return std::count_if(picture.elements().begin(), picture.elements().end(),
                           [&](const Picture::Element& element) { return isNear(Box(element.points)); });
    };
    // The drawn rows may reach beyond the spot, so both pictures are counted by their elements
    // near it.
    EXPECT_EQ(countNear(part), countNear(whole));
  }

  // What windows and polygons hold of it from any side, against the table drawn as a whole.
  void compareWindows() {
    KxGsView& view = drawing.view.surface.views.current();
    const auto part = [&](double size) { return size * (random(1000) / 1000.0); };
    const KxGePoint3d middle{part(80), 20 - part(200), 0};
    const bool isFlat = random(2) == 0;
    view.setView(middle + (isFlat ? KxGeVector3d{0, 0, 900} : KxGeVector3d{part(500), -part(500), 900}),
                 middle, KxGeVector3d::kYAxis, 600, 400,
                 random(3) ? KxGsView::kParallel : KxGsView::kPerspective);
    Picture whole{view};
    whole.draw(*KxDbObjectPointer<KxDbTable>(table_));
    const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
    // Wide windows, up to 300 either way, alternate with narrow ones of up to 15, to meet both
    // tables held whole and tables cut through.
    for (int i = 0; i < 10; ++i) {
      const double size = i % 2 ? 300 : 15;
      const KxGePoint3d corner = middle + KxGeVector3d{part(size), part(size), 0},
                        opposite = middle - KxGeVector3d{part(size), part(size), 0};
      const KxGePoint3d a = toDevice * corner, b = toDevice * opposite;
      Box area({{a.x, a.y, -Box::kNone}, {b.x, b.y, Box::kNone}});
      const bool isInside =
          std::all_of(whole.elements().begin(), whole.elements().end(), [&](const Picture::Element& element) {
            return std::all_of(element.points.begin(), element.points.end(), [&](const KxGePoint3d& point) {
              return area.contains(Box({toDevice * point}));
            });
          });
      const auto isAnyWithin = [&](const std::vector<KxGePoint3d>& outline) {
        Picture left = whole;
        left.cutAlong(outline);
        return !left.elements().empty();
      };
      const PickWindow window(corner, opposite);
      // all_of is true of an empty picture, but a window cannot hold a table that draws nothing,
      // hence the second condition.
      EXPECT_EQ(window.containsAllOf(table_), isInside && !whole.elements().empty()) << i;
      EXPECT_EQ(window.containsSomeOf(table_), isAnyWithin({a, {b.x, a.y, 0}, b, {a.x, b.y, 0}})) << i;
      // The same question with a triangle in place of the rectangle. The table is the one thing in
      // model space, as earlier ones are erased, so a result that is not empty means the table.
      EXPECT_EQ(!entitiesAcross(database, {corner, middle, opposite}).empty(),
                isAnyWithin({a, toDevice * middle, b}))
          << i;
    }
  }

  // journal is taken from database, so database must be declared first.
  KxDbDatabase& database = *drawing.database;
  Journal& journal = database.state().journal;
  KxDbObjectId table_, block_, line_;
  RandomNumbers engine_;
};

TEST_F(RandomTables, GoBackAndForthToWholeCopies) {
  for (int round = 0; round < 10 && !HasFailure(); ++round) {
    makeTable();
    // states[n] holds the contents after n steps; the journal is emptied so that its count starts
    // at 0 with the fresh table.
    std::vector<std::string> states{contentsOf(database)};
    journal.discard();
    for (int i = 0; i < 40 && !HasFailure(); ++i) {
      SCOPED_TRACE(text::toUtf8(text::format(L"step %d of table %d", i, round)));
      if (i == 25) {  // opened again
        // A reopened drawing has no steps to undo, so the journal and the copies start over
        // together.
        journal.discard();
        ASSERT_EQ(loadDrawing(database, storedDrawing(database)), Kstx::eOk);
        states = {contentsOf(database)};
      }
      const std::size_t done = journal.done();
      if (random(3) > 0) {
        journal.beginStep(L"edit");
        edit();
        if (random(4) == 0 && journal.stepAtWork()) {
          // A file saved in the middle of a step holds the drawing as it was before that step.
          EXPECT_TRUE(savedBeforeStep() == states[done]);
        }
        journal.endStep();
        if (journal.done() > done) {
          // A new step ends what could be redone, so copies beyond it go. With six copies and two
          // of five steps undone, done rises from 3 to 4: copies 0 to 3 stay and the new one
          // becomes states[4].
          states.resize(journal.done());
          states.push_back(contentsOf(database));
        }
      } else if (random(2)) {
        journal.undo();
      } else {
        journal.redo();
      }
      bringFieldsUpToDate(database);
      EXPECT_TRUE(contentsOf(database) == states[journal.done()]);
      if (random(2)) compareReach();
      if (random(4) == 0) compareWindows();
    }
    while (journal.canUndo()) journal.undo();
    bringFieldsUpToDate(database);
    EXPECT_TRUE(contentsOf(database) == states.front());
    while (journal.canRedo()) journal.redo();
    bringFieldsUpToDate(database);
    EXPECT_TRUE(contentsOf(database) == states.back());
    compareReach();
    // Clears the way for the next round's table; the discard there then drops this erasure from
    // the journal.
    KxDbObjectPointer<KxDbTable>(table_, KxDb::kForWrite)->erase();
  }
}

}  // namespace
