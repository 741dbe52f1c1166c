#pragma once

#include "kxbase/array.h"
#include "kxcore/editor.h"
#include "kxdb/object_id.h"

// Collects what a drawing gets into its tables and dictionaries while something is inserted: the layers,
// styles and blocks that it shows, and hasn't had.
class BroughtRecords : public KxEditorReactor {
 public:
  void onDeepCloneEnd(KxDbIdMapping& mapping) override;
  // What nothing uses, with the dictionaries that were made for it after the block.
  void erase(KxDbObjectId block);

 private:
  KxArray<KxDbObjectId> ids_;
};
