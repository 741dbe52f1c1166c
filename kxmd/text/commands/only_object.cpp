/*
 * Runs a selection by the given method and yields an object only if that succeeds with exactly one
 * chosen.
 */
#include "text/commands/only_object.h"

#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"

KxDbObjectId onlyObject(const wchar_t* method) {
  SelectionSet chosen;
  if (kxedSSGet(method, nullptr, nullptr, nullptr, chosen.name) != RTNORM) return {};
  const KxArray<KxDbObjectId> objects = objectsOf(chosen.name);
  return objects.length() == 1 ? objects[0] : KxDbObjectId();
}
