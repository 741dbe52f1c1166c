/*
 * Copies the model space of one drawing into another, either under a transform into its model
 * space or into a new block. Both ways deep-clone the entities, which fills a mapping from each
 * source object to its counterpart. Later steps work from this mapping: changeClones reaches the
 * copied entities, and announceCopies, run only after success, settles relations, layers and
 * blocks and tells the user what is different or new.
 */
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/copied_relations.h"
#include "host/kxdb/dimensions/kept_blocks.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/free_name.h"
#include "host/kxdb/kept_parts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/services.h"

namespace {

KxArray<KxDbObjectId> modelSpaceEntities(const KxDbDatabase& database) {
  const auto* space = liveObject<KxDbBlockTableRecord>(database.modelSpaceId());
  return space ? space->entityIds() : KxArray<KxDbObjectId>();
}

KxDbObjectId findBlock(const KxDbDatabase& database, const KxString& name) {
  return recordNamed(database, KxDbBlockTable::desc(), name);
}

void renameBlock(KxDbObjectId block, const KxString& name) {
  KxDbObjectPointer<KxDbBlockTableRecord>(block, KxDb::kForWrite)->setName(name);
}

template <typename Change>
void changeClones(const KxDbIdMapping& mapping, Change change) {
  for (const auto& [key, pair] : mapping.pairs()) {
    // Pairs that aren't primary get a null id and are passed over, so only the entities that were
    // asked for are changed, not what came along with them.
    const KxDbObjectPointer<KxDbEntity> clone(pair.isPrimary ? pair.value : KxDbObjectId(), KxDb::kForWrite);
    if (clone) change(*clone);
  }
}

// A name means one block in a drawing, so what came along shows the drawing's own. Answers whether any of
// them looks otherwise.
bool tellOfKeptBlocks(const KxDbIdMapping& mapping) {
  bool isOther = false;
  for (const auto& [key, pair] : mapping.pairs()) {
    // A pair that wasn't cloned leads to a block that the drawing had before. Cloned ones get null
    // here and are skipped.
    const auto *brought = liveObject<KxDbBlockTableRecord>(key),
               *kept = liveObject<KxDbBlockTableRecord>(pair.isCloned ? KxDbObjectId() : pair.value);
    if (!brought || !kept || showTheSame(*brought, *kept)) continue;
    isOther = true;
    kxutComplain(L"The drawing has another block %s already, which is shown instead.\n", kept->getName());
  }
  return isOther;
}

void tellOfBroughtDrawings(const KxDbIdMapping& mapping) {
  std::vector<KxDbObjectId> brought;
  for (const auto& [key, pair] : mapping.pairs())
    if (pair.isCloned && liveObject<KxDbBlockTableRecord>(pair.value)) brought.push_back(pair.value);
  // Missing files are told of only when the copies went into the working drawing.
  if (mapping.destDb() == kxdbHostApplicationServices()->workingDatabase()) tellOfMissingFiles(brought);
}

void announceCopies(KxDbIdMapping& mapping, KxDbObjectId owner) {
  keepRelations(mapping, owner);
  // Measuring is needed only if at least one kept block looks different from the one that was
  // brought.
  if (tellOfKeptBlocks(mapping)) measureKeptBlocks(mapping);
  markBroughtLayers(mapping);
  tellOfBroughtDrawings(mapping);
  Host::current().drawings.afterCopying(mapping);
  tellOfNewLayers(owner.database(), LayerOccasion::Inserting);
}

}  // namespace

Kstx::ErrorStatus KxDbDatabase::insert(const KxGeMatrix3d& transform, KxDbDatabase* source, bool) {
  if (!source) return Kstx::eNullPtr;
  const LockedLayersOpen inside;
  KxGeMatrix3d fromUser;
  kxdbUcsMatrix(fromUser, source);
  // The inverse is applied first and takes world points into the source's user coordinate system.
  // With its origin at 10,0,0 and no further transform, a point at 12,0,0 lands at 2,0,0.
  const KxGeMatrix3d fromWorld = transform * fromUser.inverse();
  KxDbIdMapping mapping;
  Kstx::ErrorStatus status = kxdbDeepCloneObjects(modelSpaceEntities(*source), modelSpaceId(), mapping);
  // The first failure stops the transforming of the rest, and its status leads to all these clones
  // being erased below.
  changeClones(mapping, [&](KxDbEntity& clone) {
    if (status == Kstx::eOk) status = clone.transformBy(fromWorld);
  });
  if (status == Kstx::eOk)
    announceCopies(mapping, modelSpaceId());
  else
    changeClones(mapping, [](KxDbEntity& clone) { clone.erase(); });
  return status;
}

Kstx::ErrorStatus KxDbDatabase::insert(KxDbObjectId& blockId, const KxString& blockName, KxDbDatabase* source,
                                       bool) {
  if (!source) return Kstx::eNullPtr;
  // A taken name is refused before anything in the drawing is changed.
  if (!findBlock(*this, blockName).isNull()) return Kstx::eDuplicateKey;
  KxDbObjectPointer<KxDbBlockTable> blocks(symbolTableId(KxDbBlockTable::desc()), KxDb::kForWrite);
  if (!blocks) return blocks.status();
  KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  // A block of the same name that the drawing brings along must not find itself in the new one.
  const bool bringsName = !findBlock(*source, blockName).isNull();
  // Inserting as DOOR a drawing with its own block DOOR makes the new block *DOOR for the time of
  // copying. Otherwise the clone of the inner block would meet the outer one under its name and be
  // taken for it.
  block->setName(bringsName ? KxString(L"*") + blockName.view() : blockName);
  block->setOrigin(source->insbase());
  const Kstx::ErrorStatus status = blocks->add(block.get());
  if (status != Kstx::eOk) return status;
  blockId = block->objectId();
  // Block and table are closed before the cloning, which adds to this block, and before
  // renameBlock opens it for writing again.
  block.close();
  blocks.close();
  KxDbIdMapping mapping;
  const Kstx::ErrorStatus copied = kxdbDeepCloneObjects(modelSpaceEntities(*source), blockId, mapping);
  // Also done when the copying failed, so that the block doesn't keep its passing name. The
  // brought DOOR first becomes DOOR (2), or the next free number, which frees the name for the new
  // block.
  if (bringsName) {
    const KxDbObjectId brought = findBlock(*this, blockName);
    const auto isTaken = [&](const KxString& name) { return !findBlock(*this, name).isNull(); };
    // Nothing is found when no copied entity led to the source's block of that name, for then it
    // didn't come along.
    if (!brought.isNull()) renameBlock(brought, freeName(blockName, isTaken));
    renameBlock(blockId, blockName);
  }
  if (copied == Kstx::eOk) announceCopies(mapping, blockId);
  return copied;
}
