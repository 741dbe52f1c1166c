/*
 * Keeps soft pointers to entities, with a description, and answers questions about them from a
 * filtered copy.
 */
#pragma once

#include "kxbase/array.h"
#include "kxdb/object.h"

#define KXDB_GROUP_MEMBERS(F, OWN)             \
  F(KxString, description, setDescription, {}) \
  F(bool, isSelectable, setSelectable, true)   \
  OWN(KxArray<KxDbSoftPointerId>, entries, KxArray<KxDbSoftPointerId>())

// Entities that are selected together.
class KxDbGroup : public KxDbObject {
  KXRX_DECLARE(KxDbGroup)
  KXDB_MEMBERS(KXDB_GROUP_MEMBERS)

 public:
  Kstx::ErrorStatus append(KxDbObjectId entity);
  // Those that live.
  KxArray<KxDbObjectId> allEntityIds() const;
  // Builds that whole array for each call, so a loop should take it once.
  int numEntities() const { return allEntityIds().length(); }
};
