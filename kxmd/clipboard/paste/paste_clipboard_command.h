#pragma once

#include <memory>
#include <vector>

#include "clipboard/paste/brought_records.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "tables/cells/cell_ranges.h"
#include "win/types.h"

class KxDbOle2Frame;
struct SelfReference;

enum class PasteAs {
  Objects,
  Block,
  Original,  // objects where they were copied
  Chosen     // in the form that the user chooses
};

// Hands files that were copied to the host, which does with them what it does with dropped ones. Answers
// whether the clipboard has any.
bool dropClipboardFiles();
void tellNothingToPaste();

// What a paste knows of its source and its target.
class CPasteClipboardCommand {
 public:
  explicit CPasteClipboardCommand(KxDbDatabase& target) : database(target) {}
  virtual ~CPasteClipboardCommand() = default;

  // Answers whether something was put into the drawing.
  bool run(PasteAs mode);
  // Into the selected cells of the table. False when nothing was pasted.
  bool pasteIntoTableCell(KxDbObjectId table);
  // Copied objects as a reference to a new block in no drawing; null when there are none.
  std::unique_ptr<KxDbEntity> pasteClipboardDrawing(PasteAs mode, bool forTable);

  KxDbDatabase& database;
  TableCellRange sourceCellRange;  // of the table that was copied
  bool linkedExcelSheet = false;
  bool wpsSpreadsheet = false;
  bool drawingRefused = false;  // no other contents are tried then

 private:
  void probeSpreadsheets();

  // What the clipboard has, as a new entity in no drawing; null when there is nothing to place.
  std::unique_ptr<KxDbEntity> getObject(PasteAs mode);
  std::unique_ptr<KxDbEntity> insertDrawingAsBlock(KxString path, PasteAs mode, bool forTable,
                                                   bool fromOtherDrawing);
  std::unique_ptr<KxDbEntity> pasteEmbeddedDrawing();
  std::unique_ptr<KxDbEntity> pasteTextOrObject() const;
  void scaleObject(KxDbOle2Frame& frame, PasteAs mode) const;
  KxString drawingOfCells(const KxString& copied);
  void refuse(const SelfReference& self);
  void eraseNewBlock();

  // Answers false when the user gives up.
  bool place(KxDbEntity& entity) const;
  void explode(KxDbObjectId reference) const;

  KxDbObjectId newBlock;  // that this paste has made
  BroughtRecords brought_;
};
