/*
 * Makes random edits to a table whose sums stand in its first column and in a second table, and
 * checks all the sums against a simple model after each step. The model gives every row and column
 * a number as its name, and its sums hold names instead of positions, so that inserting and
 * deleting only changes lists and sets. Each edit is one journal step, and a copy of the model is
 * kept for each, so that undo and redo can be compared too. At the end the drawing is stored,
 * loaded again and compared once more.
 */
#include <algorithm>
#include <map>
#include <set>

#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/block.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Rows and columns with names of their own, which stay with them wherever they go.
struct PlainSheet {
  // A sum knows its lines by their names.
  struct Sum {
    std::set<int> rows, columns;
  };

  // A new line belongs to the sums that it stands in, right behind or right before, but never to two that
  // begin and end there. Sums along one line, and those beside the last line that they count, stay as they
  // are; one cell is along the line in which the sum doesn't stand.
  void insert(std::set<int> Sum::*along, std::set<int> Sum::*across, int at, int name) {
    std::vector<int>& lines = along == &Sum::rows ? rows : columns;
    // No line is named 0, so 0 stands for the edge of the sheet, and no sum contains it.
    const int before = at > 0 ? lines[static_cast<std::size_t>(at) - 1] : 0,
              behind = at < static_cast<int>(lines.size()) ? lines[static_cast<std::size_t>(at)] : 0;
    std::vector<Sum*> ending, beginning;
    // A new line between two that the sum counts is taken in at once. One at its edge only puts
    // the sum on a list, because the lists of all sums have to be complete before anyone can tell
    // who gets the line.
    const auto look = [&](Sum& sum, int row) {
      // The row in which the sum itself stands. It is 0 for a sum in the other table, and for all
      // sums when a column is inserted.
      const int line = along == &Sum::rows ? row : 0;
      const std::set<int>& span = sum.*along;
      // A sum over nothing but its own row may grow by a column even if it counts a single one.
      // Sums in the other table never meet this, as their row is 0.
      const bool isBesideOneCell = along == &Sum::columns && sum.rows == std::set{row};
      // The last line by position, not by name, since names no longer follow the order of the
      // lines after an insertion. If the sum counts no line, there is nothing to point at, and
      // mayGrow stops at the size before it reads last.
      const auto last =
          std::find_if(lines.rbegin(), lines.rend(), [&](int each) { return span.contains(each); });
      const bool mayGrow = (span.size() > 1 || (span.size() == 1 && isBesideOneCell)) &&
                           !(sum.*across).empty() && *last != line;
      // With the rows 1 2 3 4 and a sum over 2 and 3, a row inserted at position 2 is inside, one
      // at 3 follows the end, and one at 1 precedes the beginning.
      if (span.contains(before) && span.contains(behind))
        (sum.*along).insert(name);
      else if (mayGrow && span.contains(before))
        ending.push_back(&sum);
      else if (mayGrow && span.contains(behind) && line != behind)
        beginning.push_back(&sum);
    };
    for (auto& [row, sum] : own) look(sum, row);
    for (auto& [row, sum] : others) look(sum, 0);
    // Sums that end at the new line have precedence. If one counts rows 1 and 2 and another rows 3
    // and 4 of the same column, a row between them goes to the first alone; if they have no column
    // in common, both get it.
    for (Sum* sum : beginning) {
      const auto isCounted = [&](const Sum* other) {
        return std::any_of((sum->*across).begin(), (sum->*across).end(),
                           [&](int line) { return (other->*across).contains(line); });
      };
      if (std::none_of(ending.begin(), ending.end(), isCounted)) (sum->*along).insert(name);
    }
    for (Sum* sum : ending) (sum->*along).insert(name);
    lines.insert(lines.begin() + at, name);
  }
  static void erase(std::vector<int>& lines, int at, const std::vector<std::set<int>*>& spans) {
    // The name has to leave the sums first, as the list can't tell it any more once the line is
    // gone.
    for (std::set<int>* span : spans) span->erase(lines[static_cast<std::size_t>(at)]);
    lines.erase(lines.begin() + at);
  }
  // The pointers lead into own and others, so they are good only until a sum is removed there.
  std::vector<std::set<int>*> spans(std::set<int> Sum::*lines) {
    std::vector<std::set<int>*> all;
    for (auto* sums : {&own, &others})
      for (auto& [place, sum] : *sums) all.push_back(&(sum.*lines));
    return all;
  }

