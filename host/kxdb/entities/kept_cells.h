#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/kxdb/file/shared_members.h"
#include "kxdb/table_cells.h"

// A part of a table's cells as it was: the table's own one for as long as that hasn't changed, and then its
// record.
class KeptCellPart {
 public:
  explicit KeptCellPart(const std::shared_ptr<KxDbCellPart>& table);

  // The table that has it leaves it.
  void leave(KxDbCellPart& table);
  // The same when memory has run out.
  void take(std::vector<KxDbTableCell>& cells) noexcept;
  // For a table that has it from now on.
  static std::shared_ptr<KxDbCellPart> shown(const std::shared_ptr<KeptCellPart>& kept);

  std::vector<KxDbTableCell> cells() const;
  // What it takes beside the table.
  std::size_t size() const { return record_ ? record_->size() : 0; }
  int count() const { return count_; }

  // Null when there is none. The same one may be that of other rows, with the same cells.
  const std::string* record() const;
  const int firstRow, lastRow;

 private:
  std::weak_ptr<KxDbCellPart> table_;
  const int count_;
  std::shared_ptr<const std::string> record_;  // of rows from 0 on
  std::vector<KxDbTableCell> cells_;
};

class KeptCells : public KxDbSharedMembers {
 public:
  explicit KeptCells(std::vector<std::shared_ptr<KeptCellPart>> held) : parts(std::move(held)) {}
  void writeTo(KxDbDwgFiler& filer) const override;
  bool isSame(const KxDbSharedMembers& other) const override;
  std::size_t size() const override;

  const std::vector<std::shared_ptr<KeptCellPart>> parts;
};
