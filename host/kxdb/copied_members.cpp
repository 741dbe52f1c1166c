/*
 * Takes an object's members into a record, with table cells kept beside it, and reads them from
 * there into another object.
 */
#include "host/kxdb/copied_members.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/cell_sharing.h"

CopiedMembers::CopiedMembers(const KxDbObject& object) {
  constexpr std::size_t kUsual = 32;
  values.reserve(kUsual);
  CellSharingFiler filer(values, cells_);
  ObjectAccess::write(object, filer);
}

Kstx::ErrorStatus CopiedMembers::writeTo(KxDbObject& object) const {
  CellSharingFiler filer(values, cells_);
  ObjectAccess::read(object, filer);
  return filer.filerStatus();
}