  std::wstring valueOf(const Sum& sum) const {
    // A sum that has lost all its rows or columns shows ####, while one whose cells are merely
    // empty comes to 0. Numbers of deleted lines stay in the map, but no sum contains their names
    // any more.
    if (sum.rows.empty() || sum.columns.empty()) return L"####";
    int total = 0;
    for (const auto& [cell, number] : numbers)
      if (sum.rows.contains(cell.first) && sum.columns.contains(cell.second)) total += number;
    return std::to_wstring(total);
  }

  std::vector<int> rows, columns;
  std::map<std::pair<int, int>, int> numbers;  // by the names of their row and column
  std::map<int, Sum> own, others;              // in the first column by their rows; in the other table
};

// Sums in a table and beside it add up what they did, whatever happens to rows and columns.
class RandomMovedCells : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }
  // Draws a position from first to the last line, so there have to be more than first lines.
  int randomLine(const std::vector<int>& lines, int first = 0) {
    return first + random(static_cast<int>(lines.size()) - first);
  }

  KxDbObjectId addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const Table table(new KxDbTable);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    space->appendKxDbEntity(table.get());
    return table->objectId();
  }

  void writeSum() {
    // Column 0 is left to the sums, so that none of them can count itself or another.
    const int top = randomLine(sheet_.rows), left = randomLine(sheet_.columns, 1);
    const int bottom = randomLine(sheet_.rows, top), right = randomLine(sheet_.columns, left);
    PlainSheet::Sum sum;
    for (int row = top; row <= bottom; ++row) sum.rows.insert(sheet_.rows[static_cast<std::size_t>(row)]);
    for (int column = left; column <= right; ++column)
      sum.columns.insert(sheet_.columns[static_cast<std::size_t>(column)]);
    const std::wstring formula = L"Sum(" + cellName(top, left) + L":" + cellName(bottom, right) + L")";
    if (random(2) == 0) {
      const int row = randomLine(sheet_.rows);
      // A second sum in the same row takes the place of the first, here as in the cell.
      sheet_.own[sheet_.rows[static_cast<std::size_t>(row)]] = sum;
      writeTyped(*Table(table_, KxDb::kForWrite), row, 0, 0, (L"=" + formula).c_str());
    } else {
      const int row = random(kOthers);
      sheet_.others[row] = sum;
      writeTyped(*Table(other_, KxDb::kForWrite), row, 0, 0,
                 text::format(L"=Table(%llu).Evaluate(%s)", table_.number(), formula));
    }
  }

  void writeNumber() {
    const int row = randomLine(sheet_.rows), column = randomLine(sheet_.columns, 1), number = ++lastNumber_;
    sheet_.numbers[{sheet_.rows[static_cast<std::size_t>(row)],
                    sheet_.columns[static_cast<std::size_t>(column)]}] = number;
    Table(table_, KxDb::kForWrite)->setValue(row, column, 0, number);
  }

  void insertLine(bool isRow) {
    std::vector<int>& lines = isRow ? sheet_.rows : sheet_.columns;
    const int count = static_cast<int>(lines.size());
    // A row can go anywhere, but a column only behind the sums: with 3 columns, at is 1, 2 or 3.
    // The line to inherit from has to exist, so behind the last line it is the last one.
    const int at = isRow ? random(count + 1) : 1 + random(count), like = std::min(at, count - 1);
    const Table table(table_, KxDb::kForWrite);
    ASSERT_EQ(isRow ? table->insertRowsAndInherit(at, like, 1) : table->insertColumnsAndInherit(at, like, 1),
              Kstx::eOk);
    sheet_.insert(isRow ? &PlainSheet::Sum::rows : &PlainSheet::Sum::columns,
                  isRow ? &PlainSheet::Sum::columns : &PlainSheet::Sum::rows, at, ++lastName_);
  }

  void deleteLine(bool isRow) {
    std::vector<int>& lines = isRow ? sheet_.rows : sheet_.columns;
    // At least two rows and two columns remain, so there is still a column for numbers beside the
    // sums.
    if (lines.size() < 3) return;
    const int at = randomLine(lines, isRow ? 0 : 1);
    const Table table(table_, KxDb::kForWrite);
    ASSERT_EQ(isRow ? table->deleteRows(at, 1) : table->deleteColumns(at, 1), Kstx::eOk);
    // The sum in a deleted row goes with it. This comes before the call of spans, whose pointers
    // must not lead to a removed sum, and before the list loses the name of the row.
    if (isRow) sheet_.own.erase(lines[static_cast<std::size_t>(at)]);
    PlainSheet::erase(lines, at, sheet_.spans(isRow ? &PlainSheet::Sum::rows : &PlainSheet::Sum::columns));
  }

  void compare(const KxDbDatabase& database) const {
    // Finds the tables by their order in model space, not by their ids, because it also has to
    // work for the drawing that was read back. The table with the numbers was added first.
    const KxArray<KxDbObjectId> tables =
        KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId())->entityIds();
    const Table table(tables[0]), other(tables[1]);
    for (std::size_t row = 0; row < sheet_.rows.size(); ++row)
      if (const auto sum = sheet_.own.find(sheet_.rows[row]); sum != sheet_.own.end()) {
        ASSERT_EQ(table->textString(static_cast<int>(row), 0), sheet_.valueOf(sum->second).c_str());
      }
    for (const auto& [row, sum] : sheet_.others)
      ASSERT_EQ(other->textString(row, 0), sheet_.valueOf(sum).c_str());
  }

  static constexpr int kOthers = 4;
  RandomNumbers engine_;
  // Has to agree with the 4 rows and 3 columns that the test gives the table. Rows and columns
  // have separate names, so 1 may be one of each.
  PlainSheet sheet_{{1, 2, 3, 4}, {1, 2, 3}, {}, {}, {}};
  // These aren't part of the sheet and don't go back with an undo, so no name or number is given
  // twice.
  int lastName_ = 4, lastNumber_ = 0;
  KxDbObjectId table_, other_;
};

