/*
 * Gives an entity the drawing's defaults, then the normal and rotation of the user's plane and the
 * position, and hands back the same pointer.
 */
#include "clipboard/paste/place_entity.h"

#include "access/user_plane.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"

KxDbBlockReference* placeEntityInUcs(KxDbBlockReference* entity, const KxDbDatabase* drawing,
                                     const KxGePoint3d& point) {
  if (!entity || !drawing) return nullptr;
  entity->setDatabaseDefaults(drawing);
  entity->setNormal(userNormal());
  entity->setRotation(userRotation());
  entity->setPosition(point);
  return entity;
}
