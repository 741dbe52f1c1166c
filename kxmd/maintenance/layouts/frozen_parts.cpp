/*
 * Erases from the blocks of a copied drawing what lies on layers frozen in one viewport, and
 * renames the blocks that this changes. The frozen layers are first found again in the copy, then
 * Blocks erases on them, and its changed set grows to the blocks that hold changed ones. New names
 * are kept in job.blocksWithout, so that copies made later with the same frozen layers use them
 * again.
 */
#include "maintenance/layouts/frozen_parts.h"

#include <algorithm>
#include <set>

#include "access/named_blocks.h"
#include "access/object_access.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/layer.h"
#include "maintenance/layouts/paper_objects.h"

namespace {

using IdSet = std::set<KxDbObjectId>;

// What lies on layer 0 of a block is seen on the layer of its reference.
IdSet sameLayersIn(const KxDbDatabase& copied, const KxArray<KxDbObjectId>& layers) {
  IdSet same;
  const KxDbObjectPointer<KxDbLayerTable> table(copied.symbolTableId(KxDbLayerTable::desc()));
  // The ids belong to the source drawing and mean nothing in the copy, so the layers are matched
  // by name.
  for (const KxDbObjectId& id : layers) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(id);
    KxDbObjectId found;
    if (layer && table && table->getIdAt(layer->getName(), found) == Kstx::eOk && found != copied.layerZero())
      same.insert(found);
  }
  return same;
}

bool eraseThoseOn(const IdSet& layers, const KxArray<KxDbObjectId>& ids) {
  bool hasErased = false;
  for (const KxDbObjectId& id : ids)
    if (const auto part = openObjectSafe<KxDbEntity>(id, KxDb::kForWrite);
        part && layers.contains(part->layerId()))
      hasErased |= part->erase() == Kstx::eOk;
  return hasErased;
}

class Blocks {
 public:
  explicit Blocks(const KxDbDatabase& drawing) {
    const KxDbObjectPointer<KxDbBlockTable> table(drawing.symbolTableId(KxDbBlockTable::desc()));
    if (table) ids_ = table->recordIds();
  }

  // Must run before changed is asked, which starts from what was erased here.
  void eraseOn(const IdSet& layers) {
    for (const KxDbObjectId& id : ids_) {
      const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
      if (!block || block->isFromExternalReference()) continue;
      const KxArray<KxDbObjectId> parts = block->entityIds();
      // Model space and paper space are blocks with a layout. Their own entities were chosen
      // before the copy and stay; just the attributes of their references are looked at.
      const bool isSpace = !block->layoutId().isNull();
      // Attributes belong to the reference and aren't among the block's entities, so they need a
      // pass of their own.
      for (const KxDbObjectId& part : parts)
        if (const auto reference = openObjectSafe<KxDbBlockReference>(part, KxDb::kForRead);
            reference && eraseThoseOn(layers, reference->attributeIds()) && !isSpace)
          changed_.insert(id);
      if (!isSpace && eraseThoseOn(layers, parts)) changed_.insert(id);
    }
  }

  // Those that show a changed one have changed too.
  const IdSet& changed() {
    // Goes round until a pass adds nothing. If A shows B, B shows C, and C has changed, a pass in
    // the order A, B, C adds B, the next adds A, and a third finds no more. With nothing changed
    // there is no pass.
    for (std::size_t before = 0; before < changed_.size();) {
      before = changed_.size();
      for (const KxDbObjectId& id : ids_)
        if (!changed_.contains(id) && showsChanged(id)) changed_.insert(id);
    }
    return changed_;
  }

 private:
  bool showsChanged(KxDbObjectId id) const {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    if (!block || !block->layoutId().isNull()) return false;
    const KxArray<KxDbObjectId> parts = block->entityIds();
    return std::any_of(parts.begin(), parts.end(), [this](KxDbObjectId part) {
      const auto reference = openObjectSafe<KxDbBlockReference>(part, KxDb::kForRead);
      return reference && changed_.contains(reference->blockTableRecord());
    });
  }

  KxArray<KxDbObjectId> ids_;
  IdSet changed_;
};

}  // namespace

void leaveOutFrozenParts(KxDbDatabase& copied, KxDbObjectId viewport, ExportLayoutJob& job) {
  const KxArray<KxDbObjectId> frozen = layersFrozenIn(viewport);
  const IdSet layers = sameLayersIn(copied, frozen);
  if (layers.empty()) return;
  // The key is a set, so the order of the frozen layers doesn't matter. Two viewports that freeze
  // the same layers share the new name of a block, while one that freezes others gets another
  // name.
  auto& names = job.blocksWithout[IdSet(frozen.begin(), frozen.end())];
  Blocks blocks(copied);
  blocks.eraseOn(layers);
  for (const KxDbObjectId& id : blocks.changed()) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id, KxDb::kForWrite);
    if (!block) continue;
    const KxString whole = block->getName();
    KxString& name = names[std::wstring(whole.view())];
    // The name must be free in all three drawings, since the copy is going to be inserted into the
    // target, where an equal name would stand for another block.
    if (name.isEmpty()) name = unusedBlockName({&copied, job.targetDb.get(), &job.sourceDb}, whole);
    block->setName(name);
  }
}
