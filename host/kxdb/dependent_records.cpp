/*
 * Tells by the bar in a record's name whether it belongs to an external reference, and whether the
 * block named before the bar has a drawing behind it.
 */
#include "kxdb/dependent_records.h"

#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dgn_linetypes.h"

KXRX_DEFINE_ABSTRACT(KxDbDgnLSModifiersPE, KxRxObject)

bool kxdbIsDependent(const KxDbSymbolTableRecord& record) {
  return record.getName().view().find(L'|') != std::wstring_view::npos;
}

bool kxdbIsResolved(const KxDbSymbolTableRecord& record) {
  const KxString name = record.getName();
  const KxDbObjectPointer<KxDbBlockTable> blocks(
      record.database() ? record.database()->symbolTableId(KxDbBlockTable::desc()) : KxDbObjectId());
  KxDbObjectId id;
  // Of A|WALLS only A is looked up; a name without a bar is looked up whole.
  if (!blocks || blocks->getIdAt(name.view().substr(0, name.view().find(L'|')), id) != Kstx::eOk)
    return false;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  return block && block->xrefDatabase(true);
}
