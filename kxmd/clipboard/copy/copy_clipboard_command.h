#pragma once

#include "kxdb/database.h"

// What a copy takes from a drawing, and the pictures that it puts beside the objects.
class CCopyClipboardCommand {
 public:
  explicit CCopyClipboardCommand(KxDbDatabase& source) : database(source) {}
  virtual ~CCopyClipboardCommand() = default;

  KxDbDatabase& database;
  bool bitmap = true;
  bool metafilePicture = false;
  bool enhancedMetafile = true;
  bool wholeSpace = false;  // all that the current space holds
};

enum class CellCopyMode { Copy, Cut };

// The selected cells of the table. False when they aren't on the clipboard; then nothing is cut.
bool copyTableCellsToClipboard(CCopyClipboardCommand& copy, KxDbObjectId table, CellCopyMode mode);
