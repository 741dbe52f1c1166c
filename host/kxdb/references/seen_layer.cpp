/*
 * Works out on which layer the user sees an entity, and whether that layer lets it be seen. An
 * entity on layer 0 takes the layer from the newest SeenThrough while one lives; otherwise, if it
 * is being edited in place, from the references along the edit's path. A frozen layer hides at
 * once, but an entity on a layer that is off can still be seen if it is a reference with a visible
 * part, which OtherLayers searches for.
 */
#include "host/kxdb/references/seen_layer.h"

#include <algorithm>
#include <set>
#include <utility>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/viewed_through.h"
#include "kxdb/attribute.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"

namespace {

std::vector<LayerSeenThrough>& seenThrough() { return Host::current().drawings.layersSeenThrough; }

bool isOff(KxDbObjectId id) {
  const auto* layer = liveObject<KxDbLayerTableRecord>(id);
  return layer && layer->isOff();
}

bool isFrozen(KxDbObjectId id) {
  const auto* layer = liveObject<KxDbLayerTableRecord>(id);
  return (layer && layer->isFrozen()) || isFrozenInView(id);
}

bool isEdited(const KxDbEntity& entity, const KxDbReferenceEdit& edit) {
  return entity.ownerId() == edit.space() && !edit.isOutside(entity.objectId());
}

// That of the innermost reference which isn't on layer 0 itself.
KxDbObjectId layerOfEdited(const KxDbReferenceEdit& edit, KxDbObjectId zero) {
  // The path is taken from its start, innermost first: with one reference on layer 0 inside
  // another on WALL, the loop passes the first and returns WALL.
  for (const KxDbObjectId& id : edit.path()) {
    const auto* reference = liveObject<KxDbBlockReference>(id);
    const KxDbDatabase* drawing = reference ? reference->database() : nullptr;
    if (drawing && reference->layerId() != drawing->layerZero()) return reference->layerId();
  }
  return zero;
}

// Looks through the references that can only be seen by what lies on other layers in them.
class OtherLayers {
 public:
  bool areSeenIn(const KxDbBlockReference& whole, KxDbObjectId layer) {
    pending_ = {{&whole, layer}};
    while (!pending_.empty()) {
      // Copied out and removed first, because isSeen adds further references to the list while
      // this one is being looked through.
      const auto [reference, seenOn] = pending_.back();
      pending_.pop_back();
      if (hasSeenText(*reference, seenOn) || hasSeenPart(*reference, seenOn)) return true;
    }
    return false;
  }

 private:
  bool hasSeenText(const KxDbBlockReference& reference, KxDbObjectId seenOn) {
    const KxArray<KxDbObjectId> texts = reference.attributeIds();
    return !texts.isEmpty() && std::any_of(texts.begin(), texts.end(), [&](KxDbObjectId id) {
      const auto* text = liveObject<KxDbAttribute>(id);
      return text && !text->isInvisible() && isSeen(*text, text->database()->layerZero(), seenOn);
    });
  }

  bool hasSeenPart(const KxDbBlockReference& reference, KxDbObjectId seenOn) {
    const auto* contents = contentsOf(reference.blockTableRecord());
    // A block is looked through once for each layer it is seen on, since its parts on layer 0
    // change with that layer. This also ends the search when blocks contain each other.
    if (!contents || !known_.insert({contents->objectId(), seenOn}).second) return false;
    const KxDbObjectId zero = contents->database()->layerZero();
    const KxArray<KxDbHardOwnerId>& parts = ObjectAccess::entities(*contents);
    return std::any_of(parts.begin(), parts.end(), [&](KxDbObjectId id) {
      const auto* part = liveObject<KxDbEntity>(id);
      return part && !part->isKindOf(KxDbAttributeDefinition::desc()) && isSeen(*part, zero, seenOn);
    });
  }

  bool isSeen(const KxDbEntity& part, KxDbObjectId zero, KxDbObjectId seenOn) {
    const KxDbObjectId layer = part.layerId() == zero ? seenOn : part.layerId();
    if (isHidden(part) || isFrozen(layer)) return false;
    if (!isOff(layer)) return true;
    // An inner reference on a layer that is off isn't seen itself, but its parts may be, so it is
    // queued with the layer that its own layer 0 now means.
    if (const auto* inner = plainReference(part.objectId())) pending_.emplace_back(inner, layer);
    return false;
  }

  std::vector<std::pair<const KxDbBlockReference*, KxDbObjectId>> pending_;
  std::set<std::pair<KxDbObjectId, KxDbObjectId>> known_;  // blocks, and the layers that they were seen on
};

}  // namespace

KxDbObjectId seenLayer(const KxDbEntity& entity) {
  const KxDbObjectId own = entity.layerId();
  if (!seenThrough().empty()) return own == seenThrough().back().zero ? seenThrough().back().seenOn : own;
  const KxDbDatabase* drawing = entity.database();
  const KxDbReferenceEdit* edit = drawing ? referenceEditOf(*drawing) : nullptr;
  if (!edit || !isEdited(entity, *edit) || own != drawing->layerZero()) return own;
  return layerOfEdited(*edit, own);
}

bool isSeenByLayer(const KxDbEntity& entity) {
  const KxDbObjectId layer = seenLayer(entity);
  if (isFrozen(layer)) return false;
  if (!isOff(layer)) return true;
  const KxDbBlockReference* reference = plainReference(entity.objectId());
  return reference && OtherLayers().areSeenIn(*reference, layer);
}

SeenThrough::SeenThrough(const KxDbBlockReference& reference, const KxDbBlockTableRecord* contents) {
  // Asked before the push, so that the enclosing SeenThrough still answers: a reference on layer 0
  // inside one seen on WALL passes WALL on. Null contents push an invalid id as zero, which keeps
  // the pop in the destructor balanced.
  const KxDbObjectId layer = seenLayer(reference);
  seenThrough().push_back({contents ? contents->database()->layerZero() : KxDbObjectId(), layer});
}
SeenThrough::~SeenThrough() { seenThrough().pop_back(); }
