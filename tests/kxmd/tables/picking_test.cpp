/*
 * Checks that points in a view lead to the right cells, ranges, grips and borders of a table. Most
 * tests build random tables together with a plain grid that describes the same cells, pick a
 * random place, compute its point in space from column widths and row heights, and compare what
 * the picking code finds with what the grid says. The last two use small tables with fixed sizes
 * instead, so that their expected numbers can be worked out by hand. The fixture's table, grid and
 * lists of shown rows belong together and are replaced together by makeTable.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxcore/coordinates.h"
#include "kxgs/view.h"
#include "tables/cells/cell_navigation.h"
#include "tables/cells/cell_picking.h"
#include "tables/cells/selection_grips.h"
#include "tests/kxmd/tables/random_table.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Tables of all kinds, with what each of their cells looks like in a plain grid.
class CellPicking : public DocumentTest {
 protected:
  // The space between the parts of a broken table. It goes into the table in makeTable and into
  // the offsets computed by at, and both must agree.
  static constexpr double kGap = 7;

  int random(int count) { return randomBelow(engine_, count); }
  // Edges belong to both of their cells.
  double part() { return 0.05 + 0.9 * random(1000) / 1000; }
  // Each component is a whole number less 99.5, so it is never zero and the vector always has a
  // length to be normalized by.
  KxGeVector3d randomDirection() {
    return KxGeVector3d{random(200) - 99.5, random(200) - 99.5, random(200) - 99.5}.normal();
  }

  // A flat table lies in the plane z = 0 but is still turned within it. The normal has to be set
  // before the direction, because the direction is a vector perpendicular to that normal, rotated
  // around it.
  void makeTable(bool isFlat) {
    table_ = std::make_unique<KxDbTable>();
    grid_ = makeRandomTable(engine_, *table_);
    table_->setBreakSpacing(kGap);
    table_->setPosition({random(100) - 50.0, random(100) - 50.0, isFlat ? 0 : random(100) - 50.0});
    table_->setNormal(isFlat ? KxGeVector3d::kZAxis : randomDirection());
    table_->setDirection(KxGeMatrix3d::rotation(random(600) / 100.0, table_->normal()) *
                         table_->normal().perpVector());
    // Rows in the order in which each part shows them.
    shown_.assign(static_cast<std::size_t>(grid_.partCount()), {});
    // Repeated labels are entered for each part that shows them, so one row can stand in several
    // lists. The row numbers ascend within a list, which inside relies on.
    for (std::size_t p = 0; p < shown_.size(); ++p)
      for (int r = 0; r < grid_.rowCount(); ++r)
        if (grid_.isShownIn(static_cast<int>(p), r)) shown_[p].push_back(r);
  }

  // From the beginning of a part, along its rows and across them.
  KxGePoint3d at(int fragment, double along, double across) const {
    // A part begins one table width plus the gap after the one before. A positive distance across
    // follows the rows, so it goes against the up vector unless the rows run up. Negative
    // distances are allowed and lead outside the part.
    const KxGeVector3d direction = table_->direction();
    const KxGeVector3d up = table_->normal().crossProduct(direction);
    double width = 0;
    for (int c = 0; c < grid_.columnCount(); ++c) width += table_->columnWidth(c);
    return table_->position() + direction * (fragment * (width + kGap) + along) +
           up * (table_->flowDirection() == KxDbTable::kRowsRunUp ? across : -across);
  }

  struct Place {
    int fragment, row, column;
  };
  // The row is drawn from those that the fragment shows, so it may be a label that belongs to
  // another part, or a row in the midst of a merged block.
  Place randomPlace() {
    const int fragment = random(grid_.partCount());
    const std::vector<int>& rows = shown_[static_cast<std::size_t>(fragment)];
    return {fragment, rows[static_cast<std::size_t>(random(static_cast<int>(rows.size())))],
            random(grid_.columnCount())};
  }
  // Starts somewhere within the cell itself, then adds the columns before it and the rows shown
  // above it in this fragment. With labels repeated, row 6 may thus follow directly on row 0.
  KxGePoint3d inside(const Place& place) {
    double along = table_->columnWidth(place.column) * part(), across = table_->rowHeight(place.row) * part();
    for (int c = 0; c < place.column; ++c) along += table_->columnWidth(c);
    for (const int r : shown_[static_cast<std::size_t>(place.fragment)])
      if (r < place.row) across += table_->rowHeight(r);
    return at(place.fragment, along, across);
  }

  GsView& view() { return drawing.view.surface.views.ofModel(); }

  RandomNumbers engine_;
  std::unique_ptr<KxDbTable> table_;
  PlainGrid grid_;
  std::vector<std::vector<int>> shown_;
};

TEST_F(CellPicking, AClickInACellFindsItUnderAnyCamera) {
  for (int i = 0; i < 1000; ++i) {
    makeTable(false);
    KxGeVector3d sight = randomDirection();
    while (std::abs(sight.dotProduct(table_->normal())) < 0.1) sight = randomDirection();
    // The camera looks at the table's position from 1000 units away. Directions whose dot product
    // with the normal is below 0.1 were drawn again, which keeps the line of sight about 6 degrees
    // or more out of the table's plane, where a hit would be ill defined.
    const KxGePoint3d target = table_->position();
    const double size = 50 + random(300);
    view().setView(target + sight * 1000, target, sight.perpVector(), size, size,
                   random(3) == 0 ? KxGsView::kPerspective : KxGsView::kParallel);
    for (int k = 0; k < 5; ++k) {
      const Place place = randomPlace();
      KxCellRange range;
      // A number that no part is expected to have, so that a result left unset would show.
      int fragment = 77;
      ASSERT_TRUE(pickTableCell(*table_, {inside(place)}, range, fragment)) << i;
      ASSERT_EQ(fragment, place.fragment) << i;
      // The place may lie anywhere in a merged block, but the whole block is the answer.
      ASSERT_TRUE(range == grid_.block(place.row, place.column)) << i;
      ASSERT_TRUE(pickTableFragment(*table_, inside(place), fragment));
      ASSERT_EQ(fragment, place.fragment);
    }
    KxCellRange range{1, 2, 3, 4};
    int fragment = 77;
    // Half a gap before a part lies either between two parts or, for the first, beside the table.
    // A miss must leave both results as they were, hence the odd values set above.
    const KxGePoint3d beside = at(random(grid_.partCount()), -kGap / 2, 0.5);
    EXPECT_FALSE(pickTableCell(*table_, {beside}, range, fragment));
    EXPECT_FALSE(pickTableFragment(*table_, beside, fragment));
    EXPECT_EQ(fragment, 77);
    EXPECT_TRUE(range == (KxCellRange{1, 2, 3, 4}));
  }
}

TEST_F(CellPicking, ADragSelectsWhatLiesBetween) {
  view().setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 600, 400);
  for (int i = 0; i < 3000; ++i) {
    makeTable(true);
    // Without merged blocks the range wanted is simply spanned by two cells. Merged ones would
    // widen it.
    table_->unmergeCells(0, table_->numRows() - 1, 0, table_->numColumns() - 1);
    const Place from = randomPlace();
    const std::vector<int>& rows = shown_[static_cast<std::size_t>(from.fragment)];
    // Where the drag ends, in the part where it began: any distance to all sides.
    const double along = random(300) - 120.3, across = random(200) - 80.3;
    double height = 0, width = 0;
    // The last row that begins before the end point wins. With rows 10 high and a distance of 25,
    // the tests against 0, 10 and 20 pass and give the third row. Points before the part stay with
    // the first row, points beyond it with the last; columns work alike.
    int row = rows.front(), column = 0;
    for (const int r : rows) {
      if (across > height) row = r;
      height += table_->rowHeight(r);
    }
    for (int c = 0; c < grid_.columnCount(); ++c) {
      if (along > width) column = c;
      width += table_->columnWidth(c);
    }
    // Only among the rows where it began: the part's own, or the labels above or below them.
    const auto kind = [&](int r) {
      // A label in the part that owns it counts as an ordinary row, so ownership is asked first.
      return grid_.row(r).part == from.fragment ? 0 : grid_.row(r).isTopLabel ? 1 : 2;
    };
    int first = from.row, last = from.row;
    while (first > 0 && kind(first - 1) == kind(from.row) && grid_.isShownIn(from.fragment, first - 1))
      --first;
    while (last + 1 < grid_.rowCount() && kind(last + 1) == kind(from.row) &&
           grid_.isShownIn(from.fragment, last + 1))
      ++last;
    // A drag that begins in a repeated label and ends among the part's own rows stops at the last
    // label of that band, and the other way round.
    row = std::clamp(row, first, last);
    const KxCellRange wanted{std::min(row, from.row), std::min(column, from.column), std::max(row, from.row),
                             std::max(column, from.column)};
    const KxGePoint3d start = inside(from), end = at(from.fragment, along, across);
    KxCellRange range;
    int fragment = -1;
    ASSERT_TRUE(pickTableCell(*table_, {start, end}, range, fragment));
    ASSERT_TRUE(range == wanted) << i << ": " << range.topRow << " " << range.leftColumn << " "
                                 << range.bottomRow << " " << range.rightColumn << " for " << wanted.topRow
                                 << " " << wanted.leftColumn << " " << wanted.bottomRow << " "
                                 << wanted.rightColumn;
    // From an indicator beside the cell, short ways count as clicks.
    const KxCellRange anchor{from.row, from.column, from.row, from.column};
    ASSERT_TRUE(extendRangeByDrag(*table_, anchor, {start, end}, range, from.fragment));
    // Up to a distance of 15, that one included, the anchor alone is expected; beyond it, the same
    // range as for a pick.
    ASSERT_TRUE(range == (start.distanceTo(end) <= 15 ? anchor : wanted));
  }
}

TEST_F(CellPicking, StepsMeetEveryCellOnce) {
  for (int i = 0; i < 2000; ++i) {
    makeTable(true);
    std::vector<KxCellRange> blocks;
    // Returning false keeps the search going, so the blocks are gathered from the whole grid, each
    // by its first cell.
    grid_.any(grid_.all(), [&](int r, int c) {
      if (grid_.isFirstOfBlock(r, c)) blocks.push_back(grid_.block(r, c));
      return false;
    });
    for (const bool isForward : {true, false}) {
      // The cursor is set once for each direction and isn't touched by the test again: each step
      // has to carry it on to the next block.
      CellCursor cursor{table_.get(), blocks.front().topRow, blocks.front().leftColumn};
      int fragment = -1;
      for (std::size_t k = 1; k < blocks.size(); ++k) {
        KxCellRange range;
        ASSERT_NE(findAdjacentCell(cursor, isForward, range, fragment), CellStep::Invalid);
        ASSERT_TRUE(range == blocks[k]) << i << " " << k << " " << range.topRow << " " << range.leftColumn;
        ASSERT_TRUE(grid_.isShownIn(fragment, range.topRow));
      }
      KxCellRange last;
      // One step more than there are blocks must report the end and still give the last block.
      ASSERT_EQ(findAdjacentCell(cursor, isForward, last, fragment), CellStep::AtEnd);
      ASSERT_TRUE(last == blocks.back()) << i;
      // Now the list runs from the last block to the first, as the backward pass needs it.
      std::reverse(blocks.begin(), blocks.end());
    }
    // Who begins among repeated labels stays there.
    const Place place = randomPlace();
    // Rows that the fragment owns are left out, because stepping from them may lead into another
    // part.
    if (grid_.row(place.row).part == place.fragment) continue;
    CellCursor cursor{table_.get(), place.row, place.column};
    KxCellRange range;
    int fragment = place.fragment;
    // The outcome isn't asked for, since the labels may offer no further block; the range must
    // then be the block where the step began.
    findAdjacentCell(cursor, random(2) == 0, range, fragment);
    ASSERT_EQ(fragment, place.fragment);
    ASSERT_TRUE(grid_.isShownIn(fragment, range.topRow) || range == grid_.block(place.row, place.column));
  }
}

TEST_F(CellPicking, GripsStandAroundWhatAPartShowsOfTheSelection) {
  view().setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 600, 400);
  table_ = std::make_unique<KxDbTable>();
  table_->setRowHeight(0, 8);
  table_->setColumnWidth(0, 20);
  table_->setNumRows(14);
  table_->setNumColumns(2);
  table_->setBreakSpacing(10);
  // Rows 0 to 5 form the first part, and the second repeats row 0 above row 6. With two columns of
  // 20 and a gap of 10, the second part begins at x = 50.
  table_->breakBefore({6}, 1, 0);
  table_->setSubSelection({0, 0, 0, 0});
  // The point tells which part is meant. The grips are the middles of the top, right, bottom and
  // left sides, then the lower right corner.
  EXPECT_TRUE(selectionGripPoints(*table_, {1, -1, 0}) ==
              (TablePoints{{10, 0, 0}, {20, -4, 0}, {10, -8, 0}, {0, -4, 0}, {20, -8, 0}}));
  // In the second part the same row stands above the others.
  EXPECT_TRUE(selectionGripPoints(*table_, {51, -20, 0})[0].isEqualTo({60, 0, 0}));

  table_->setSubSelection({12, 0, 13, 1});
  // Rows 12 and 13 aren't in the first part, so it has no grips and the selection stays whole.
  EXPECT_TRUE(selectionGripPoints(*table_, {1, -1, 0}).isEmpty());
  EXPECT_TRUE(table_->getSubSelection() == (KxCellRange{12, 0, 13, 1}));
  table_->setSubSelection({4, 1, 7, 1});
  // In the second part row 6 stands below the label, at y = -8, and the middle of column 1 is at
  // 50 + 20 + 10 = 80.
  EXPECT_TRUE(selectionGripPoints(*table_, {51, -20, 0})[0].isEqualTo({80, -8, 0}));
  // Asking for the grips has also cut the selection down to the rows of that part: 4 and 5 are
  // gone.
  EXPECT_TRUE(table_->getSubSelection() == (KxCellRange{6, 1, 7, 1}));
}

TEST_F(CellPicking, BordersAreFoundWithinTheAperture) {
  view().setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 600, 400);
  table_ = std::make_unique<KxDbTable>();
  table_->setRowHeight(0, 100);
  table_->setColumnWidth(0, 100);
  table_->setNumColumns(2);
  // Measures in pixels from the border between the two columns, halfway down a row 100 high, so
  // that the horizontal borders are far away.
  const auto hit = [&](double x) {
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * KxGePoint3d{100, -50, 0};
    return hitTestTableCell(*table_, {pixel.x + x, pixel.y, 0}, CellHitMode::BordersFirst);
  };
  EXPECT_TRUE(hit(4.9).isOnBorder);
  // A point on a border doesn't count as in a cell at the same time.
  EXPECT_FALSE(hit(4.9).isInCell());
  EXPECT_EQ(hit(5.1).column, 1);
  EXPECT_TRUE(hit(5.1).isInCell());
  // A larger aperture widens the reach: 9.9 pixels now hit the border, where 5.1 missed it before.
  host.variables.set(L"APERTURE", short{20});
  EXPECT_TRUE(hit(9.9).isOnBorder);
}

}  // namespace
