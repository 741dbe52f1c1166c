#pragma once

#include "kxdb/database.h"
#include "tables/cells/cell_ranges.h"

// What a paste knows of its source and its target.
class CPasteClipboardCommand {
 public:
  explicit CPasteClipboardCommand(KxDbDatabase& target) : database(target) {}
  virtual ~CPasteClipboardCommand() = default;

  // Into the selected cells of the table. False when nothing was pasted.
  bool pasteIntoTableCell(KxDbObjectId table);

  KxDbDatabase& database;
  TableCellRange sourceCellRange;  // of the table that was copied
  bool linkedExcelSheet = false;
  bool wpsSpreadsheet = false;
  bool drawingRefused = false;  // no other contents are tried then
};
