/*
 * Finds how far entities reach and keeps the answers until something they rest on changes. A plain
 * entity is drawn into a picture and its points boxed; tables go through TableReach where it can
 * follow them, and references combine the boxes of their blocks. Each kept box carries the version
 * of its basis, so raising one counter outdates all boxes of that basis without visiting them.
 * Changes have to arrive through noteChange, and the boxes of a drawing are fetched through of,
 * which first compares its settings with those last seen.
 */
#include "host/kxgi/entity_boxes.h"

#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "host/kxdb/curves/near_pieces.h"
#include "host/kxdb/dimensions/snap_walk.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxgi/picture.h"
#include "host/kxgi/table_reach.h"
#include "host/kxgi/text_points.h"
#include "kxdb/attached_files.h"
#include "kxdb/block_reference.h"
#include "kxdb/dimension.h"
#include "kxdb/dimension_style.h"
#include "kxdb/layer.h"
#include "kxdb/leader.h"
#include "kxdb/linetype.h"
#include "kxdb/multileader_style.h"
#include "kxdb/multiline_style.h"
#include "kxdb/table_style.h"
#include "kxdb/text_style.h"
#include "kxdb/tolerance_frame.h"
#include "kxdb/viewport.h"

Box::Box(const std::vector<KxGePoint3d>& points) {
  for (const KxGePoint3d& point : points) add(point);
}

// The box comes first in each min and max, so a NaN coordinate compares false and changes nothing.
// The first real point replaces both infinite ends.
void Box::add(const KxGePoint3d& p) {
  least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
  most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
}

void Box::add(const Box& other) {
  // The infinite corners of an empty box would stretch this one over everything.
  if (other.isEmpty()) return;
  add(other.least);
  add(other.most);
}

Box Box::everywhere() {
  Box box;
  std::swap(box.least, box.most);
  return box;
}

// A side from 2 to 5 becomes -1 to 8. An axis on which the box is flat gains nothing.
Box Box::wider() const {
  if (isEmpty() || std::isinf(most.x)) return *this;
  Box wide;
  wide.least = least - (most - least);
  wide.most = most + (most - least);
  return wide;
}

// Edges count as inside, and an empty box is contained in every box.
bool Box::contains(const Box& other) const {
  return least.x <= other.least.x && least.y <= other.least.y && least.z <= other.least.z &&
         most.x >= other.most.x && most.y >= other.most.y && most.z >= other.most.z;
}

bool Box::touches(const Box& other) const {
  return least.x <= other.most.x && least.y <= other.most.y && least.z <= other.most.z &&
         most.x >= other.least.x && most.y >= other.least.y && most.z >= other.least.z;
}

Box EntityBox::withRoom() const {
  Box wide = *this;
  const KxGeVector3d more{room, room, room};
  wide.least = least - more;
  wide.most = most + more;
  return wide;
}

void EntityBox::makeRoomFor(const Box& all) {
  // Infinite ends would make the room infinite or NaN.
  if (isEmpty() || std::isinf(most.x) || std::isinf(all.most.x)) return;
  // One number serves all sides, so the largest overhang wins: 0 to 10 held by -1 to 13 gives 3.
  // It never shrinks, as the room so far takes part.
  const KxGeVector3d below = least - all.least, above = all.most - most;
  room = std::max({room, below.x, below.y, below.z, above.x, above.y, above.z});
}

namespace {

KxGeVector3d size(const KxGeVector3d& way) { return {std::abs(way.x), std::abs(way.y), std::abs(way.z)}; }

// Whether each axis of one system lies along one of the other.
bool liesAlongAxes(const KxGeVector3d& size) { return (size.x > 0) + (size.y > 0) + (size.z > 0) <= 1; }

class SnapsNear : public SnapWalk {
 public:
  SnapsNear(const KxDbEntity& entity, const Box& box) : around_(box.wider()) {
    // By now around_ and all are set, and offer answers from this class, since the walk starts in
    // its own constructor's body.
    look(entity, {.ids = {entity.objectId()}});
  }
  bool all = true;

 private:
  bool matters(const Box&) const override { return true; }
  void offer(KxDb::OsnapMode, const KxGePoint3d& at, const SnapWay&) override {
    all = all && around_.contains(Box({at}));
  }
  void passCurve(const std::vector<KxDbCurvePiece>&, const SnapWay&) override {}

