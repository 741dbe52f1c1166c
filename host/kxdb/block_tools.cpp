/*
 * Answers questions about dynamic blocks and arrays from three maps in a single BlockTools, which
 * is a part of the host. Both tools interfaces and the free functions lead to that object, so that
 * they agree on what has been set in it. An id that the maps don't know is no error: it gives an
 * empty list, a null id or a rectangular array.
 */
#include "host/kxdb/block_tools.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "kxdb/block_reference.h"
#include "kxdb/dynamic_blocks.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KxDbDynBlocksTools::~KxDbDynBlocksTools() = default;
KxDbConstraintsTools::~KxDbConstraintsTools() = default;

// Looks through the values of madeFrom, whose keys are the nameless blocks. A definition is
// dynamic as soon as one nameless block leads to it.
bool BlockTools::isDynamicBlock(const KxDbObjectId& definition) const {
  return std::any_of(madeFrom.begin(), madeFrom.end(),
                     [&](const auto& entry) { return entry.second == definition; });
}

KxDbObjectId BlockTools::dynamicBlockOf(const KxDbObjectId& nameless) const {
  const auto found = madeFrom.find(nameless);
  return found == madeFrom.end() ? KxDbObjectId() : found->second;
}

// Only notes the call in the log; the maps stay as they are.
void BlockTools::reassociate(const KxDbObjectId& reference, const KxDbObjectId& definition) {
  Machine::current().calls.add(L"reassociate", L"%x, %x", reference.handle(), definition.handle());
}

KxArray<KxDbDynamicProperty> BlockTools::properties(const KxDbObjectId& reference) const {
  const auto found = dynamicBlocks.find(reference);
  return found == dynamicBlocks.end() ? KxArray<KxDbDynamicProperty>() : found->second;
}

int BlockTools::propertyIndex(const KxDbObjectId& reference, const KxString& name) const {
  const KxArray<KxDbDynamicProperty> all = properties(reference);
  // The name has to match exactly, and -1 means that none does.
  for (int i = 0; i < all.length(); ++i)
    if (all[i].name == name) return i;
  return -1;
}

KxDbConstraintsTools::ArrayType BlockTools::arrayType(const KxDbObjectId& reference) const {
  const auto found = arrays.find(reference);
  return found == arrays.end() ? kRectangular : found->second;
}

// The host keeps the object, so that callers must not delete it.
static BlockTools* blockTools() { return &Host::current().part<BlockTools>(); }

KxDbDynBlocksTools* kxdbGetDynBlocksTools(bool) { return blockTools(); }
KxDbConstraintsTools* kxdbGetConstraintsTools(bool) { return blockTools(); }

bool kxdbIsDynamicBlock(KxDbObjectId block) { return blockTools()->isDynamicBlock(block); }

// Goes from the reference to the block that it shows, and from there to the dynamic one. Null when
// the reference isn't live or its block comes from no dynamic one.
KxDbObjectId kxdbGetDynamicBlockTableRecordId(KxDbObjectId reference) {
  const auto* placed = liveObject<KxDbBlockReference>(reference);
  return placed ? blockTools()->dynamicBlockOf(placed->blockTableRecord()) : KxDbObjectId();
}
