#include "host/kxdb/block_tools.h"

#include <algorithm>

#include "host/host.h"
#include "kxdb/dynamic_blocks.h"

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

bool kxdbIsDynamicBlock(KxDbObjectId block) {
  const auto& definitions = blockTools()->dynamicDefinitions;
  return std::any_of(definitions.begin(), definitions.end(),
                     [&](const auto& entry) { return entry.second == block; });
}

KxDbObjectId kxdbGetDynamicBlockTableRecordId(KxDbObjectId reference) {
  const auto& definitions = blockTools()->dynamicDefinitions;
  const auto found = definitions.find(reference);
  return found == definitions.end() ? KxDbObjectId() : found->second;
}
