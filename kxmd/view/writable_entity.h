#pragma once

#include "kxdb/entity.h"
#include "kxdb/open.h"

// An entity that is open for writing wherever it lies: while this lives, its layer isn't locked.
class WritableEntity {
 public:
  explicit WritableEntity(KxDbObjectId id);
  ~WritableEntity();
  WritableEntity(const WritableEntity&) = delete;
  WritableEntity& operator=(const WritableEntity&) = delete;

  explicit operator bool() const { return static_cast<bool>(entity_); }
  KxDbEntity* operator->() const { return entity_.get(); }

 private:
  KxDbObjectPointer<KxDbEntity> entity_;
  KxDbObjectId unlockedLayer_;
};
