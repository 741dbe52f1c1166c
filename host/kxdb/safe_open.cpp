/*
 * Opens an object by its ID, on locked layers too, and throws eObjectUnavailable instead of
 * returning an empty pointer.
 */
#include "kxdb/safe_open.h"

#include "host/kxdb/drawings.h"
#include "kxbase/error.h"

KxDbObjectPointer<KxDbObject> KxDbObjectIdImpl::safeOpenObject(KxDbObjectId id, KxDb::OpenMode mode,
                                                               bool openErased) {
  const LockedLayersOpen all;
  KxDbObjectPointer<KxDbObject> object(id, mode, openErased);
  if (!object) throw KxError(KstxEx::eObjectUnavailable);
  return object;
}
