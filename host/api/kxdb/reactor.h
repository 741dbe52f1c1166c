#pragma once

#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbObject;

// Hears of changes in a drawing, an object's when it is closed after them. A new object is reported as
// appended and as modified. Every notification does nothing unless it is overridden.
class KxDbDatabaseReactor : public KxRxObject {
  KXRX_DECLARE(KxDbDatabaseReactor)

 public:
  virtual void objectAppended(const KxDbDatabase* /*database*/, const KxDbObject* /*object*/) {}
  // Undo took a new object away, redo brought it back.
  virtual void objectUnAppended(const KxDbDatabase* /*database*/, const KxDbObject* /*object*/) {}
  virtual void objectReAppended(const KxDbDatabase* /*database*/, const KxDbObject* /*object*/) {}
  virtual void objectModified(const KxDbDatabase* /*database*/, const KxDbObject* /*object*/) {}
  virtual void objectErased(const KxDbDatabase* /*database*/, const KxDbObject* /*object*/, bool /*erased*/) {
  }
  virtual void headerSysVarChanged(const KxDbDatabase* /*database*/, const wchar_t* /*name*/) {}
};

// Hears of one object (see KxDbObject::addReactor).
class KxDbObjectReactor : public KxRxObject {
  KXRX_DECLARE(KxDbObjectReactor)

 public:
  // Before the changes are closed; the object can be read.
  virtual void modified(const KxDbObject* /*object*/) {}
  virtual void objectClosed(KxDbObjectId /*id*/) {}
};
