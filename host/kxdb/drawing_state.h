#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "host/kxdb/entities/filled_hatches.h"
#include "host/kxdb/erased_objects.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/name_index.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/undo.h"
#include "host/kxgi/drawn_extents.h"
#include "kxdb/imp_date.h"
#include "kxdb/reactor.h"
#include "platform/machine/walk_list.h"

// What the host keeps for each drawing beside its objects.
class DrawingState {
 public:
  // To be called with every change of an object.
  void noteChange(const KxDbObject& object);

  std::map<KxDbHandle, KxDbObjectId> objects;
  // Of the objects, so that nobody has to look for them among all.
  std::set<KxDbObjectId> tables, fields, usersOfFiles;
  KxDbHandle nextHandle = 1;
  KxDbObjectId header;
  std::map<KxDbObjectId, NameIndex> names;  // of the tables and dictionaries that were searched
  int dbmod = 0;
  Journal journal{dbmod};
  DrawingUndo undo{journal};
  DrawingTransactions transactions{journal};
  WalkList<KxDbDatabaseReactor*> reactors;
  std::int64_t created = KxDbImpDate(KxDbImpDate::kLocalTime).packedValue();  // 0 for one that was read
  DrawnExtents extents;
  ErasedObjects erased{journal};
  FilledHatches filledHatches;
  FieldResults results;
  unsigned fieldLooks = 1;  // goes up whenever a field may show something else
  ExternalFiles externalFiles;
  ReadDrawings readDrawings;
  KxDbObjectId referenceEdit;                      // the last one that lived; it is open while it does
  bool isIsolated = false;                         // whether objects were hidden for this session
  KxDbDatabase* shownIn = nullptr;                 // the drawing that this external one was read for
  Kstx::ErrorStatus purgeAnswer = Kstx::eOk;       // of the question what is unused, when it fails
  std::map<KxDbObjectId, KxGePoint3d> lastPoints;  // that the user gave in each space, as in the world
  std::wstring macros;                             // as text; no step of the history changes them
  std::wstring fileName;
  std::size_t fileHash = 0;          // of what the file held when it was read or written here
  std::vector<std::wstring> mended;  // objects that the file had with numbers that can't be
};

// Changes that the host makes for itself while it lives: nothing to undo or to save.
class UnnoticedChange {
 public:
  explicit UnnoticedChange(const KxDbDatabase& database);
  ~UnnoticedChange();
  UnnoticedChange(const UnnoticedChange&) = delete;
  UnnoticedChange& operator=(const UnnoticedChange&) = delete;

 private:
  DrawingState& drawing_;
  const bool recording_;
  const int dbmod_;
  const std::optional<unsigned> saved_;
};

// Brings a new object into a drawing and opens it for writing.
Kstx::ErrorStatus makeResident(KxDbDatabase* database, KxDbObject* object, KxDbObjectId owner);

// Deletes an object together with its id. That it is still open is a fault.
void discardObject(KxDbObjectId id);