  const Box around_;
};

// Of what isn't known more closely.
const EntityBox kEverywhere{Box::everywhere(), false};

bool hasDimensionStyle(const KxDbEntity& entity) {
  return entity.isKindOf(KxDbDimension::desc()) || entity.isKindOf(KxDbLeader::desc()) ||
         entity.isKindOf(KxDbFcf::desc());
}

double swellOf(const KxDbEntity& entity) {
  double most = 0;
  if (entity.isKindOf(KxDbCurve::desc()))
    for (const KxDbCurvePiece& piece : static_cast<const KxDbCurve&>(entity).pieces())
      most = std::max(most, swellOf(piece));
  if (!entity.isKindOf(KxDbDimension::desc())) return most;
  // A dimension's lines lie in a block of its own, which may be null; the largest swell counts,
  // not the sum, as the room surrounds the whole box.
  const auto* lines =
      liveObject<KxDbBlockTableRecord>(static_cast<const KxDbDimension&>(entity).dimBlockId());
  if (lines)
    for (const KxDbObjectId& id : lines->entityIds())
      most = std::max(most, swellOf(*liveObject<KxDbEntity>(id)));
  return most;
}

// All places at which an entity can be picked that has just been drawn into the box.
Box placesToPick(const KxDbEntity& entity, const Picture& drawn, EntityBox box) {
  // The box is a copy, so the caller's room stays as it was until makeRoomFor gets the result.
  box.room = swellOf(entity);
  Box all = box.withRoom();
  for (const KxGePoint3d& point : pointsOfText(entity, drawn)) all.add(point);
  return all;
}

// Holds a count one higher.
class Counted {
 public:
  explicit Counted(std::size_t& count) : count_(count) { ++count_; }
  ~Counted() { --count_; }
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;

 private:
  std::size_t& count_;
};

bool isSpace(const KxDbBlockTableRecord& block) {
  const KxDbDatabase* drawing = block.database();
  return drawing && (!block.getLayoutId().isNull() || block.objectId() == drawing->modelSpaceId());
}

}  // namespace

// The axes are compared with zero exactly: a quarter turn whose matrix holds a tiny rounding rest
// counts as not keeping them, which errs on the careful side.
BoxTransform::BoxTransform(const KxGeMatrix3d& transform)
    : transform_(transform),
      x_(size(transform * KxGeVector3d::kXAxis)),
      y_(size(transform * KxGeVector3d::kYAxis)),
      z_(size(transform * KxGeVector3d::kZAxis)),
      isIdentity_(transform == KxGeMatrix3d::kIdentity),
      keepsAxes_(liesAlongAxes(x_) && liesAlongAxes(y_) && liesAlongAxes(z_)) {}

Box BoxTransform::operator()(const Box& box) const {
  // Infinite ends would turn the middle into NaN.
  if (box.isEmpty() || std::isinf(box.most.x) || isIdentity_) return box;
  const KxGeVector3d half = (box.most - box.least) * 0.5;
  const KxGePoint3d middle = transform_ * (box.least + half);
  // How far the turned half sides add up on each axis. Turned by 45 degrees, a square from -1 to 1
  // reaches 0.707 + 0.707 = 1.414 each way.
  const KxGeVector3d reach = x_ * half.x + y_ * half.y + z_ * half.z;
  Box moved;
  moved.least = middle - reach;
  moved.most = middle + reach;
  return moved;
}

struct EntityBoxes::KnownTable {
  TableReach reach;
  unsigned version = 0;                  // that of what stands by itself
  std::set<KxDbObjectId> changedFields;  // since it was looked at
};

EntityBoxes::EntityBoxes() = default;
EntityBoxes::EntityBoxes(EntityBoxes&&) noexcept = default;
EntityBoxes& EntityBoxes::operator=(EntityBoxes&&) noexcept = default;
EntityBoxes::~EntityBoxes() = default;

const EntityBox& EntityBoxes::keep(KxDbObjectId id, const EntityBox& box, Basis basis) {
  const std::uint64_t place = Drawings::placeOf(id), page = place / kInPage;
  if (page >= pages_.size()) pages_.resize(page + 1);
  // Pages are held by pointer, so references to kept boxes survive when pages_ grows; keeping the
  // same id again overwrites its box in place.
  if (!pages_[page]) pages_[page] = std::make_unique<Page>();
  Known& known = (*pages_[page])[place % kInPage];
  known = {box, id, basis, version(basis)};
  return known.box;
}

