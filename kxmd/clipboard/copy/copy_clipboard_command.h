#pragma once

#include "kxbase/array.h"
#include "kxdb/database.h"

class COleDataSource;

enum class CopyKind { Copy, Cut, WithBasePoint };

// What a copy takes from a drawing, and the pictures that it puts beside the objects.
class CCopyClipboardCommand {
 public:
  explicit CCopyClipboardCommand(KxDbDatabase& source) : database(source) {}
  virtual ~CCopyClipboardCommand() = default;

  // What the user chooses. Both answer whether it is on the clipboard; only then it is cut.
  bool copySelection(CopyKind kind);
  bool copyCurrentSpace();
  // With all of the drawing or only these objects in the file, whose path is given back. On any failure there
  // is none. The base point is in user coordinates.
  bool writeToClipboard(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint, KxString& path,
                        bool onlyObjects);

  KxDbDatabase& database;
  bool bitmap = true;
  bool metafilePicture = false;
  bool enhancedMetafile = true;
  bool wholeSpace = false;  // all that the current space holds

 private:
  bool offer(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint, const KxString& path);
};

enum class CellCopyMode { Copy, Cut };

// The selected cells of the table. False when they aren't on the clipboard; then nothing is cut.
bool copyTableCellsToClipboard(CCopyClipboardCommand& copy, KxDbObjectId table, CellCopyMode mode);
