#include "access/named_blocks.h"

#include "kxdb/database.h"

KxDbObjectId findBlock(const KxDbDatabase& drawing, const KxString& name) {
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
  KxDbObjectId id;
  if (blocks) blocks->getIdAt(name, id);
  return id;
}

KxDbObjectPointer<KxDbBlockTableRecord> addBlock(const KxDbDatabase& drawing, const KxString& name) {
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(name);
  if (!blocks || blocks->add(block.get()) != Kstx::eOk) return {};
  return block;
}
