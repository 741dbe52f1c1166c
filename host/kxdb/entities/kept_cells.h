#pragma once

#include <memory>
#include <string>
#include <vector>

#include "host/kxdb/file/shared_members.h"
#include "kxdb/table_cells.h"

// A part of a table's cells as it is kept for undo: the table's own one for as long as that hasn't changed, and
// then its record.
class KeptCellPart {
 public:
  // The table that has it leaves it, when memory has run out with its cells as they are.
  void pack(const std::vector<KxDbTableCell>& cells);
  void take(std::vector<KxDbTableCell>& cells) noexcept;
  // For a table that has it from now on.
  static std::shared_ptr<KxDbCellPart> shown(const std::shared_ptr<KeptCellPart>& kept);

  std::vector<KxDbTableCell> cells() const;
  std::string record() const;
  std::size_t size() const { return packed_.size(); }

  std::weak_ptr<KxDbCellPart> table;

 private:
  std::string packed_;
  std::vector<KxDbTableCell> unpacked_;
};

class KeptCells : public KxDbSharedMembers {
 public:
  explicit KeptCells(std::vector<std::shared_ptr<KeptCellPart>> held) : parts(std::move(held)) {}
  void writeTo(KxDbDwgFiler& filer) const override;
  bool isSame(const KxDbSharedMembers& other) const override;
  std::size_t size() const override;

  const std::vector<std::shared_ptr<KeptCellPart>> parts;
};
