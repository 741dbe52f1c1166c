#include "host/kxdb/block_tools.h"

#include "host/host.h"

KxDbDynBlocksTools::~KxDbDynBlocksTools() = default;
KxDbConstraintsTools::~KxDbConstraintsTools() = default;

KxArray<KxDbDynamicProperty> BlockTools::properties(const KxDbObjectId& reference) const {
  const auto found = dynamicBlocks.find(reference);
  return found == dynamicBlocks.end() ? KxArray<KxDbDynamicProperty>() : found->second;
}

int BlockTools::propertyIndex(const KxDbObjectId& reference, const KxString& name) const {
  const KxArray<KxDbDynamicProperty> all = properties(reference);
  for (int i = 0; i < all.length(); ++i)
    if (all[i].name == name) return i;
  return -1;
}

KxDbConstraintsTools::ArrayType BlockTools::arrayType(const KxDbObjectId& reference) const {
  const auto found = arrays.find(reference);
  return found == arrays.end() ? kRectangular : found->second;
}

static BlockTools* blockTools() { return &Host::current().part<BlockTools>(); }

KxDbDynBlocksTools* kxdbGetDynBlocksTools(bool) { return blockTools(); }
KxDbConstraintsTools* kxdbGetConstraintsTools(bool) { return blockTools(); }
