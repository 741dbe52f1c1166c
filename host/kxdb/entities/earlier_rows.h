#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "kxdb/table.h"

// Tells which rows of a table are as they were when somebody looked at them last, so that he need only look
// at the others. Styles and the results of fields may have changed all the same.
class EarlierRows {
 public:
  static constexpr int kNone = -1;

  // Whether its columns are those of then, and all else that rows have in common.
  bool isLaidOutLike(const KxDbTable& table) const { return basis_ == Basis(table); }
  // Where each row stood then; kNone for those that have changed.
  std::vector<int> find(const KxDbTable& table) const;
  void keep(const KxDbTable& table);

 private:
  // What the texts of all rows are laid out by.
  struct Basis {
    explicit Basis(const KxDbTable& table);
    friend bool operator==(const Basis&, const Basis&) = default;

    KxArray<KxDbTableLine> columns;
    KxDbObjectId style;
    KxGeVector3d direction, normal;
    int flow;
    double scale;
  };

  void findSameRows(const KxDbTable& table, std::vector<int>& earlier) const;
  void leaveChangedBlocks(const KxDbTable& table, std::vector<int>& earlier) const;

  std::optional<Basis> basis_;
  KxArray<KxDbTableLine> lines_;
  KxArray<KxCellRange> merges_;
  std::shared_ptr<const KxDbSharedMembers> cells_;
};
