#include "access/new_block.h"

#include "kxdb/database.h"

KxDbObjectPointer<KxDbBlockTableRecord> addBlock(const KxDbDatabase& drawing, const KxString& name) {
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(name);
  if (!blocks || blocks->add(block.get()) != Kstx::eOk) return {};
  return block;
}
