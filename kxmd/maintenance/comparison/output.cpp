/*
 * Puts the parts of a comparison into a drawing, set by set, with the color, layer and linetype of
 * their set. In place, the styles fit as they are and the parts are moved to the insertion point.
 * For a new drawing, the layers and linetypes are first copied over and the styles translated to
 * the copies, then the parts are drawn where they are, and the file is written last, once drawing
 * has succeeded.
 */
#include "maintenance/comparison/output.h"

#include "access/earlier_file.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/linetype.h"

namespace {

using Styles = std::array<ComparedSetStyle, kComparedSets>;

bool isLive(const KxDbObjectId& id) { return id.isValid() && !id.isErased(); }

bool draw(KxDbDatabase& drawing, const Styles& styles, ComparedParts& parts, const KxGeMatrix3d& transform) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  if (!space) return false;
  for (std::size_t i = 0; i < kComparedSets; ++i) {
    for (CKxOverlapEnt::Part& part : parts[i]) {
      part->transformBy(transform);
      part->setColor(styles[i].color);
      // A null or erased record is passed over, and the part keeps the layer or linetype that it
      // has.
      if (isLive(styles[i].layer)) part->setLayer(styles[i].layer);
      if (isLive(styles[i].linetype)) part->setLinetype(styles[i].linetype);
      if (space->appendKxDbEntity(part.get()) != Kstx::eOk) return false;
      // Once appended, the entity belongs to the drawing, so it is closed and not deleted. One
      // that couldn't be appended still belongs to its set and is freed with it.
      part.release()->close();
    }
    parts[i].clear();
  }
  return true;
}

// The new drawing has the first ones already; the others are copied into it.
class CopiedRecords {
 public:
  CopiedRecords(KxDbObjectId table, std::map<KxDbObjectId, KxDbObjectId> known)
      : table_(table), known_(std::move(known)) {}

  void want(const KxDbObjectId& id) {
    // Sets may share a layer or linetype; it is queued once and so copied once.
    if (isLive(id) && !known_.contains(id) && !wanted_.contains(id)) wanted_.append(id);
  }
  void copy() {
    if (wanted_.isEmpty()) return;
    KxDbIdMapping mapping;
    // After a failed copy the lookup gives null ids for what was wanted, and draw leaves those
    // styles out.
    if (kxdbDeepCloneObjects(wanted_, table_, mapping) != Kstx::eOk) return;
    for (const KxDbObjectId& id : wanted_) known_[id] = mapping.compute(id).value;
  }
  KxDbObjectId operator[](const KxDbObjectId& id) const {
    const auto found = known_.find(id);
    return found == known_.end() ? KxDbObjectId() : found->second;
  }

 private:
  KxDbObjectId table_;
  std::map<KxDbObjectId, KxDbObjectId> known_;
  KxArray<KxDbObjectId> wanted_;
};

Styles stylesIn(const KxDbDatabase& drawing, const OcmpSettings& settings) {
  const KxDbDatabase& source = settings.database;
  // The standard records are mapped to their counterparts in the new drawing, so they are never
  // queued for copying.
  CopiedRecords linetypes(drawing.symbolTableId(KxDbLinetypeTable::desc()),
                          {{source.continuousLinetype(), drawing.continuousLinetype()},
                           {source.byBlockLinetype(), drawing.byBlockLinetype()},
                           {source.byLayerLinetype(), drawing.byLayerLinetype()}});
  CopiedRecords layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                       {{source.layerZero(), drawing.layerZero()}});
  // A copy, so the ids in the settings go on pointing into the source drawing.
  Styles styles = settings.styles;
  for (const ComparedSetStyle& style : styles) {
    linetypes.want(style.linetype);
    layers.want(style.layer);
  }
  linetypes.copy();
  layers.copy();
  for (ComparedSetStyle& style : styles) {
    style.linetype = linetypes[style.linetype];
    style.layer = layers[style.layer];
  }
  return styles;
}

}  // namespace

bool writeComparisonInPlace(const OcmpSettings& settings, ComparedParts& parts,
                            const KxGePoint3d& insertion) {
  // An insertion point of (10, 5, 0) shifts each part by that much, so the origin of the compared
  // geometry lands on the point.
  return draw(settings.database, settings.styles, parts, KxGeMatrix3d::translation(insertion.asVector()));
}

bool writeComparisonToNewDrawing(const OcmpSettings& settings, ComparedParts& parts, const KxString& path) {
  KxDbDatabase drawing(true, true);
  if (!draw(drawing, stylesIn(drawing, settings), parts, KxGeMatrix3d::kIdentity)) return false;
  return writeOverFile(path, [&] { return drawing.saveAs(path) == Kstx::eOk; });
}
