#pragma once

#include "host/links/list_rows.h"

// Where the rows of a list have gone since a table showed them. A row is known by its words, and found again
// where exactly one had them and one has them now. Where several have the same words, all texts count, but
// for a column that counts 1, 2, 3.
class RowMoves {
 public:
  RowMoves() = default;  // all have stayed
  // There is room for as many rows as there were. In some, or beside them, the table has something of its
  // own.
  RowMoves(const ListRows& before, const ListRows& now, const std::vector<bool>& isUsed);

  // Each row has a place of its own. Those that aren't found get the ones that are left, in their order,
  // first those with the same words.
  const std::vector<int>& places() const { return places_; }
  int to(int row) const { return isInside(row) ? places_[static_cast<std::size_t>(row)] : row; }
  bool isFound(int row) const { return !isInside(row) || isFound_[static_cast<std::size_t>(row)]; }

  // Whether rows of the list have come, gone or changed places.
  bool haveChanged() const { return haveChanged_; }
  bool areInPlace() const;

  // Leaves all where they were; only those are found that the list has there.
  void stay();

 private:
  bool isInside(int row) const { return row >= 0 && row < static_cast<int>(places_.size()); }

  std::vector<int> places_;
  std::vector<bool> isFound_;
  bool haveChanged_ = false;
};
