#include "host/kxgi/entity_boxes.h"

#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgi/picture.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_association.h"
#include "kxdb/field.h"
#include "kxdb/viewport.h"

Box::Box(const std::vector<KxGePoint3d>& points) {
  for (const KxGePoint3d& point : points) add(point);
}

void Box::add(const KxGePoint3d& p) {
  least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
  most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
}

bool Box::contains(const Box& other) const {
  return least.x <= other.least.x && least.y <= other.least.y && least.z <= other.least.z &&
         most.x >= other.most.x && most.y >= other.most.y && most.z >= other.most.z;
}

namespace {

KxGeVector3d size(const KxGeVector3d& way) { return {std::abs(way.x), std::abs(way.y), std::abs(way.z)}; }

bool isSpace(const KxDbBlockTableRecord& block) {
  const KxDbDatabase* drawing = block.database();
  return drawing && (block.objectId() == drawing->modelSpaceId() || !block.getLayoutId().isNull());
}

}  // namespace

BoxTransform::BoxTransform(const KxGeMatrix3d& transform)
    : transform_(transform),
      x_(size(transform * KxGeVector3d::kXAxis)),
      y_(size(transform * KxGeVector3d::kYAxis)),
      z_(size(transform * KxGeVector3d::kZAxis)) {}

Box BoxTransform::operator()(const Box& box) const {
  if (box.isEmpty() || transform_ == KxGeMatrix3d::kIdentity) return box;
  const KxGeVector3d half = (box.most - box.least) * 0.5;
  const KxGePoint3d middle = transform_ * (box.least + half);
  const KxGeVector3d reach = x_ * half.x + y_ * half.y + z_ * half.z;
  Box moved;
  moved.least = middle - reach;
  moved.most = middle + reach;
  return moved;
}

const Box* EntityBoxes::find(KxDbObjectId id) {
  const KxDbDatabase& drawing = *id.database();
  const Surroundings now{drawing.qtextmode(), drawing.textstyle(), drawing.tablestyle()};
  if (surroundings_ != now) known_.clear();
  surroundings_ = now;
  if (const auto found = known_.find(id.number()); found != known_.end()) return &found->second;

  // A block that is being shown isn't shown inside itself.
  if (!Host::current().drawings.blocksShown.empty()) return nullptr;
  const KxDbObjectPointer<KxDbEntity> entity(id);
  if (!entity || entity->isKindOf(KxDbViewport::desc())) return nullptr;
  const ViewedThrough everything{KxDbObjectId()};
  const int external = externalBlocksShown();
  Picture picture{KxGsView()};
  picture.draw(*entity);
  if (picture.dependsOnView() || external != externalBlocksShown()) return nullptr;
  Box box;
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) box.add(point);
  return &(known_[id.number()] = box);
}

// What it is part of, up to the space that it lies in; what lies in another block may be shown anywhere.
void EntityBoxes::dropWithOwners(KxDbObjectId id) {
  constexpr int kDeepest = 100;
  for (int i = 0; i < kDeepest && !id.isNull(); ++i) {
    known_.erase(id.number());
    const ObjectSlot* slot = findSlot(id);
    const auto* owner = slot ? liveObject<KxDbObject>(slot->object->ownerId()) : nullptr;
    const bool isBlock = owner && owner->isKindOf(KxDbBlockTableRecord::desc());
    if (isBlock && isSpace(static_cast<const KxDbBlockTableRecord&>(*owner))) return;
    if (isBlock && !liveObject<KxDbEntity>(owner->ownerId())) return known_.clear();
    id = owner ? owner->objectId() : KxDbObjectId();
  }
}

void EntityBoxes::noteChange(const KxDbObject& object) {
  if (known_.empty()) return;
  for (const KxRxClass* unseen : {KxDbDictionary::desc(), KxDbSymbolTable::desc(), KxDbDimAssoc::desc()})
    if (object.isKindOf(unseen)) return;
  const auto* block = object.isKindOf(KxDbBlockTableRecord::desc())
                          ? static_cast<const KxDbBlockTableRecord*>(&object)
                          : nullptr;
  if (block && isSpace(*block)) return;
  const bool isPart = object.isKindOf(KxDbEntity::desc()) || object.isKindOf(KxDbField::desc()) ||
                      (block && liveObject<KxDbEntity>(block->ownerId()));
  if (isPart)
    dropWithOwners(object.objectId());
  else
    known_.clear();
}
