#include "clipboard/drop/new_objects.h"

#include "access/current_space.h"
#include "clipboard/paste/new_reference.h"
#include "kxdb/open.h"

namespace {

bool hasAttributes(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbBlockReference> reference(id);
  return reference && !reference->attributeIds().isEmpty();
}

}  // namespace

void appendReference(std::unique_ptr<KxDbEntity> reference) {
  const KxDbObjectId placed = appendToCurrentSpace(std::move(reference));
  appendAttributesFromDefinitions(placed);
  promptPastedAttributes(placed, false);
}

void appendAndExplode(std::unique_ptr<KxDbEntity> entity, KxDbObjectId madeBlock, bool asksAttributes) {
  const KxDbObjectId placed = appendToCurrentSpace(std::move(entity));
  KxArray<KxDbObjectId> parts;
  if (!explodeReference(placed, parts)) return;
  dropPastedBlockDefinition(madeBlock);
  if (!asksAttributes) return;
  for (int i = parts.length() - 1; i >= 0; --i)
    if (hasAttributes(parts[i])) return promptPastedAttributes(parts[i], false);
}
