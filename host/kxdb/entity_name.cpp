/*
 * Converts between object ids and two-word entity names, and finds the last entity of the current
 * space. The first word carries the number of the id and the second is zero. On failure the output
 * argument keeps its earlier value.
 */
#include "kxdb/entity_name.h"

#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

Kstx::ErrorStatus kxdbGetGdsName(KxGdsName& name, KxDbObjectId id) {
  if (!id.isValid()) return Kstx::eInvalidInput;
  name = {{static_cast<long long>(id.number()), 0}};
  return Kstx::eOk;
}

// A name with a second word other than zero was not made by kxdbGetGdsName, and is refused.
Kstx::ErrorStatus kxdbGetObjectId(KxDbObjectId& id, const KxGdsName& name) {
  const KxDbObjectId named(static_cast<std::uint64_t>(name.words[0]));
  if (name.words[1] != 0 || !named.isValid()) return Kstx::eInvalidInput;
  id = named;
  return Kstx::eOk;
}

// Without a working database, or with a space that is missing or empty, the list is empty and the
// answer is RTERROR; all.last() is reached only when there is an entity.
int kxdbEntLast(KxGdsName& name) {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const auto* space = drawing ? liveObject<KxDbBlockTableRecord>(drawing->currentSpaceId()) : nullptr;
  const KxArray<KxDbObjectId> all = space ? space->entityIds() : KxArray<KxDbObjectId>();
  return !all.isEmpty() && kxdbGetGdsName(name, all.last()) == Kstx::eOk ? RTNORM : RTERROR;
}
