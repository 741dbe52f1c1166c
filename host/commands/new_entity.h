#pragma once

#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

// Takes a new entity into the current space, open until the pointer goes; none when there is no drawing.
template <typename Entity>
KxDbObjectPointer<Entity> draw(std::unique_ptr<Entity> made = std::make_unique<Entity>()) {
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  KxDbObjectPointer<KxDbBlockTableRecord> space(database ? database->currentSpaceId() : KxDbObjectId(),
                                                KxDb::kForWrite);
  KxDbObjectPointer<Entity> entity(made.release());
  entity->setDatabaseDefaults(database);
  if (!space || space->appendKxDbEntity(entity.get()) != Kstx::eOk) return {};
  return entity;
}
