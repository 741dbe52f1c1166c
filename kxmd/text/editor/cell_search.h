#pragma once

#include <optional>

#include "kxdb/table.h"

// A cell of a table, in the fragment where the user sees it.
struct CellPlace {
  int row = -1;
  int column = -1;
  int fragment = -1;

  friend bool operator==(const CellPlace&, const CellPlace&) = default;
};

// Where keys lead from a cell that is edited. Locked cells are passed over; a merged block counts as its
// first cell.
class CellSearch {
 public:
  CellSearch(const KxDbTable& table, const CellPlace& from) : table_(table), from_(from) {}

  // In reading order; none from the block that holds the table's last cell.
  std::optional<CellPlace> next() const;
  std::optional<CellPlace> previous() const;
  // Towards higher rows or lower ones. Labels that a fragment repeats are never left.
  enum class Way { Higher, Lower };
  std::optional<CellPlace> vertical(Way way) const;

  // For arrow keys, which don't leave repeated labels either.
  std::optional<CellPlace> right() const;
  std::optional<CellPlace> left() const;

  // Whether nothing lies below, as the user sees the table.
  bool isInLastRow() const;

 private:
  std::optional<CellPlace> place(int row, int column) const;
  bool isLocked(int row, int column) const;
  // The labels among which the cell is shown, when it is in one.
  KxArray<int> labelsAround() const;

  const KxDbTable& table_;
  const CellPlace from_;
};
