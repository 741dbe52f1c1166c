#pragma once

// Cells of a table: rows and columns count from 0, and all sides are inclusive. A side of -1 isn't set.
struct KxCellRange {
  int topRow = -1;
  int leftColumn = -1;
  int bottomRow = -1;
  int rightColumn = -1;

  friend bool operator==(const KxCellRange&, const KxCellRange&) = default;
};

inline bool isKxCellRangeSame(const KxCellRange& a, const KxCellRange& b) { return a == b; }
