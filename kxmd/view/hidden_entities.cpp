/*
 * Makes entities invisible and remembers their ids, so that the same ones can be made visible
 * again on request or at destruction.
 */
#include "view/hidden_entities.h"

#include <utility>

#include "access/owned.h"
#include "kxbase/status.h"
#include "kxdb/entity_name.h"
#include "view/writable_entity.h"

void HiddenEntities::hideAllBut(const KxGdsName& set) {
  SelectionSet all;
  int length = 0;
  if (kxedSSGet(L"ALL:C:P", nullptr, nullptr, nullptr, all.name) != RTNORM) return;
  kxedSSLength(all.name, length);
  for (int i = 0; i < length; ++i) {
    KxGdsName name;
    KxDbObjectId id;
    if (kxedSSName(all.name, i, name) != RTNORM || kxedSSMemb(name, set) == RTNORM) continue;
    if (kxdbGetObjectId(id, name) != Kstx::eOk) continue;
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity) hide(*entity);
  }
}

void HiddenEntities::hide(KxDbEntity& entity) {
  // What was invisible before isn't recorded, so show doesn't reveal it later.
  if (entity.visibility() != KxDb::kVisible || kxdbUpgradeOpen(&entity) != Kstx::eOk) return;
  ids_.append(entity.objectId());
  entity.setVisibility(KxDb::kInvisible);
}

void HiddenEntities::show() {
  // The list is emptied before the loop, so a second call, such as the destructor's, finds nothing
  // left to do.
  for (const KxDbObjectId& id : std::exchange(ids_, KxArray<KxDbObjectId>())) {
    const WritableEntity entity(id);
    if (entity) entity->setVisibility(KxDb::kVisible);
  }
}
