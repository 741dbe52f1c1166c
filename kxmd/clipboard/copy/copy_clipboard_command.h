#pragma once

#include <vector>

#include "afx/ole_data.h"
#include "kxbase/array.h"
#include "kxdb/database.h"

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

  // Which pictures are worth their time: of many objects only those that a running program takes.
  void choosePictures(const KxArray<KxDbObjectId>& ids);
  // The pictures as the clipboard holds them, with their size in hundredths of a millimetre; empty when there
  // is none.
  std::vector<BYTE> renderEnhMetafile(const KxArray<KxDbObjectId>& ids, SIZE& size);
  std::vector<BYTE> renderMetafilePicture(const KxArray<KxDbObjectId>& ids);
  bool renderBitmap(COleDataSource& source, const KxArray<KxDbObjectId>& ids);

  KxDbDatabase& database;
  bool bitmap = true;
  bool metafilePicture = false;
  bool enhancedMetafile = true;
  bool wholeSpace = false;  // all that the current space holds

 private:
  void offer(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& basePoint, const KxString& path);
};

enum class CellCopyMode { Copy, Cut };

// The selected cells of the table. False when they aren't on the clipboard; then nothing is cut.
bool copyTableCellsToClipboard(CCopyClipboardCommand& copy, KxDbObjectId table, CellCopyMode mode);
