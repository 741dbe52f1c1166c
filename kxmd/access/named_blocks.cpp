#include "access/named_blocks.h"

#include <algorithm>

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

KxString unusedBlockName(std::initializer_list<const KxDbDatabase*> drawings, const KxString& wanted) {
  KxString name = wanted;
  const auto isTakenIn = [&](const KxDbDatabase* drawing) { return !findBlock(*drawing, name).isNull(); };
  for (int number = 2; std::any_of(drawings.begin(), drawings.end(), isTakenIn); ++number)
    name.format(L"%s (%d)", wanted, number);
  return name;
}