TEST_F(RandomMovedCells, StayInTheirSums) {
  table_ = addTable(4, 3);
  other_ = addTable(kOthers, 1);
  Journal& journal = drawing.database->state().journal;
  // The entry at present is the sheet as it is now, and those behind it are the steps that can be
  // redone.
  std::vector<PlainSheet> states{sheet_};
  std::size_t present = 0;
  for (int i = 0; i < 150; ++i) {
    const int kind = random(10);
    if (kind == 0 && present > 0) {
      journal.undo();
      bringFieldsUpToDate(*drawing.database);
      sheet_ = states[--present];
    } else if (kind == 1 && present + 1 < states.size()) {
      journal.redo();
      bringFieldsUpToDate(*drawing.database);
      sheet_ = states[++present];
    } else {
      // Kinds 0 and 1 get here if there is nothing to undo or redo, and write a sum like kinds 2
      // to 4. Kind 5 deletes a row, 6 a column, 7 inserts a row, 8 and 9 a column.
      journal.beginStep(L"change");
      writeNumber();  // another each time, so that there is a step to undo
      if (kind < 5) writeSum();
      if (kind > 6) insertLine(kind == 7);
      if (kind == 5 || kind == 6) deleteLine(kind == 5);
      vrdbEvaluateFields(drawing.database.get(), 32, true);
      journal.endStep();
      // A new step ends what could be redone. With 5 states and present at 2, present becomes 3,
      // states 0 to 2 remain, and the new one becomes number 3.
      states.resize(++present);
      states.push_back(sheet_);
    }
    compare(*drawing.database);
    // A failed assertion leaves only the helper it stands in, so the test has to stop by itself.
    if (HasFatalFailure()) return;
  }
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, toText(storedDrawing(*drawing.database))), Kstx::eOk);
  vrdbEvaluateFields(&read, 32, true);
  compare(read);
}

}  // namespace
