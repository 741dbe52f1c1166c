#pragma once

#include <deque>
#include <functional>
#include <map>

#include "kxcore/table_service.h"

class TableService : public CVrTableService {
 public:
  void insertBlock(const KxDbObjectId& table, const KxCellRange& range, int fragment, int option) override;
  void takeValue(const KxDbObjectId& table, int value) override;
  void editCell(const KxDbObjectId& table, int row, int column, int fragment, int content, bool typesOver,
                bool fromKey, bool flag) override;
  void runOperation(const KxDbObjectId& table, const KxCellRange& range, int fragment, int code) override;

  // What the operations do, by their codes, where a test needs them to do something.
  std::map<int, std::function<void(KxDbObjectId table, const KxCellRange& range)>> operations;

 private:
  struct Edit {
    KxDbObjectId table;
    int row, column, fragment, content;
    bool typesOver, atEnd;
  };

  void runEdits();
  static void run(const Edit& edit);

  std::deque<Edit> edits_;
  bool isEditing_ = false;
};
