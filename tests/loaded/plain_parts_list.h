/*
 * Models a table with merged cells and formulas, so that its contents and results after an edit
 * can be worked out by simple means. Cells lie in rows, merged ranges in blocks, and each formula
 * keeps the ranges it names. Edits of lines first settle what becomes of blocks and then rewrite
 * every range, while copying and moving leave the references to shiftNamed() and follow(). Results
 * aren't stored: resultOf() and valuesOf() call each other through the formulas until they reach
 * plain numbers. Rows and columns count from 0, and both ends of a range belong to it.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "kxdb/cell_names.h"
#include "kxdb/cell_range.h"
#include "strings/format.h"

// A table that counts, as plainly as it can be: each formula is worked out from all cells whenever it is
// asked.
struct PlainPartsList {
  // Cells that a formula names, in its own table or in the one that shows files.
  struct Named {
    // The range then lies in ofFiles. Inserting, erasing and moving in this table leave it alone,
    // but shiftNamed() shifts it in copies like any other.
    bool areOfFiles = false;
    KxCellRange cells;
    // Once set, no method here takes it back; the edits pass the range by, and the formula has no
    // result.
    bool areGone = false;
    bool areFixed = false;  // by dollar signs

    friend bool operator==(const Named&, const Named&) = default;
  };

  struct Cell {
    // A Sum reads only the first entry of named, a Product multiplies the first cell of every
    // entry, and Area and Length come from the radius and name nothing.
    enum Kind { Empty, Number, Text, Sum, Product, Area, Length } kind = Empty;
    double number = 0;
    std::vector<Named> named;
    std::wstring behind;  // typed behind a formula

    // Area and Length don't count, since they name no cells; resultOf() answers them before it
    // asks this.
    bool isFormula() const { return kind == Sum || kind == Product; }
    friend bool operator==(const Cell&, const Cell&) = default;
  };

  // What a cell is to the formulas that name it.
  struct Value {
    // The two that aren't numbers differ for a Sum: it skips a Text but fails with a Failed one. A
    // Product fails with either.
    enum Kind { Number, Text, Failed } kind = Number;
    double number = 0;
  };

  std::vector<std::vector<Cell>> rows;
  // They don't overlap. The contents are in the first cell, and merge() empties the others.
  // moveRanges() drops a block that has shrunk to one cell.
  std::vector<KxCellRange> blocks;           // of merged cells
  // Needs at least one row as soon as a formula names it, because the number of columns is read
  // from the first.
  std::vector<std::vector<double>> ofFiles;  // what the other table shows
  std::vector<double> exchanged;             // what its first column last had in common with its file
  double radius = 1;
  bool isInFeet = false;

  friend bool operator==(const PlainPartsList&, const PlainPartsList&) = default;

  int rowCount() const { return static_cast<int>(rows.size()); }
  // Read from the first row, so there must always be one, and all rows must be equally long.
  int columnCount() const { return static_cast<int>(rows[0].size()); }
  Cell& at(int row, int column) {
    return rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
  }
  const Cell& at(int row, int column) const {
    return rows[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
  }

  template <typename Visit>
  static void forEach(const KxCellRange& range, Visit visit) {
    // Goes row by row. A range whose last line is before its first visits nothing, which takeIn()
    // relies on.
    for (int row = range.topRow; row <= range.bottomRow; ++row)
      for (int column = range.leftColumn; column <= range.rightColumn; ++column) visit(row, column);
  }
  KxCellRange all() const { return {0, 0, rowCount() - 1, columnCount() - 1}; }
  template <typename Visit>
  void forEachNamed(Visit visit) {
    forEach(all(), [&](int row, int column) {
      for (Named& named : at(row, column).named) visit(named);
    });
  }
  // In this table, by one kind of formula.
  template <typename Visit>
  void forEachNamedBy(Cell::Kind kind, Visit visit) {
    // Ranges in the other table and those already gone are left out, so visitors can change the
    // cells without asking.
    forEach(all(), [&](int row, int column) {
      for (Named& named : at(row, column).named)
        if (at(row, column).kind == kind && !named.areOfFiles && !named.areGone) visit(named);
    });
  }

  // --- merged cells

  static bool doMeet(const KxCellRange& a, const KxCellRange& b) {
    // True if they share at least one cell: rows 0 to 1 and 1 to 2 meet, rows 0 to 1 and 2 to 3
    // don't.
    return a.topRow <= b.bottomRow && b.topRow <= a.bottomRow && a.leftColumn <= b.rightColumn &&
           b.leftColumn <= a.rightColumn;
  }
  static bool isWithin(const KxCellRange& inner, const KxCellRange& outer) {
    return inner.topRow >= outer.topRow && inner.bottomRow <= outer.bottomRow &&
           inner.leftColumn >= outer.leftColumn && inner.rightColumn <= outer.rightColumn;
  }
  bool hasBlockIn(const KxCellRange& range) const {
    return std::any_of(blocks.begin(), blocks.end(),
                       [&](const KxCellRange& block) { return doMeet(block, range); });
  }
  // For a cell that isn't merged this is the cell alone, so callers needn't tell the two apart.
  KxCellRange blockAt(int row, int column) const {
    const KxCellRange cell{row, column, row, column};
    for (const KxCellRange& block : blocks)
      if (doMeet(block, cell)) return block;
    return cell;
  }
  // Tells beforehand whether merge() would empty a cell that holds something. merge() itself
  // doesn't ask.
  bool losesContents(const KxCellRange& range) const {
    bool loses = false;
    forEach(range, [&](int row, int column) {
      const bool isFirst = row == range.topRow && column == range.leftColumn;
      loses = loses || (!isFirst && at(row, column).kind != Cell::Empty);
    });
    return loses;
  }
  // The range must not meet another block, which hasBlockIn() can tell.
  void merge(const KxCellRange& range) {
    forEach(range, [&](int row, int column) {
      if (row != range.topRow || column != range.leftColumn) at(row, column) = {};
    });
    blocks.push_back(range);
  }

  // --- rows and columns

  struct Axis {
    // Pointers to the members that bound a range, so that the same code serves rows and columns.
    // Which of the two an axis is can be told from first.
    int KxCellRange::*first;
    int KxCellRange::*last;
  };
  static constexpr Axis kRows{&KxCellRange::topRow, &KxCellRange::bottomRow},
      kColumns{&KxCellRange::leftColumn, &KxCellRange::rightColumn};

  template <typename Change>
  void moveRanges(Change change) {
    // The change adjusts a range and returns false if nothing is left of it. Blocks are then
    // dropped, also when only one cell remains, whereas named ranges are marked as gone and stay
    // with their formula.
    std::vector<KxCellRange> kept;
    for (KxCellRange block : blocks)
      if (change(block) && (block.topRow < block.bottomRow || block.leftColumn < block.rightColumn))
        kept.push_back(block);
    blocks = kept;
    forEachNamed([&](Named& named) {
      if (!named.areOfFiles && !named.areGone) named.areGone = !change(named.cells);
    });
  }

  void insert(const Axis& axis, int place, int count) {
    const auto lines = static_cast<std::size_t>(count);
    // Has to be known before the lines go in, as the counts change then.
    const bool isAtEnd = place == (axis.first == kRows.first ? rowCount() : columnCount());
    if (axis.first == kRows.first)
      rows.insert(rows.begin() + place, lines, std::vector<Cell>(rows[0].size()));
    else
      for (auto& row : rows) row.insert(row.begin() + place, lines, Cell());
    // Lines added at the end move no range, not even one that names cells beyond the edge; such
    // cells simply come into being.
    if (!isAtEnd)
      moveRanges([&](KxCellRange& range) {
        // With 2 lines at place 3, a range from 2 to 4 becomes 2 to 6, and one from 3 to 4 becomes
        // 5 to 6.
        if (range.*axis.first >= place) range.*axis.first += count;
        if (range.*axis.last >= place) range.*axis.last += count;
        return true;
      });
    // Comes after the moving: grow() looks for sums that end just before place, and for those that
    // began at it and now begin at place + count.
    grow(axis, place, count);
  }
  // Sums take in new lines at their edges, but not two of them that begin and end there.
  void grow(const Axis& axis, int place, int count) {
    const Axis& other = axis.first == kRows.first ? kColumns : kRows;
    std::vector<Named*> beginning;
    std::vector<KxCellRange> ending;
    forEach(all(), [&](int row, int column) {
      Cell& cell = at(row, column);
      const int line = axis.first == kRows.first ? row : column;
      if (cell.kind != Cell::Sum || cell.named[0].areOfFiles || cell.named[0].areGone) return;
      KxCellRange& cells = cell.named[0].cells;
      // A sum over a single line doesn't grow, and neither does one that stands in the last line
      // it names.
      if (cells.*axis.first == cells.*axis.last || cells.*axis.last == line) return;
      // A sum over 1 to 3 with 2 lines put in at 4 becomes 1 to 5. One over 4 to 6 has been moved
      // to 6 to 8 and would become 4 to 8, but it has to wait until all sums that end here are
      // known.
      if (lastShown(cells, axis) == place - 1) {
        ending.push_back(cells);
        cells.*axis.last = place + count - 1;
      } else if (cells.*axis.first == place + count && line != place + count) {
        beginning.push_back(&cell.named[0]);
      }
    });
    // A sum that ends at the new lines goes first. One that begins there takes them in only if no
    // such sum lies in any of the same columns, or rows for the other axis.
    for (Named* named : beginning)
      if (std::none_of(ending.begin(), ending.end(), [&](const KxCellRange& cells) {
            return cells.*other.first <= named->cells.*other.last &&
                   named->cells.*other.first <= cells.*other.last;
          }))
        named->cells.*axis.first = place;
  }
  // A range that holds the first cell of a block shows as much as the block does: with a block
  // from 3 to 4, a range that ends at 3 reaches 4.
  int lastShown(const KxCellRange& cells, const Axis& axis) const {
    int last = cells.*axis.last;
    for (const KxCellRange& block : blocks)
      if (isWithin({block.topRow, block.leftColumn, block.topRow, block.leftColumn}, cells))
        last = std::max(last, block.*axis.last);
    return last;
  }

  // What a merged block shows goes on to the first cell that is left of it, for who names it too.
  void keepBlocks(const Axis& axis, int first, int last) {
    const Axis& other = axis.first == kRows.first ? kColumns : kRows;
    for (const KxCellRange& block : blocks) {
      // Only blocks that begin in the erased lines and go on behind them matter, as they would
      // lose the cell with their contents.
      if (block.*axis.first < first || block.*axis.first > last || block.*axis.last <= last) continue;
      KxCellRange left = block;
      left.*axis.first = last + 1;
      at(left.topRow, left.leftColumn) = at(block.topRow, block.leftColumn);
      // A sum that counted the first cell, starts at the same edge across and is no wider than the
      // block has to reach the cell that takes over. With a block in rows 2 to 4 and row 2 erased,
      // a sum over 0 to 2 is stretched to 3 and ends up as 0 to 2 again.
      forEachNamedBy(Cell::Sum, [&](Named& named) {
        KxCellRange& cells = named.cells;
        if (cells.*axis.first <= block.*axis.first && cells.*axis.last >= block.*axis.first &&
            cells.*other.first == block.*other.first && cells.*other.last <= block.*other.last)
          cells.*axis.last = std::max(cells.*axis.last, last + 1);
      });
    }
    forEachNamedBy(Cell::Sum, [&](Named& named) { leaveOutBlocks(named, axis, first, last); });
    // A single cell stands for all that is merged with it.
    forEachNamedBy(Cell::Product, [&](Named& named) {
      // Nothing to do if the block isn't touched, or if it goes completely, for then erase() marks
      // the range as gone. Otherwise the product names the first cell that will be left: with a
      // block in rows 2 to 4 and row 3 erased, one that named row 3 now names row 2.
      KxCellRange block = blockAt(named.cells.topRow, named.cells.leftColumn);
      if (block.*axis.first > last || block.*axis.last < first ||
          (block.*axis.first >= first && block.*axis.last <= last))
        return;
      if (block.*axis.first >= first) block.*axis.first = last + 1;
      named.cells = {block.topRow, block.leftColumn, block.topRow, block.leftColumn};
    });
  }
  // Where others named only cells that the block covered, they go on without what it shows, unless they name
  // cells on all sides of it.
  void leaveOutBlocks(Named& named, const Axis& axis, int first, int last) const {
    for (std::size_t i = 0; i < blocks.size() && !named.areGone; ++i) {
      const KxCellRange& block = blocks[i];
      if (block.*axis.first < first || block.*axis.first > last || block.*axis.last <= last) continue;
      // Here left is what remains of the block and cells what remains of the range, both still
      // counted as before the erasing.
      KxCellRange left = block, cells = named.cells;
      left.*axis.first = last + 1;
      cells.*axis.first = std::max(cells.*axis.first, last + 1);
      const auto has = [](const KxCellRange& range, const KxCellRange& of) {
        return isWithin({of.topRow, of.leftColumn, of.topRow, of.leftColumn}, range);
      };
      // Only a sum that didn't count the contents before, but would now that they have moved into
      // its range, needs to be cut.
      if (has(named.cells, block) || !has(cells, left)) continue;
      for (const auto& [along, across] : {std::pair(kRows, kColumns), std::pair(kColumns, kRows)}) {
        // Cutting along one axis works only if the range is no wider than the block across it;
        // otherwise the other axis is tried. With a block in rows 2 to 4 of one column and row 2
        // erased, a sum over rows 3 to 6 of that column is cut to 5 to 6.
        if (cells.*across.first < left.*across.first || cells.*across.last > left.*across.last) continue;
        if (cells.*along.first == left.*along.first)
          cells.*along.first = left.*along.last + 1;
        else if (cells.*along.last <= left.*along.last)
          cells.*along.last = left.*along.first - 1;
        else
          break;
        named.cells = cells;
        named.areGone = cells.*along.first > cells.*along.last;
        // The increment of the loop turns this into 0, so all blocks are looked at again. It comes
        // to an end because the range gets smaller each time.
        i = static_cast<std::size_t>(-1);  // another block may stand at the border now
        break;
      }
    }
  }
  // Erases from first to last, both included, and must leave at least one row. keepBlocks() has to
  // run first, while the cells are still there and have their old numbers.
  void erase(const Axis& axis, int first, int last) {
    keepBlocks(axis, first, last);
    if (axis.first == kRows.first)
      rows.erase(rows.begin() + first, rows.begin() + last + 1);
    else
      for (auto& row : rows) row.erase(row.begin() + first, row.begin() + last + 1);
    const int count = last - first + 1;
    moveRanges([&](KxCellRange& range) {
      int& from = range.*axis.first;
      int& to = range.*axis.last;
      if (first <= from && to <= last) return false;
      if (from > last)
        from -= count;
      else if (from >= first)
        from = first;
      if (to > last)
        to -= count;
      else if (to >= first)
        to = first - 1;
      return true;
    });
  }

  // --- copies

  using Cells = std::vector<std::vector<Cell>>;
  // Empties the cells but leaves blocks and the formulas that name them as they are; follow() sees
  // to the latter.
  Cells cut(const KxCellRange& range) {
    const Cells taken = copy(range);
    forEach(range, [&](int row, int column) { at(row, column) = {}; });
    return taken;
  }
  Cells copy(const KxCellRange& range) const {
    Cells taken;
    for (int row = range.topRow; row <= range.bottomRow; ++row) {
      const auto& cells = rows[static_cast<std::size_t>(row)];
      taken.emplace_back(cells.begin() + range.leftColumn, cells.begin() + range.rightColumn + 1);
    }
    return taken;
  }
  // Writes over what is there and doesn't enlarge the table, so the copy has to fit at this place.
  void paste(const Cells& copied, int row, int column) {
    for (std::size_t i = 0; i < copied.size(); ++i)
      for (std::size_t k = 0; k < copied[i].size(); ++k)
        at(row + static_cast<int>(i), column + static_cast<int>(k)) = copied[i][k];
  }
  static void shift(KxCellRange& range, int rows, int columns) {
    range = {range.topRow + rows, range.leftColumn + columns, range.bottomRow + rows,
             range.rightColumn + columns};
  }
  // The formulas of copies name the cells that are as far away.
  static void shiftNamed(Cells& copied, int rows, int columns) {
    for (auto& line : copied)
      for (Cell& cell : line)
        for (Named& named : cell.named) {
          // Ranges with dollar signs stay where they are, as do those already gone.
          if (named.areFixed || named.areGone) continue;
          shift(named.cells, rows, columns);
          // Only cells before the first row or column are lost at once. Those beyond the other
          // edges are kept, and valuesOf() finds out whether they exist.
          named.areGone = named.cells.topRow < 0 || named.cells.leftColumn < 0;
        }
  }
  // All formulas go on naming the cells that were moved, and so do ranges of which whole rows or columns have
  // gone on along them over empty cells.
  void follow(const KxCellRange& moved, int down, int right) {
    forEachNamed([&](Named& named) {
      if (named.areOfFiles || named.areGone) return;
      // A range that was moved as a whole goes along in any direction. One that was moved in part
      // can only be stretched, and only if the move was straight and covered its full width
      // across.
      if (isWithin(named.cells, moved))
        shift(named.cells, down, right);
      else if (right == 0 && moved.leftColumn <= named.cells.leftColumn &&
               moved.rightColumn >= named.cells.rightColumn)
        takeIn(named.cells, moved, kRows, down);
      else if (down == 0 && moved.topRow <= named.cells.topRow && moved.bottomRow >= named.cells.bottomRow)
        takeIn(named.cells, moved, kColumns, right);
    });
  }
  void takeIn(KxCellRange& range, const KxCellRange& moved, const Axis& axis, int by) const {
    // The moved part of the range at its new place. If rows 1 to 3 are named and row 3 moves down
    // by 2, this is row 5, the cells between are row 4, and if that is empty the range becomes 1
    // to 5.
    const int first = std::max(range.*axis.first, moved.*axis.first) + by,
              last = std::min(range.*axis.last, moved.*axis.last) + by;
    if (first > last) return;
    KxCellRange between = range, all = range;
    between.*axis.first = by > 0 ? range.*axis.last + 1 : last + 1;
    between.*axis.last = by > 0 ? first - 1 : range.*axis.first - 1;
    all.*axis.first = std::min(range.*axis.first, first);
    all.*axis.last = std::max(range.*axis.last, last);
    bool isEmpty = true;
    // If the new place touches or overlaps the range, nothing lies between. No cell is visited
    // then, and the range is stretched.
    forEach(between, [&](int row, int column) { isEmpty = isEmpty && at(row, column).kind == Cell::Empty; });
    if (isEmpty) range = all;
  }

  // --- what is shown

  double length() const { return 2 * std::numbers::pi * radius; }
  // A square foot has 12 * 12 = 144 square inches. The length isn't converted.
  double area() const { return std::numbers::pi * radius * radius / (isInFeet ? 144 : 1); }

  // None for a formula that has no result.
  std::optional<double> resultOf(int row, int column, std::set<std::pair<int, int>> asked = {}) const {
    const Cell& cell = at(row, column);
    if (cell.kind == Cell::Area) return area();
    if (cell.kind == Cell::Length) return length();
    if (!cell.isFormula()) return cell.number;
    // A cell met again on the way down names itself in the end and has no result. The set is a
    // copy for each call, so two formulas may name the same cell side by side without counting as
    // a circle.
    if (!asked.insert({row, column}).second) return std::nullopt;
    if (cell.kind == Cell::Sum) {
      const auto values = valuesOf(cell.named[0], asked);
      if (!values) return std::nullopt;
      double sum = 0;
      for (const Value& value : *values) {
        // A failed cell spoils the whole sum, while texts are passed over and empty cells count as
        // 0.
        if (value.kind == Value::Failed) return std::nullopt;
        if (value.kind == Value::Number) sum += value.number;
      }
      return sum;
    }
    // Starts from the factor that formulaOf() writes at the end: 50 and 4 give 2.
    double product = 0.01;
    for (const Named& named : cell.named) {
      const auto values = valuesOf(named, asked);
      // A product names single cells, so the first value is the one that counts, and it must be a
      // number.
      if (!values || values->front().kind != Value::Number) return std::nullopt;
      product *= values->front().number;
    }
    return product;
  }

  // Writes a sum as =Sum(first:last) and a product as its cells with *0.01 behind them. Rows are
  // counted from 1 in the text, so row 1 here is written as 2.
  std::wstring formulaOf(const Cell& cell, unsigned long long tableOfFiles) const {
    std::wstring formula = L"=";
    for (const Named& named : cell.named) {
      const std::wstring dollar = named.areFixed ? L"$" : L"";
      const auto name = [&](int row, int column) {
        return dollar + columnLetters(column) + dollar + std::to_wstring(row + 1);
      };
      std::wstring cells = name(named.cells.topRow, named.cells.leftColumn);
      if (cell.kind == Cell::Sum)
        cells = L"Sum(" + cells + L":" + name(named.cells.bottomRow, named.cells.rightColumn) + L")";
      // A sum over the other table has to be wrapped in Evaluate, while a single cell is named
      // directly behind the table.
      if (named.areOfFiles)
        cells = text::format(cell.kind == Cell::Sum ? L"Table(%llu).Evaluate(%s)" : L"Table(%llu).%s",
                             tableOfFiles, cells);
      formula += cells + (cell.kind == Cell::Product ? L"*" : L"");
    }
    return cell.kind == Cell::Product ? formula + L"0.01" : formula;
  }

 private:
  // None for cells that aren't there.
  std::optional<std::vector<Value>> valuesOf(const Named& named,
                                             const std::set<std::pair<int, int>>& asked) const {
    const int rowsThere = named.areOfFiles ? static_cast<int>(ofFiles.size()) : rowCount(),
              columnsThere = named.areOfFiles ? static_cast<int>(ofFiles[0].size()) : columnCount();
    // The ends before the first row or column aren't looked at, since shiftNamed() marks such
    // ranges as gone.
    if (named.areGone || named.cells.bottomRow >= rowsThere || named.cells.rightColumn >= columnsThere)
      return std::nullopt;
    std::vector<Value> values;
    forEach(named.cells, [&](int row, int column) {
      if (named.areOfFiles)
        values.push_back(
            {Value::Number, ofFiles[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)]});
      else
        values.push_back(valueOf(row, column, asked));
    });
    return values;
  }

  Value valueOf(int row, int column, const std::set<std::pair<int, int>>& asked) const {
    const Cell& cell = at(row, column);
    if (cell.kind == Cell::Text) return {Value::Text, 0};
    // A formula with pcs behind it counts as a text even if it has no result, except when the cell
    // is already being worked out. Then it belongs to a circle and has to fail, so that the
    // formulas around the circle fail as well.
    const auto result = resultOf(row, column, asked);
    // A currency belongs to the number; with anything else behind it, it is a text.
    if (cell.behind == L" pcs" && (result || !asked.contains({row, column}))) return {Value::Text, 0};
    return result ? Value{Value::Number, *result} : Value{Value::Failed, 0};
  }
};