void EntityBoxes::checkSurroundings(const KxDbDatabase& drawing) {
  const Surroundings now{drawing.qtextmode(), drawing.textstyle(), drawing.tablestyle()};
  if (surroundings_ != now) ++ownVersion_, ++styledVersion_;
  if (surroundings_ != now || externalReadings_ != externalReadings()) forgetReferences();
  surroundings_ = now;
  externalReadings_ = externalReadings();
}

EntityBoxes& EntityBoxes::of(const KxDbDatabase& drawing) {
  EntityBoxes& boxes = drawing.state().extents.entities;
  boxes.checkSurroundings(drawing);
  return boxes;
}

const EntityBox& EntityBoxes::of(KxDbObjectId id) {
  static const EntityBox kNone;
  const KxDbDatabase* drawing = id.database();
  return drawing ? of(*drawing).find(id) : kNone;
}

const EntityBox& EntityBoxes::look(KxDbObjectId id) {
  if (const auto* reference = plainReference(id)) return lookAtReference(*reference);
  auto* entity = liveObject<KxDbEntity>(id);
  // What is no live entity gets an empty box, kept like the others.
  return entity ? lookAtDrawn(*entity) : keep(id, {}, Basis::Own);
}

const EntityBox& EntityBoxes::lookAtDrawn(KxDbEntity& entity) {
  if (entity.isKindOf(KxDbViewport::desc()))
    return keep(entity.objectId(), {Box::everywhere(), false, true}, Basis::Own);
  const ViewedThrough everything{KxDbObjectId()};
  if (entity.isKindOf(KxDbTable::desc()))
    if (const EntityBox* known = lookAtTable(static_cast<const KxDbTable&>(entity))) return *known;
  // The counter tells whether drawing went into blocks. If so while another block is being shown,
  // contents may be missing, so the answer is everywhere and isn't kept.
  const int before = blocksShownSoFar();
  Picture picture{KxGsView()};
  picture.draw(entity);
  const bool showsBlocks = before != blocksShownSoFar();
  // A block that is being shown isn't shown inside itself.
  if (showsBlocks && !Host::current().drawings.blocksShown.empty()) return kEverywhere;
  EntityBox box;
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) box.add(point);
  if (picture.dependsOnView())
    box = {Box::everywhere(), false, true};
  else if (!box.isEmpty())
    box.hasSnapsNear = SnapsNear(entity, box).all;
  if (!picture.dependsOnView()) box.makeRoomFor(placesToPick(entity, picture, box));
  // Comes before the style: whatever raises styledVersion_ also raises drawnVersion_, so a
  // dimension that shows blocks still follows its style.
  if (showsBlocks) return keep(entity.objectId(), box, Basis::DrawnContents);
  return keep(entity.objectId(), box, hasDimensionStyle(entity) ? Basis::Styled : Basis::Own);
}

// Null when it has to be drawn as a whole.
const EntityBox* EntityBoxes::lookAtTable(const KxDbTable& table) {
  const int before = blocksShownSoFar();
  KnownTable& known = tables_[table.objectId()];
  // A new entry has version 0 while the counter starts at 1, so it begins with an empty reach, as
  // does one from before a change of looks.
  if (std::exchange(known.version, ownVersion_) != ownVersion_) known.reach = {};
  const std::set<KxDbObjectId> changedFields = std::exchange(known.changedFields, {});
  const bool isKnown = known.reach.follow(table, changedFields), showsBlocks = before != blocksShownSoFar();
  if (!isKnown || (showsBlocks && !Host::current().drawings.blocksShown.empty())) {
    // rowsOf then finds no entry and answers null.
    tables_.erase(table.objectId());
    return nullptr;
  }
  return &keep(table.objectId(), known.reach.box(table), showsBlocks ? Basis::DrawnContents : Basis::Own);
}

const TableReach* EntityBoxes::rowsOf(const KxDbTable& table) {
  // Brings the entry up to date first, if the table's box is outdated.
  find(table.objectId());
  const auto known = tables_.find(table.objectId());
  return known == tables_.end() ? nullptr : &known->second.reach;
}

// With what is hidden at the moment.
const EntityBox& EntityBoxes::lookAtReference(const KxDbBlockReference& reference) {
  EntityBox box{{}, false};
  // While box holds what is drawn, this holds the same with room for picking; what it has beyond
  // box becomes the room at the end.
  Box all;
  for (const KxDbObjectId& text : reference.attributeIds()) {
    box.add(find(text));
    all.add(find(text).withRoom());
  }
  if (const KxDbObjectId block = blockShownBy(reference.objectId()); !block.isNull()) {
    // The block may lie in another drawing, whose own boxes then answer.
    const EntityBox& contents = of(*block.database()).lookAtContents(block);
    const BoxTransform toReference(reference.blockTransform());
    box.add(toReference(contents));
    all.add(toReference(contents.withRoom()));
    box.hasSnapsNear = contents.hasSnapsNear;
  }
  box.makeRoomFor(all);
  return keep(reference.objectId(), box, Basis::Contents);
}

