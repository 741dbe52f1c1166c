/*
 * Finds out whether a block about to be pasted is, or contains at some depth, the block that is
 * open in the block editor. Blocks are compared by name without regard to case. An empty name in
 * the answer means that there is no such reference.
 */
#include "clipboard/paste/edited_block.h"

#include <set>

#include "access/variables.h"
#include "kxcore/edited_block.h"
#include "kxdb/block_reference.h"
#include "kxdb/block_tools.h"

namespace {

// Searches a block's contents in depth, each block once.
class ReferenceSearch {
 public:
  explicit ReferenceSearch(const KxString& name) : name_(name) {}

  bool finds(KxDbObjectId block) {
    // A block that was entered before isn't searched again, which saves work where many references
    // share it.
    if (!seen_.insert(block).second) return false;
    const KxDbObjectPointer<KxDbBlockTableRecord> record(block);
    if (!record) return false;
    for (const KxDbObjectId& id : record->entityIds()) {
      const KxDbObjectId shown = shownBlock(id);
      const KxDbObjectPointer<KxDbBlockTableRecord> inner(shown);
      // External references are neither compared nor searched.
      if (!inner || inner->isFromExternalReference()) continue;
      if (inner->getName().compareNoCase(name_.view()) == 0 || finds(shown)) return true;
    }
    return false;
  }

 private:
  // The dynamic block itself where the reference has a shape of its own.
  static KxDbObjectId shownBlock(KxDbObjectId entity) {
    const KxDbObjectPointer<KxDbBlockReference> reference(entity);
    if (!reference) return {};
    const KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
    const KxDbObjectId dynamic =
        tools ? tools->dynamicBlockOf(reference->blockTableRecord()) : KxDbObjectId();
    return dynamic.isErased() ? reference->blockTableRecord() : dynamic;
  }

  // Only refers to the caller's string, which must outlive the search.
  const KxString& name_;
  std::set<KxDbObjectId> seen_;
};

}  // namespace

SelfReference findSelfReference(KxDbObjectId block) {
  if (!block.isValid() || integerVariable(L"BLOCKEDITOR") != 1) return {};
  const KxDbObjectPointer<KxDbBlockTableRecord> edited(kxedEditedBlock()), pasted(block);
  if (!edited || !pasted || edited->getName().isEmpty()) return {};
  const KxString name = edited->getName();
  // The search compares just what lies inside the block, so its own name is checked here.
  if (pasted->getName().compareNoCase(name.view()) == 0) return {.name = name};
  // While "Door" is edited, a "House" with a "Wall" that contains "Door" is found as nested.
  return ReferenceSearch(name).finds(block) ? SelfReference{.name = name, .isNested = true} : SelfReference();
}
