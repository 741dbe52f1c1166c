#include "access/object_access.h"

#include "kxbase/error.h"
#include "kxdb/safe_open.h"

KxDbObjectPointer<KxDbObject> openObjectSafe(KxDbObjectId id, KxDb::OpenMode mode) try {
  if (id.isNull()) return {};
  return KxDbObjectIdImpl::safeOpenObject(id, mode, false);
} catch (const KxError&) {
  return {};
}

KxDbObjectPointer<KxDbBlockTableRecord> castToBlockTableRecord(KxDbObjectPointer<KxDbObject> object) {
  if (object && !object->isKindOf(KxDbBlockTableRecord::desc())) throw KxError(KstxEx::eNotThatKindOfClass);
  return KxDbObjectPointer<KxDbBlockTableRecord>(static_cast<KxDbBlockTableRecord*>(object.release()));
}