const EntityBox& EntityBoxes::lookAtContents(KxDbObjectId block) {
  if (const Known* known = findKnown(block)) return known->box;
  if (blocksLookedInto_ > kDeepestBlocks) return kEverywhere;
  const Counted deeper(blocksLookedInto_);
  keep(block, kEverywhere, Basis::Contents);  // for a block that leads back to itself
  EntityBox box{{}, false, false, true};
  Box all;
  for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(block)->entityIds()) {
    const EntityBox& own = find(id);
    // A box that is everywhere would swallow the block's. A block with only such entities gets an
    // empty one.
    if (!own.dependsOnView) {
      box.add(own);
      all.add(own.withRoom());
    }
    box.hasSnapsNear = box.hasSnapsNear && own.hasSnapsNear;
  }
  box.makeRoomFor(all);
  return keep(block, box, Basis::Contents);
}

namespace {

// What the entities that use it are drawn with.
bool isPartOfLooks(const KxDbObject& object) {
  const auto isOne = [&](const KxRxClass* kind) { return object.isKindOf(kind); };
  const KxRxClass* const kinds[] = {KxDbTextStyleTableRecord::desc(), KxDbTableStyle::desc(),
                                    KxDbMLeaderStyle::desc(),         KxDbMlineStyle::desc(),
                                    KxDbRasterImageDef::desc(),       KxDbUnderlayDefinition::desc(),
                                    KxDbLinetypeTableRecord::desc()};
  return std::any_of(std::begin(kinds), std::end(kinds), isOne);
}

}  // namespace

// It also belongs to what it is part of, up to the space that that lies in; what lies in another block may be
// shown anywhere.
void EntityBoxes::forgetWithOwners(const KxDbObject& object) {
  constexpr int kDeepest = 100;
  const KxDbObject* part = &object;
  KxDbObjectId inside;
  for (int i = 0; i < kDeepest && part; ++i) {
    // A change below a table walks up to it: inside then names the part directly under the table,
    // which is noted for the next look. When the table itself changed, inside is still null.
    if (const auto table = tables_.find(part->objectId()); table != tables_.end()) {
      if (!liveObject<KxDbTable>(part->objectId()))
        tables_.erase(table);
      else if (!inside.isNull())
        table->second.changedFields.insert(inside);
    }
    const ObjectSlot* owner = findSlot(part->ownerId());
    const bool isBlock = part->isKindOf(KxDbBlockTableRecord::desc()),
               isShared = isBlock && !(owner && owner->object->isKindOf(KxDbEntity::desc()));
    // Counts for all drawings, so it only rises when the block's box is still valid; references
    // that rest on it are outdated with it.
    if (isShared && findKnown(part->objectId())) ++contentsVersion_;
    if (isShared && !isSpace(static_cast<const KxDbBlockTableRecord&>(*part))) ++drawnVersion_;
    // An attribute's change thus forgets the attribute and its reference, then stops at the space
    // they lie in.
    if (isShared) return;
    forget(part->objectId());
    inside = part->objectId();
    part = owner ? owner->object.get() : nullptr;
  }
}

void EntityBoxes::noteChange(const KxDbObject& object) {
  // Without pages no box has been kept, so there is nothing to forget.
  if (!pages_.empty()) forgetWithOwners(object);
  if (object.isKindOf(KxDbEntity::desc())) return;
  const ObjectSlot* slot = findSlot(object.objectId());
  if (!slot || slot->presence == Presence::Absent || slot->appended) return;  // nothing uses it yet
  const bool isDimensionStyle = object.isKindOf(KxDbDimStyleTableRecord::desc()),
             isLayer = object.isKindOf(KxDbLayerTableRecord::desc()), isPart = isPartOfLooks(object);
  // Three grades: a part of the looks outdates all bases, a dimension style the styled boxes and
  // those that show blocks, a layer only the latter.
  if (isPart) ++ownVersion_;
  if (isPart || isDimensionStyle) ++styledVersion_;
  if (isPart || isDimensionStyle || isLayer) forgetReferences();
}
