#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>

#include "kxcore/table_service.h"

class TableService : public CVrTableService {
 public:
  void insertBlock(const KxDbObjectId& table, const KxCellRange& range, int fragment, int option) override;
  void takeValue(const KxDbObjectId& table, int value) override;
  void editCell(const KxDbObjectId& table, int row, int column, int fragment, int content, bool typesOver,
                bool fromKey, bool selectsText) override;
  void runOperation(const KxDbObjectId& table, const KxCellRange& range, int fragment, int code) override;

  // Of the table whose cell is edited in place.
  std::optional<KxCellRange> editedCell() const { return edited_; }

  // What the operations do, by their codes, where a test needs them to do something.
  std::map<int, std::function<void(KxDbObjectId table, const KxCellRange& range)>> operations;

 private:
  struct Edit {
    KxDbObjectId table;
    int row, column, fragment, content;
    bool typesOver, atEnd, selectsText;
  };

  void runEdits();
  void run(const Edit& edit);

  std::deque<Edit> edits_;
  bool isEditing_ = false;
  std::optional<KxCellRange> edited_;
};
