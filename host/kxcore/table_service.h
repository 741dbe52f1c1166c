#pragma once

#include <deque>
#include <functional>
#include <map>
#include <optional>

#include "kxcore/table_service.h"

class KxDbMText;

class TableService : public CVrTableService {
 public:
  void insertBlock(const KxDbObjectId& table, const KxCellRange& range, int fragment, int option) override;
  void takeValue(const KxDbObjectId& table, int value) override;
  void editCell(const KxDbObjectId& table, int row, int column, int fragment, int content, bool typesOver,
                bool fromKey, bool selectsText) override;
  void runOperation(const KxDbObjectId& table, const KxCellRange& range, int fragment, int code) override;

  // The table whose cell is edited in place; null when none is.
  KxDbObjectId editedTable() const { return edited_ ? edited_->table : KxDbObjectId(); }
  std::optional<KxCellRange> editedCell() const {
    return edited_ ? std::optional(rangeOf(*edited_)) : std::nullopt;
  }
  // To be called when the edit of that cell has ended, and before anything else happens.
  void goOnIn(int row, int column);
  // Puts what was typed so far into that cell; false when none is edited.
  bool keepInCell(const KxDbMText& text) const;

  // What the operations do, by their codes, where a test needs them to do something.
  std::map<int, std::function<void(KxDbObjectId table, const KxCellRange& range)>> operations;

 private:
  struct Edit {
    KxDbObjectId table;
    int row, column, fragment, content;
    bool typesOver, atEnd, selectsText;
  };

  static KxCellRange rangeOf(const Edit& edit) { return {edit.row, edit.column, edit.row, edit.column}; }
  void runEdits();
  void run(const Edit& edit);
  static void write(const Edit& edit, const KxDbMText& text);

  std::deque<Edit> edits_;
  bool isEditing_ = false;
  std::optional<Edit> edited_;
};
