#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"
#include "kxdb/file_way.h"
#include "kxdb/symbol_table.h"

#define KXDB_BLOCK_MEMBERS(F, OWN)                                    \
  F(KxGePoint3d, origin, setOrigin, {})                               \
  F(KxString, pathName, setPathName, {})                              \
  OWN(KxArray<KxDbHardOwnerId>, entities, KxArray<KxDbHardOwnerId>()) \
  F(KxDbHardOwnerId, layoutId, setLayoutId, {})                       \
  F(KxDbFileWay, fileWay, setFileWay, {})

// A block definition; model space and paper space are blocks too.
class KxDbBlockTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbBlockTableRecord)
  KXDB_MEMBERS(KXDB_BLOCK_MEMBERS)

 public:
  // The entity stays open for writing, and belongs to the caller when it isn't taken. Without a layer it goes
  // onto the current one.
  Kstx::ErrorStatus appendKxDbEntity(KxDbEntity* entity);
  // Takes entities of other blocks of the same drawing over, on top of its own. They stay what they are, with
  // all that belongs to them.
  Kstx::ErrorStatus assumeOwnershipOf(const KxArray<KxDbObjectId>& ids);
  // The live entities in drawing order.
  KxArray<KxDbObjectId> entityIds() const;
  // Moves entities to an end of the drawing order, where they keep their own.
  Kstx::ErrorStatus moveInOrder(const KxArray<KxDbObjectId>& ids, bool toFront);

  // The sheet of paper that the block lies on; null for other blocks.
  KxDbObjectId getLayoutId() const { return layoutId(); }

  // Whether the block stands for another drawing, whose file its path name tells.
  bool isFromExternalReference() const { return !pathName().isEmpty(); }
  // That drawing as it was when it was read last; null when it can't be read. Where another file stands in
  // for it, that one counts only among the unresolved.
  KxDbDatabase* xrefDatabase(bool includeUnresolved) const;
};

class KxDbBlockTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbBlockTable)

 public:
  const KxRxClass* recordClass() const override;
};

constexpr const wchar_t* kKxDbModelSpace = L"*Model_Space";
constexpr const wchar_t* kKxDbPaperSpace = L"*Paper_Space";
