#pragma once

#include "kxdb/block.h"

// Opens past locked layers; null when the object can't be opened.
KxDbObjectPointer<KxDbObject> openObjectSafe(KxDbObjectId id, KxDb::OpenMode mode);
template <typename Class>
KxDbObjectPointer<Class> openObjectSafe(KxDbObjectId id, KxDb::OpenMode mode) {
  KxDbObjectPointer<KxDbObject> object = openObjectSafe(id, mode);
  if (!object || !object->isKindOf(Class::desc())) return {};
  return KxDbObjectPointer<Class>(static_cast<Class*>(object.release()));
}

// Tells the class of an object without opening it.
template <typename Class>
bool isIdOf(KxDbObjectId id) {
  return id.isValid() && id.objectClass()->isDerivedFrom(Class::desc());
}

// Throws KxError for an object of another class; null stays null.
KxDbObjectPointer<KxDbBlockTableRecord> castToBlockTableRecord(KxDbObjectPointer<KxDbObject> object);
