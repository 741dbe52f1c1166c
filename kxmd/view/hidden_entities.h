#pragma once

#include "kxbase/array.h"
#include "kxbase/resbuf.h"
#include "kxdb/entity.h"

// Entities that a command hides. They can be seen again when this ends, also those whose layer was locked
// since.
class HiddenEntities {
 public:
  HiddenEntities() = default;
  ~HiddenEntities() { show(); }
  HiddenEntities(const HiddenEntities&) = delete;
  HiddenEntities& operator=(const HiddenEntities&) = delete;

  // Everything in the current space that isn't in the set; a null set holds nothing. What lies on locked
  // layers stays visible.
  void hideAllBut(const KxGdsName& set);
  // An entity that is open; nothing happens when it is hidden already or can't be changed.
  void hide(KxDbEntity& entity);
  void show();

 private:
  KxArray<KxDbObjectId> ids_;
};
