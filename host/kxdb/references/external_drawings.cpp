/*
 * Works out what a block reference shows, through nested blocks and external drawings. A
 * ShownBlock puts its blocks and its reference on two stacks that the host holds and takes them
 * off when it is destroyed, so those alive at one time describe the path into the nesting. The
 * constructor searches the stack of blocks to stop at one that stands inside itself, and
 * canBeShown() limits the depth and the running total of entities.
 */
#include "host/kxdb/references/external_drawings.h"

#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxcore/print.h"
#include "kxdb/attribute.h"
#include "kxdb/database.h"
#include "kxdb/isolation.h"
#include "kxdb/table.h"

bool isHidden(const KxDbEntity& entity) {
  return entity.visibility() != KxDb::kVisible || kxdbIsolateVisibility(&entity) == kKxDbIsolateHidden;
}

bool isShown(const KxDbEntity& entity) { return !isHidden(entity) && isSeenByLayer(entity); }

namespace {

int shownSoFar = 0;

std::vector<KxDbObjectId>& blocksShown() { return Host::current().drawings.blocksShown; }
std::vector<KxDbObjectId>& referencesShown() { return Host::current().drawings.referencesShown; }

// A few blocks inside each other can show more than any machine holds, and lie deeper than its stack.
bool canBeShown(std::size_t count) {
  Drawings& drawings = Host::current().drawings;
  // The count stays added when it is refused. Once the limit is passed, the blocks that follow are
  // left out too, for as long as the total isn't set back.
  drawings.partsShown += count;
  // The reference in question is on the stack already, so the 200th level is still shown and the
  // 201st isn't.
  if (drawings.partsShown <= drawings.mostPartsShown && referencesShown().size() <= kDeepestBlocks)
    return true;
  // The flag is set in the same step as it is asked, so the user is told once and not for each
  // block left out.
  if (!std::exchange(drawings.hasLeftPartsOut, true))
    kxedAlert(L"The blocks of the drawing show more objects than can be drawn. Some are left out.");
  return false;
}

}  // namespace

const KxDbBlockTableRecord* contentsOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  if (!block || !block->isFromExternalReference()) return block.get();
  const KxDbDatabase* drawing = block->xrefDatabase(true);
  return drawing ? liveObject<KxDbBlockTableRecord>(drawing->modelSpaceId()) : nullptr;
}

const KxDbBlockReference* plainReference(KxDbObjectId id) {
  const auto* reference = liveObject<KxDbBlockReference>(id);
  return reference && !reference->isKindOf(KxDbTable::desc()) ? reference : nullptr;
}

int blocksShownSoFar() { return shownSoFar; }

std::vector<KxDbObjectId> shownEntities(const KxDbBlockTableRecord& block, const BoxTest& matters) {
  std::vector<KxDbObjectId> shown;
  EntityBoxes* boxes = matters ? &EntityBoxes::of(*block.database()) : nullptr;
  for (const KxDbHardOwnerId& id : ObjectAccess::entities(block)) {
    // The box is asked first, so an entity that doesn't matter is never opened.
    if (boxes && !matters(boxes->find(id))) continue;
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (entity && isShown(*entity)) shown.push_back(id);
  }
  return shown;
}

ShownBlock::ShownBlock(const KxDbBlockReference& reference, const BoxTest& matters)
    : seenThrough_(reference, contentsOf(reference.blockTableRecord())), depth_(blocksShown().size()) {
  ++shownSoFar;
  std::vector<KxDbObjectId>& shown = blocksShown();
  // The owner goes on the stack too. If A holds a reference to B, and B one to A, the stack
  // already has A and B at the inner reference, and its contents, A, are found there.
  shown.push_back(reference.ownerId());
  referencesShown().push_back(reference.objectId());
  for (const KxDbObjectId& id : reference.attributeIds())
    if (isShown(*liveObject<KxDbEntity>(id))) texts_.push_back(id);
  const KxDbBlockTableRecord* contents = contentsOf(reference.blockTableRecord());
  if (!contents || std::find(shown.begin(), shown.end(), contents->objectId()) != shown.end()) return;
  shown.push_back(contents->objectId());
  entities_ = shownEntities(*contents, matters);
  std::erase_if(entities_, [](KxDbObjectId id) {
    return id.objectClass()->isDerivedFrom(KxDbAttributeDefinition::desc());
  });
  leaveOutEdited(referencesShown(), entities_);
  if (!canBeShown(entities_.size())) entities_.clear();
}

ShownBlock::~ShownBlock() {
  // Where another one has already cut the list below depth_, resizing to depth_ alone would fill
  // it up with null ids.
  blocksShown().resize(std::min(depth_, blocksShown().size()));  // a list of them may go in any order
  referencesShown().pop_back();
}
