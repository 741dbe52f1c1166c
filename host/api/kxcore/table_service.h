#pragma once

#include "kxcore/system.h"
#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"

// What the host does with the cells of tables for whoever lets the user edit them. Nothing is answered.
class CVrTableService : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrTableService";

  enum Operation : int {
    kEditBorders = 0,
    kEditDataFormat = 1,
    kEditLink = 2,  // or make one
    kShowProperties = 3,
    kMatchCell = 4,
    kManageCellStyles = 5,
    kCreateCellStyle = 6,
    kUpdateLink = 7,
    kWriteLink = 8,
    kOpenLinkFile = 9,
    kDetachLink = 10,
    kInsertSum = 11,
    kInsertAverage = 12,
    kInsertCount = 13,
    kInsertCellValue = 14,
    kInsertEquation = 15,
    kSaveCellStyle = 16,
    kUpdateExtraction = 17,
    kEditExtraction = 18,
    kShowQuickProperties = 19,
    kSelectionMoved = 20,
    kMakeTableStyle = 22,  // of the whole table
    kUseTableStyle = 23    // for new tables
  };

  virtual void insertBlock(const KxDbObjectId& table, const KxCellRange& range, int fragment, int option) = 0;
  virtual void takeValue(const KxDbObjectId& table, int value) = 0;
  // Has the user edit a content of a cell in place, once whatever runs now has ended. An index after the last
  // one means a new content. Its text may be selected first, for whoever only names the cell.
  virtual void editCell(const KxDbObjectId& table, int row, int column, int fragment, int content,
                        bool typesOver, bool fromKey, bool selectsText) = 0;
  virtual void runOperation(const KxDbObjectId& table, const KxCellRange& range, int fragment,
                            int operation) = 0;
};
