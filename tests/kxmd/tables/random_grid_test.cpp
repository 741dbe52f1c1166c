/*
 * Applies the same random change to a database table and to a simple grid model, then checks that
 * the two still agree. run fixes the flow direction and alternates step and compare for up to 5000
 * rounds, ending at the first failure. step draws what to do, and each change writes its expected
 * result into grid_ by simple rules. compare works its expectations out of grid_ alone and holds
 * them against the table functions. earlier_ holds a copy of grid_ for each journal step that can
 * be undone, so the two histories must grow, shrink and be emptied together.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "tables/cells/range_operations.h"
#include "tables/links/data_links.h"
#include "tests/kxmd/tables/plain_grid.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Does the same to a table and to a plain grid.
class RandomGrid : public DocumentTest {
 protected:
  // Links are numbered from 0 to kLinks - 1. The same number is what remains when a cell's link
  // value in the grid is divided by kLinks.
  static constexpr int kLinks = 3;

  // Nothing is written to grid_ here, so a new table must already be what a default PlainGrid
  // describes.
  RandomGrid() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    const KxDbObjectPointer<KxDbDictionary> named(drawing.database->namedObjectsDictionaryId(),
                                                  KxDb::kForWrite);
    for (int i = 0; i < kLinks; ++i) {
      const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
      // The dictionary key below, not this name, is how linkId finds the link again, also after
      // the drawing was reopened.
      link->setName(text::format(L"%d", i));
      named->setAt(text::format(L"link %d", i), link.get());
    }
  }

  int random(int count) { return randomBelow(engine_, count); }

  KxDbDatabase& database() const { return *drawing.database; }
  // Ids aren't kept between steps: copy replaces the table by its clone, and saveAndReopen reads
  // the database anew. Taking the last entity works because the clone is appended behind its
  // source.
  KxDbObjectId tableId() const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(database().modelSpaceId())->entityIds().last();
  }
  KxDbObjectId linkId(int number) const {
    KxDbObjectId id;
    KxDbObjectPointer<KxDbDictionary>(database().namedObjectsDictionaryId())
        ->getAt(text::format(L"link %d", number), id);
    return id;
  }

  // Adds as many lines as the widened range covers, or a single one if that range is just one cell
  // or block. With rows 1 to 2 and Before, two rows go in at 1 and take after row 1; with After
  // they go in at 3 and take after row 2.
  void insert(KxDbTable& table, const KxCellRange& range) {
    const bool areRows = random(2) == 0;
    const TableSide side = random(2) == 0 ? TableSide::Before : TableSide::After;
    const KxCellRange whole = grid_.whole(range);
    const bool isSingle = grid_.block(whole.topRow, whole.leftColumn) == whole;
    // Keeps the grid small. With six lines or fewer, an insertion can at most double them, so
    // there are never more than twelve. Returning here leaves both sides as they were.
    if ((areRows ? grid_.rowCount() : grid_.columnCount()) > 6) return;
    KxCellRange moved = range;
    const bool isBefore = side == TableSide::Before;
    if (areRows) {
      const int count = isSingle ? 1 : whole.bottomRow - whole.topRow + 1;
      const int like = isBefore ? whole.topRow : whole.bottomRow, at = isBefore ? like : like + 1;
      ASSERT_EQ(insertBesideRange(table, moved, TableLines::Rows, side), Kstx::eOk);
      grid_.insertRows(at, like, count);
    } else {
      const int count = isSingle ? 1 : whole.rightColumn - whole.leftColumn + 1;
      const int like = isBefore ? whole.leftColumn : whole.rightColumn, at = isBefore ? like : like + 1;
      ASSERT_EQ(insertBesideRange(table, moved, TableLines::Columns, side), Kstx::eOk);
      grid_.insertColumns(at, like, count);
    }
  }

  // Deletes the lines of the range as drawn, without widening it to whole blocks.
  void remove(KxDbTable& table, const KxCellRange& range) {
    const int rows = range.bottomRow - range.topRow + 1, columns = range.rightColumn - range.leftColumn + 1;
    if (random(2) == 0) {
      // A table must keep at least one line. Deleting 3 of 3 rows has to fail and 2 of 3 has to
      // succeed, and a refusal must leave the grid unchanged too.
      const bool isPossible = rows < grid_.rowCount();
      ASSERT_EQ(table.deleteRows(range.topRow, rows) == Kstx::eOk, isPossible);
      if (isPossible) grid_.eraseRows(range.topRow, range.bottomRow);
    } else {
      const bool isPossible = columns < grid_.columnCount();
      ASSERT_EQ(table.deleteColumns(range.leftColumn, columns) == Kstx::eOk, isPossible);
      if (isPossible) grid_.eraseColumns(range.leftColumn, range.rightColumn);
    }
  }

  void merge(KxDbTable& table, const KxCellRange& range) {
    // Gives the values 1 to 3, as random answers numbers below its argument.
    const auto way = static_cast<CellMerge>(1 + random(3));
    const KxCellRange whole = grid_.whole(range);
    // A question is expected only if a cell that would be covered by another holds text. The
    // answer is queued just for that case, so input and question stay paired.
    const bool isAsked = grid_.any(whole, [&](int r, int c) {
      return !PlainGrid::isFirstOfMerge(whole, way, r, c) && !grid_.at(r, c).text.empty();
    });
    if (isAsked) user({L"!click yes"});
    // The table gets the range as drawn while the grid gets the widened one, so mergeRange has to
    // widen it by itself for the two to agree.
    mergeRange(table, range, way);
    grid_.merge(whole, way);
  }

  void unmerge(KxDbTable& table, const KxCellRange& range) {
    table.unmergeCells(range.topRow, range.bottomRow, range.leftColumn, range.rightColumn);
    grid_.unmerge(range);
  }

  void write(KxDbTable& table, const KxCellRange& range) {
    // About one text in four is empty, which takes the path through deleteContent. Before the two
    // colons, text still means the namespace, since variables are ignored in that lookup.
    const std::wstring text = random(4) == 0 ? L"" : text::format(L"t%d", random(1000));
    if (text.empty())
      table.deleteContent(range.topRow, range.leftColumn);
    else
      table.setValue(range.topRow, range.leftColumn, 0, text);
    // The text belongs to exactly this cell, even if it lies inside a block and isn't its first.
    grid_.at(range.topRow, range.leftColumn).text = text;
  }

  void lock(KxDbTable& table, const KxCellRange& range) {
    const bool isLocked = random(2) == 0;
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c) {
        // Clears the lowest bit and sets it again from isLocked, keeping the other bits: a state
        // of 5 becomes 4 when unlocked and stays 5 when locked. compareCells reads the same bit.
        table.setCellState(r, c, (table.cellState(r, c) & ~1) | isLocked);
        grid_.at(r, c).isLocked = isLocked;
      }
  }

  // Puts a data link on the range. A link that the range merely touches goes away as a whole,
  // including its cells outside the range, and those cells are unlocked. This must happen before
  // the new values are written, or the loop would take the new link for an old one.
  void link(KxDbTable& table, const KxCellRange& range) {
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c)
        if (grid_.at(r, c).link != 0)
          grid_.forEach(grid_.around(r, c, &PlainGrid::Cell::link), [](PlainGrid::Cell& cell) {
            cell.link = 0;
            cell.isLocked = false;
          });
    const int number = random(kLinks);
    ASSERT_EQ(table.setDataLink(range, linkId(number), true), Kstx::eOk);
    // Every placement gets a value of its own that still tells which link feeds it. Link 2 gets 3
    // + 2 = 5 the first time and 6 + 2 = 8 the next, and both leave 2 when divided by 3. Two
    // neighbouring ranges fed by one link thus stay apart, and 0 remains free for cells without a
    // link.
    nextLink_ += kLinks;
    grid_.forEach(range, [&](PlainGrid::Cell& cell) {
      cell.link = nextLink_ + number;
      cell.isLocked = true;
    });
  }

  // Splits the table into parts, with up to two label rows at the top and the bottom, and replaces
  // whatever split there was.
  void breakUp(KxDbTable& table) {
    const int rows = grid_.rowCount();
    const int top = random(3), bottom = random(3);
    KxArray<int> breaks;
    // Breaks stay clear of the label rows, and there is none before row 0. With 8 rows, 2 top
    // labels and no bottom ones, rows 2 to 7 can begin a part.
    for (int r = std::max(top, 1); r <= rows - std::max(bottom, 1); ++r)
      if (random(3) == 0) breaks.append(r);
    // Without a break there are no label rows either, so both sides then get zeros.
    const bool isBroken = !breaks.isEmpty();
    ASSERT_EQ(table.breakBefore(breaks, isBroken ? top : 0, isBroken ? bottom : 0), Kstx::eOk);
    int part = 0;
    for (int r = 0; r < rows; ++r) {
      // Adds 1 at each row that begins a part. Breaks at 2 and 5 give part 0 to rows 0 and 1, part
      // 1 to rows 2 to 4, and part 2 to the rest.
      part += breaks.contains(r);
      PlainGrid::Row& row = grid_.rows[static_cast<std::size_t>(r)];
      row.part = part;
      row.isTopLabel = isBroken && r < top;
      row.isBottomLabel = isBroken && r >= rows - bottom;
    }
  }

  // grid_ isn't changed and compare doesn't look at sizes. What this checks is that sizing leaves
  // texts, blocks, links and parts alone, and that it can be undone among the other changes. The
  // sizes drawn run from 1 to 9, so none is zero.
  void resize(KxDbTable& table, const KxCellRange& range) {
    sizeRangeEqually(table, range, random(2) == 0 ? TableLines::Rows : TableLines::Columns);
    table.setRowHeight(range.topRow, 1 + random(9));
    table.setColumnWidth(range.leftColumn, 1 + random(9));
  }

  // Takes back one to three steps, newest first, or fewer if earlier_ runs out.
  void undo() {
    Journal& journal = database().state().journal;
    const int steps = 1 + random(3);
    for (int i = 0; i < steps && !earlier_.empty(); ++i) {
      journal.undo();
      grid_ = earlier_.back();
      earlier_.pop_back();
    }
    // Drops what is left of the journal along with the older grids. Emptying just one of them
    // would pair later undos with the wrong grid.
    journal.discard();
    earlier_.clear();
  }

  // grid_ stays as it is, so the table that is read back has to equal the one that was saved.
  // Grids from before the reading no longer belong to steps that undo may take back.
  void saveAndReopen() {
    ASSERT_EQ(database().saveAs(L"C:\\table.dwg"), Kstx::eOk);
    ASSERT_EQ(database().readDwgFile(L"C:\\table.dwg"), Kstx::eOk);
    earlier_.clear();
  }

  // Clones the table and erases the source, so that all later steps work on the clone. The source
  // has to live until the cloning is done.
  void copy() {
    const KxDbObjectId before = tableId();
    KxDbIdMapping mapping;
    ASSERT_EQ(kxdbDeepCloneObjects({before}, database().modelSpaceId(), mapping), Kstx::eOk);
    KxDbObjectPointer<KxDbTable>(before, KxDb::kForWrite)->erase();
    // An undo past this point would bring back the source or take away the clone, which no grid in
    // earlier_ describes.
    database().state().journal.discard();
    earlier_.clear();
  }

  // Of 40 equally likely numbers, 0 saves, 1 copies, 2 to 4 undo, 5 breaks the table up, and the
  // other 34 draw from the list of changes. The first three deal with the journal on their own and
  // return before a step is begun.
  void step() {
    const int kind = random(40);
    if (kind == 0) return saveAndReopen();
    if (kind == 1) return copy();
    if (kind < 5) return undo();
    const PlainGrid before = grid_;
    Journal& journal = database().state().journal;
    const std::size_t done = journal.done();
    journal.beginStep(L"");
    {
      // The scope ends before endStep, so the table is closed again while the step is still open.
      const KxDbObjectPointer<KxDbTable> table(tableId(), KxDb::kForWrite);
      const KxCellRange range = randomRange(engine_, grid_);
      // All entries share one signature, so one index picks any of them. insert and write stand
      // here twice and are drawn twice as often as the rest. breakUp takes no range and is called
      // apart.
      void (RandomGrid::*const changes[])(KxDbTable&, const KxCellRange&) = {
          &RandomGrid::insert,  &RandomGrid::insert, &RandomGrid::remove, &RandomGrid::merge,
          &RandomGrid::unmerge, &RandomGrid::write,  &RandomGrid::write,  &RandomGrid::lock,
          &RandomGrid::link,    &RandomGrid::resize};
      if (kind == 5)
        breakUp(*table);
      else
        (this->*changes[random(std::size(changes))])(*table, range);
    }
    journal.endStep();
    // A change that was refused or had no effect may add no journal step. Its grid is then not
    // kept, or the next undo would go back one grid too few.
    if (journal.done() > done) earlier_.push_back(before);
  }

  // The sizes come first and end the comparison if they differ, since everything after them uses
  // grid indexes on the table.
  void compare() {
    const KxDbObjectPointer<KxDbTable> table(tableId());
    ASSERT_EQ(table->numRows(), grid_.rowCount());
    ASSERT_EQ(table->numColumns(), grid_.columnCount());
    compareCells(*table);
    compareBreaks(*table);
    for (int i = 0; i < 2; ++i) compareRange(*table, randomRange(engine_, grid_));
  }

  // One walk over the grid checks text and lock of each cell and gathers the blocks and linked
  // ranges that the table has to report, in the order of the walk.
  void compareCells(const KxDbTable& table) {
    TableCellRanges blocks, expected;
    collectRangeBlocks(table, blocks, {});
    std::map<int, std::vector<KxCellRange>> links;
    grid_.any(grid_.all(), [&](int r, int c) {
      const PlainGrid::Cell& cell = grid_.at(r, c);
      EXPECT_EQ(table.textString(r, c), cell.text.c_str());
      EXPECT_EQ((table.cellState(r, c) & 1) != 0, cell.isLocked) << r << " " << c;
      if (grid_.isFirstOfBlock(r, c)) expected.append(grid_.block(r, c));
      // A linked range is added only at its top left cell, so it counts once however many cells it
      // has. Ranges fed by the same link gather under its number.
      const KxCellRange linked = grid_.around(r, c, &PlainGrid::Cell::link);
      if (cell.link != 0 && linked.topRow == r && linked.leftColumn == c)
        links[cell.link % kLinks].push_back(linked);
      // Ends the walk at the first cell that differs, which keeps the output short.
      return HasFailure();
    });
    EXPECT_TRUE(blocks == expected);
    TableLinkRanges found;
    EXPECT_EQ(collectTableLinkRanges(table, found), !links.empty());
    EXPECT_EQ(found.size(), links.size());
    for (int number = 0; number < kLinks; ++number) {
      const auto own = links.find(number);
      KxArray<KxDbObjectId> tables;
      // Checks the way back from link to table: the table is named exactly when at least one of
      // its cells is fed by this link.
      collectReferencedTables(linkId(number), tables);
      EXPECT_EQ(tables.contains(table.objectId()), own != links.end());
      if (own == links.end()) continue;
      TableCellRanges ranges;
      for (const KxCellRange& range : own->second) ranges.append(range);
      EXPECT_TRUE(found[linkId(number)] == ranges);
    }
  }

  void compareBreaks(const KxDbTable& table) {
    KxArray<KxArray<int>> fragments;
    KxArray<int> top, bottom;
    kxdbGetTableBreakInfo(&table, fragments, top, bottom);
    KxArray<KxArray<int>> parts;
    KxArray<int> topLabels, bottomLabels;
    for (int r = 0; r < grid_.rowCount(); ++r) {
      // Lists are added until there is one for the row's part. Appending to the last list is right
      // because part numbers don't fall from one row to the next.
      const PlainGrid::Row& row = grid_.row(r);
      while (parts.length() <= row.part) parts.append(KxArray<int>());
      parts.last().append(r);
      if (row.isTopLabel) topLabels.append(r);
      if (row.isBottomLabel) bottomLabels.append(r);
    }
    EXPECT_TRUE(fragments == parts);
    EXPECT_TRUE(top == topLabels);
    EXPECT_TRUE(bottom == bottomLabels);
  }

  // Checks the queries that decide what can be done with a range. The range may cut through
  // blocks, and whole is the same range widened until it no longer does.
  void compareRange(const KxDbTable& table, const KxCellRange& range) {
    const KxCellRange whole = grid_.whole(range);
    KxCellRange normalized = range;
    EXPECT_EQ(normalizeCellRange(table, normalized), whole != range);
    EXPECT_TRUE(normalized == whole);

    // A block's lock is read at its first cell only; the lock bits of covered cells don't count
    // here.
    const auto isLocked = [&](int r, int c) { return grid_.isFirstOfBlock(r, c) && grid_.at(r, c).isLocked; };
    // Nothing is left to merge if the range is already one cell or block, and one locked cell or
    // block forbids the rest.
    EXPECT_EQ(canMergeRange(table, range),
              grid_.block(whole.topRow, whole.leftColumn) != whole && !grid_.any(whole, isLocked));
    const auto isMerged = [&](int r, int c) { return grid_.at(r, c).block != 0; };
    const auto isMergedAndLocked = [&](int r, int c) { return isMerged(r, c) && isLocked(r, c); };
    // Only locked blocks stand in the way. A locked cell that isn't merged doesn't prevent
    // unmerging the others.
    EXPECT_EQ(canUnmergeRange(table, range),
              grid_.any(whole, isMerged) && !grid_.any(whole, isMergedAndLocked));

    const KxCellRange all = grid_.all();
    const auto linkOf = [&](int r, int c) { return grid_.at(r, c).link; };
    // Lines cut a link if they hold some of its cells but not all, which shows in the union being
    // larger than the lines. Row 2 cuts a link on rows 1 to 3, while rows 1 to 3 take it away
    // entirely.
    const auto cutsLink = [&](const KxCellRange& lines) {
      return grid_.any(lines, [&](int r, int c) {
        return linkOf(r, c) != 0 &&
               unionCellRanges(lines, grid_.around(r, c, &PlainGrid::Cell::link)) != lines;
      });
    };
    const KxCellRange rows{range.topRow, 0, range.bottomRow, all.rightColumn},
        columns{0, range.leftColumn, all.bottomRow, range.rightColumn};
    // The last index stands for the line count less one, as does the difference on the left. Of
    // three rows, 0 to 2 gives 2 < 2, which is false, so the last rows can't all go. The count
    // uses the widened range, but the link test uses the lines as drawn.
    EXPECT_EQ(canDeleteRowsOrColumns(table, range, TableLines::Rows),
              whole.bottomRow - whole.topRow < all.bottomRow && !cutsLink(rows));
    EXPECT_EQ(canDeleteRowsOrColumns(table, range, TableLines::Columns),
              whole.rightColumn - whole.leftColumn < all.rightColumn && !cutsLink(columns));

    // A link that feeds a cell of the rows and one of the row beside them.
    for (const bool isBefore : {true, false}) {
      const int row = isBefore ? range.topRow - 1 : range.bottomRow + 1,
                column = isBefore ? range.leftColumn - 1 : range.rightColumn + 1;
      // The neighbour's index is tested first, because linkOf would otherwise reach outside the
      // grid. At an edge there is no neighbour and the answer is false.
      EXPECT_EQ(linkSpansRowBeside(table, range, isBefore),
                row >= 0 && row < grid_.rowCount() && grid_.any(rows, [&](int r, int c) {
                  return linkOf(r, c) != 0 && linkOf(r, c) == linkOf(row, c);
                }));
      EXPECT_EQ(linkSpansColumnBeside(table, range, isBefore),
                column >= 0 && column < grid_.columnCount() && grid_.any(columns, [&](int r, int c) {
                  return linkOf(r, c) != 0 && linkOf(r, c) == linkOf(r, column);
                }));
    }

    // Asks the first cell of the block, so a covered cell counts as linked only if its block does.
    const auto isBlockLinked = [&](int r, int c) {
      const KxCellRange block = grid_.block(r, c);
      return linkOf(block.topRow, block.leftColumn) != 0;
    };
    EXPECT_EQ(rangeHasLinkedCell(table, range), grid_.any(whole, isBlockLinked));
    std::set<int> links;
    // Returning false makes the walk visit every cell; it is used here as a plain loop.
    grid_.any(whole, [&](int r, int c) {
      if (linkOf(r, c) != 0) links.insert(linkOf(r, c));
      return false;
    });
    // A new link needs a range without linked blocks and with at least one unlocked cell or block.
    // Otherwise the range may touch just one link, and its top left cell must be linked.
    const bool isFree = !grid_.any(whole, isBlockLinked) && grid_.any(whole, [&](int r, int c) {
      return grid_.isFirstOfBlock(r, c) && !grid_.at(r, c).isLocked;
    });
    EXPECT_EQ(canTakeDataLink(table, range),
              isFree || (links.size() == 1 && linkOf(whole.topRow, whole.leftColumn) != 0));
  }

  void run(int flow) {
    KxDbObjectPointer<KxDbTable>(tableId(), KxDb::kForWrite)->setFlowDirection(flow);
    // The direction is set before testing begins and must not be undone, and the journal has to
    // start as empty as earlier_.
    database().state().journal.discard();
    for (int i = 0; i < 5000 && !HasFailure(); ++i) {
      step();
      compare();
      if (HasFailure()) ADD_FAILURE() << "in step " << i;
    }
  }

  PlainGrid grid_;
  // The oldest grid comes first. Each is the state before its journal step.
  std::vector<PlainGrid> earlier_;
  int nextLink_ = 0;
  RandomNumbers engine_;
};

// grid_ is never told the direction, so row numbers, parts and labels have to come out the same in
// both.
TEST_F(RandomGrid, StaysThatOfATableWhoseRowsRunDown) { run(KxDbTable::kRowsRunDown); }
TEST_F(RandomGrid, StaysThatOfATableWhoseRowsRunUp) { run(KxDbTable::kRowsRunUp); }

}  // namespace
