#pragma once

#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbObject;

// Protocol extension of the entities, by whoever imports DGN files: their linetypes are objects of its own,
// in a dictionary, and may use further objects.
class KxDbDgnLSModifiersPE : public KxRxObject {
  KXRX_DECLARE(KxDbDgnLSModifiersPE)

 public:
  // Null when the drawing has none and none is to be made.
  virtual KxDbObjectId dictionaryId(KxDbDatabase* database, bool create) = 0;
  // Answers whether the entry uses an object.
  virtual bool usedObject(const KxDbObject* entry, KxDbObjectId& id) = 0;
};
