#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/table.h"

// Finds the range that holds a cell, of several that don't meet.
class RangeIndex {
 public:
  void add(const KxCellRange& range, int number);
  // The number of the range; -1 when there is none.
  int find(int row, int column) const;
  // Whether one reaches into the row.
  bool hasAny(int row) const {
    return row >= 0 && static_cast<std::size_t>(row) < rows_.size() &&
           !rows_[static_cast<std::size_t>(row)].empty();
  }

 private:
  struct Span {
    int left, right, number;
  };
  std::vector<std::vector<Span>> rows_;
};

// Where the rows and columns of a table lie, and what its cells belong to: all that would take a walk over
// the table to find.
class TableGrid {
 public:
  // Rows that stand one after the other.
  struct Band {
    int first, last;
    double start;  // from the beginning of the fragment
  };
  struct Fragment {
    double offset;  // along the table's direction
    std::vector<Band> bands;
  };

  explicit TableGrid(const KxDbTable& table, const KxArray<KxCellRange>& merges,
                     const KxArray<KxDbTableLink>& links, const KxArray<int>& breakRows, int topLabels,
                     int bottomLabels);

  // From one row or column up to another one.
  double rowsBetween(int first, int end) const { return starts(rowStarts_, end) - starts(rowStarts_, first); }
  double columnsBetween(int first, int end) const {
    return starts(columnStarts_, end) - starts(columnStarts_, first);
  }
  double width() const { return columnStarts_.back(); }
  double height() const { return rowStarts_.back(); }

  int fragmentOf(int row) const;
  // Of the band in which a fragment shows its own rows.
  const Band& ownRows(int fragment) const;
  // The band of a fragment that shows the row; null when there is none.
  const Band* bandWith(int fragment, int row) const;

  RangeIndex merges;
  RangeIndex links;
  std::vector<Fragment> fragments;

 private:
  static double starts(const std::vector<double>& sums, int i) { return sums[static_cast<std::size_t>(i)]; }

  std::vector<double> rowStarts_, columnStarts_;
  std::vector<int> firstRows_;  // of each fragment
};

// A table's axes in space.
struct TableFrame {
  explicit TableFrame(const KxDbTable& table);

  KxGePoint3d at(double along, double down) const { return origin + direction * along + advance * down; }

  KxGePoint3d origin;
  KxGeVector3d direction;  // of a row
  KxGeVector3d advance;    // from row to row
};
