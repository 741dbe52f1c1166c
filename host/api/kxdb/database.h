#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxdb/header_variables.h"
#include "kxdb/open.h"

class DrawingState;
class KxDbDatabaseReactor;
class KxDbDictionary;
class KxDbDimStyleTableRecord;
class KxDbLayerStateManager;
class KxDbTransactionManager;
class KxDbUndoController;

// A drawing.
class KxDbDatabase : public KxRxObject {
  KXRX_DECLARE(KxDbDatabase)

 public:
  // Without its default contents the drawing is only good for reading a file into it.
  explicit KxDbDatabase(bool buildDefaultDrawing = true, bool noDocument = false);
  ~KxDbDatabase() override;
  KxDbDatabase(const KxDbDatabase&) = delete;
  KxDbDatabase& operator=(const KxDbDatabase&) = delete;

#define KXDB_HEADER_ACCESS(Type, name, setter, initial) \
  KxDbMemberValue<Type> name() const;                   \
  Kstx::ErrorStatus setter(const KxDbMemberValue<Type>& value);
  KXDB_HEADER_VARIABLES(KXDB_HEADER_ACCESS, KXDB_NOTHING)
#undef KXDB_HEADER_ACCESS

  // What new dimensions look like: the current style with the drawing's own changes to it, which go with the
  // next choice of a style.
  Kstx::ErrorStatus getDimstyleData(KxDbDimStyleTableRecord* data) const;
  Kstx::ErrorStatus setDimstyleData(const KxDbDimStyleTableRecord* data);
  double dimscale() const;
  Kstx::ErrorStatus setDimscale(double scale);

  // Whether drawings that show this one may edit it in its place.
  bool xrefEditEnabled() const;
  Kstx::ErrorStatus setXrefEditEnabled(bool enabled);

  // The table of the class, for example KxDbLayerTable; null when drawings have no such table.
  KxDbObjectId symbolTableId(const KxRxClass* tableClass) const;
  template <typename Table>
  Kstx::ErrorStatus getSymbolTable(Table*& table, KxDb::OpenMode mode = KxDb::kForRead) const {
    return kxdbOpenObject(table, symbolTableId(Table::desc()), mode);
  }
  KxDbObjectId namedObjectsDictionaryId() const;
  Kstx::ErrorStatus getNamedObjectsDictionary(KxDbDictionary*& dictionary,
                                              KxDb::OpenMode mode = KxDb::kForRead) const;

  KxDbObjectId visualStyleDictionaryId() const;

  KxDbObjectId modelSpaceId() const;
  KxDbObjectId paperSpaceId() const;
  // The one in which the user works.
  KxDbObjectId currentSpaceId() const;
  KxDbObjectId layerZero() const;
  KxDbObjectId byLayerLinetype() const;
  KxDbObjectId byBlockLinetype() const;
  KxDbObjectId continuousLinetype() const;
  KxDbObjectId globalMaterial() const;

  // Leaves only those ids that nothing in the drawing uses, other than the table or the dictionary they
  // stand in.
  Kstx::ErrorStatus purge(KxArray<KxDbObjectId>& ids) const;

  // Takes an object without an owner; it stays open for writing.
  Kstx::ErrorStatus addKxDbObject(KxDbObject* object);
  Kstx::ErrorStatus getKxDbObjectId(KxDbObjectId& id, KxDbHandle handle) const;

  // Replaces all contents; on any failure they stay.
  Kstx::ErrorStatus readDwgFile(const KxString& fileName);
  // On any failure the file stays as it was.
  Kstx::ErrorStatus saveAs(const KxString& fileName);
  // Where the drawing was last read or saved; empty for a new one.
  KxString getFilename() const;
  KxString originalFileName() const { return getFilename(); }
  // Reads an exchange file in the place of all contents.
  Kstx::ErrorStatus dxfIn(const KxString& fileName) { return readDwgFile(fileName); }

  // Copies what stands in the model space of another drawing into this one's. The transform takes it from
  // that drawing's coordinate system. Nothing is copied when that fails.
  Kstx::ErrorStatus insert(const KxGeMatrix3d& transform, KxDbDatabase* source, bool preserveSource = true);
  // Makes a new block of it, as it stands there; the drawing's insertion base is the block's origin.
  Kstx::ErrorStatus insert(KxDbObjectId& blockId, const KxString& blockName, KxDbDatabase* source,
                           bool preserveSource = true);

  // Makes a new drawing, the caller's, with copies of entities in its model space, all that they use, and
  // this drawing's variables. The copies stay where they are; the base point becomes the insertion base.
  // What refers to an object that isn't copied refers to none.
  Kstx::ErrorStatus wblock(KxDbDatabase*& output, const KxArray<KxDbObjectId>& ids,
                           const KxGePoint3d& basePoint) const;

  KxDbLayerStateManager* getLayerStateManager() const;
  KxDbTransactionManager* transactionManager() const;
  KxDbUndoController* undoController() const;
  // Whether changes go into the undo history.
  bool undoRecording() const;
  void disableUndoRecording(bool disable);

  void addReactor(KxDbDatabaseReactor* reactor) const;
  void removeReactor(KxDbDatabaseReactor* reactor) const;

  // The host's own part.
  DrawingState& state() const { return *state_; }

 private:
  std::unique_ptr<DrawingState> state_;
};

// Not 0 when the drawing has changes that no file holds.
int kxdbGetDbmod(const KxDbDatabase* database);
void kxdbSetDbmod(KxDbDatabase* database, int value);
