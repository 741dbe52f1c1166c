#pragma once

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/system.h"
#include "kxdb/object_id.h"

// Has findFile look for the drawing of an external reference, whose name means nothing from where the user
// is.
constexpr int kKxDbFindXrefDrawing = 5;

class KxDbDatabase;

// Blocks that show another drawing's file. Without a drawing given it is the current one.

// Answers whether the drawing has any, and lists those that show a file which has changed since it was read,
// or which couldn't be read yet, themselves or inside another one.
bool kxdbGetXrefNeedReloadList(const KxDbDatabase* database, KxArray<KxDbObjectId>& blocks);

// Reads their files again. Objects that are still there keep their ids; where a file can't be read, what was
// there stays, and the user is told unless that is to happen quietly.
Kstx::ErrorStatus kxdbReloadXrefs(const KxArray<KxDbObjectId>& blocks, bool quiet);

// Does the same, and has the blocks drawn again.
class CVrXrefService : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrXrefSerivce";

  virtual void reload(const KxArray<KxDbObjectId>& blocks) = 0;
};
