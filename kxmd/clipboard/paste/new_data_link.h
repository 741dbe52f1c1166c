#pragma once

#include "kxdb/data_link.h"
#include "kxdb/open.h"

// A link that was made for a table on its way into the drawing. It goes when no table comes.
class NewDataLink {
 public:
  NewDataLink() = default;
  ~NewDataLink() { drop(); }
  NewDataLink(const NewDataLink&) = delete;
  NewDataLink& operator=(const NewDataLink&) = delete;

  void drop() {
    const KxDbObjectPointer<KxDbDataLink> link(std::exchange(id, {}), KxDb::kForWrite);
    if (link && link->tableIds().isEmpty()) link->erase();
  }

  KxDbObjectId id;
};
