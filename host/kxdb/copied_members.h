#pragma once

#include "host/kxdb/file/object_record.h"
#include "kxdb/table_cells.h"

// The members of an object for a copy of it. Most cells of a table lead to no other object: the copy shares
// them until one of both changes.
class CopiedMembers : public ObjectRecord {
 public:
  CopiedMembers() = default;
  explicit CopiedMembers(const KxDbObject& object);

  Kstx::ErrorStatus writeTo(KxDbObject& object) const;

 private:
  KxArray<KxDbTableCell> cells_;
};
