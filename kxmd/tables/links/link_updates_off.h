#pragma once

#include "kxdb/data_link.h"

// Links don't write to their tables while those are given to others.
class LinkUpdatesOff {
 public:
  LinkUpdatesOff() { enable(false); }
  ~LinkUpdatesOff() { enable(true); }
  LinkUpdatesOff(const LinkUpdatesOff&) = delete;
  LinkUpdatesOff& operator=(const LinkUpdatesOff&) = delete;

 private:
  static void enable(bool on) {
    KxRxObject* updates = KxDbDataLink::desc()->getX(KxDbDataLinkUpdatePE::desc());
    if (updates) static_cast<KxDbDataLinkUpdatePE*>(updates)->enableUpdates(on);
  }
};
