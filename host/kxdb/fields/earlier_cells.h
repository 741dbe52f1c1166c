#pragma once

#include <memory>
#include <optional>
#include <utility>
#include <vector>

class KxDbSharedMembers;
class KxDbTable;

// What formulas read of a table's cells, as it was at some time.
class EarlierCells {
 public:
  using Place = std::pair<int, int>;  // a row and a column

  // Of a table that is gone when there is none.
  explicit EarlierCells(const KxDbTable* table);

  // Where cells say something else now; none when any of them may, since rows or columns came or went. Their
  // fields may have other results all the same.
  std::optional<std::vector<Place>> changesTo(const EarlierCells& now) const;

 private:
  int rows_ = 0, columns_ = 0;
  std::shared_ptr<const KxDbSharedMembers> cells_;
};
