/*
 * Finds which of some entities lies nearest to a picked point, within the PICKBOX distance. Each
 * entity yields two distances, one to what it draws and one to the points of its text. Block
 * references and dimensions are measured through their parts, curves by their pieces and the rest
 * from a picture. The nearest hatch, other entity and point of text then compete by kind as well
 * as by distance. When aiming in space, that measure goes first, and the one along the view is
 * used if it finds nothing.
 */
#include "host/view/pick_box.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/curves/near_pieces.h"
#include "host/kxgi/table_reach.h"
#include "host/kxgi/text_points.h"
#include "kxdb/block.h"
#include "kxdb/dimension.h"
#include "kxdb/hatch.h"
#include "kxdb/table.h"

bool Found::goesBefore(const Found& other) const {
  if (what == Nothing || other.what == Nothing) return what != Nothing;
  // Two finds of the same kind each go before the other, so this is no strict order such as
  // sorting needs.
  return isInSpace == other.isInSpace ? what <= other.what : isInSpace;
}

PickBox::PickBox(const KxGsView& view, const KxGePoint3d& point, Aim aim)
    : view_(view),
      reach_(Host::current().variables.integer(L"PICKBOX")),
      toDevice_(view.worldToDeviceMatrix()),
      point_(point),
      pixel_(toDevice_ * point),
      inView_(view, point, PickDistance::Along::View, reach_),
      inSpace_(view, point, PickDistance::Along::Space, reach_),
      aim_(aim) {}

Found PickBox::nearest(const std::vector<KxDbObjectId>& entities, const KxGeMatrix3d& toWorld) const {
  Found found;
  if (aim_ == Aim::Space) found = nearest(entities, {inSpace_, toWorld});
  found.isInSpace = found.what != Found::Nothing;
  return found.isInSpace ? found : nearest(entities, {inView_, toWorld});
}

BoxTest PickBox::reaching(const KxGeMatrix3d& toWorld) const {
  // An empty test rules nothing out, and the callers check for that before they use it.
  if (view_.isPerspective()) return {};
  return [this, toPixels = BoxTransform(toDevice_ * toWorld)](const EntityBox& own) {
    const Box pixels = toPixels(own.withRoom());
    // One pixel more than the reach: with a PICKBOX of 3, a box that ends at 100 still matters to
    // a point at 104.
    const double around = reach_ + 1;
    return pixel_.x >= pixels.least.x - around && pixel_.x <= pixels.most.x + around &&
           pixel_.y >= pixels.least.y - around && pixel_.y <= pixels.most.y + around;
  };
}

bool PickBox::isIn(const KxDbTable& table, const KxGeMatrix3d& toWorld) const {
  const KxGePoint3d point = toWorld.inverse() * point_;
  const KxGeVector3d up = table.normal().normal();
  // The foot of the point on the table's plane: from height 5 over a table at height 2 it moves by
  // -3 along the normal. The foot must also lie within reach of the point, or a table far behind
  // would be hit.
  const KxGePoint3d inPlane = point + up * (table.position() - point).dotProduct(up);
  int row, column, content;
  KxDbTable::HitItem item;
  return inSpace_.to(toWorld * inPlane) <= reach_ &&
         table.hitTest(point, up, 0, 0, row, column, content, item);
}

// Infinity stands for nothing there, and fails each comparison with the reach.
struct PickBox::Away {
  double drawn = std::numeric_limits<double>::infinity();
  double pointOfText = std::numeric_limits<double>::infinity();

  void add(const Away& part) {
    drawn = std::min(drawn, part.drawn);
    pointOfText = std::min(pointOfText, part.pointOfText);
  }
};

Found PickBox::nearest(const std::vector<KxDbObjectId>& entities, const Measure& measure) const {
  constexpr double kSamePixel = 0.5;
  struct {
    double away;
    // All start at the reach without an id, so something exactly at that distance still counts,
    // and of equals the later one wins.
    KxDbObjectId id;
  } hatch{reach_, {}}, other{reach_, {}}, text{reach_, {}};
  for (const KxDbObjectId id : entities) {
    if (passedOver_.contains(id)) continue;
    const Away away = awayOf(id, measure);
    auto& found = liveObject<KxDbHatch>(id) ? hatch : other;
    if (away.drawn <= found.away) found = {away.drawn, id};
    if (away.pointOfText <= text.away) text = {away.pointOfText, id};
  }
  // Exactly the reach is how the inside of a table is reported, so it means an area. It also holds
  // when no other entity was found. In both cases a point of text is preferred.
  const bool isArea = other.away >= reach_;
  if (!text.id.isNull() && isArea) return {text.id, Found::PointOfText};
  // A hatch must be clearly nearer than its rival: with the other at 2.0, one at 1.8 loses and one
  // at 1.0 wins.
  const bool isHatch = other.id.isNull() || (!hatch.id.isNull() && hatch.away < other.away - kSamePixel);
  if (isHatch) return {hatch.id, hatch.id.isNull() ? Found::Nothing : Found::Area};
  return {other.id, isArea ? Found::Area : Found::Drawn};
}

PickBox::Away PickBox::awayOf(KxDbObjectId id, const Measure& measure) const {
  if (const auto* reference = plainReference(id)) return awayOf(*reference, measure);
  const KxDbObjectPointer<KxDbEntity> entity(id);
  if (!entity) return {};
  if (const auto* dimension = liveObject<KxDbDimension>(id)) return awayOf(*dimension, measure);
  if (const auto* curve = liveObject<KxDbCurve>(id)) return {awayOf(*curve, measure)};
  Picture picture(view_);
  // Has to stay in scope while the entity is drawn, since it places what is drawn in the world.
  const KxGiModelTransform placed(picture.geometry(), measure.toWorld);
  const BoxTest matters = reaching(measure.toWorld);
  const auto* table = liveObject<KxDbTable>(id);
  const TableReach* rows = table ? EntityBoxes::of(*table->database()).rowsOf(*table) : nullptr;
  if (rows && matters) {
    TableRows near(static_cast<KxDbTable&>(*entity), rows->rowsWithin(*table, matters));
    picture.draw(near);
  } else {
    picture.draw(*entity);
  }
  Away least;
  for (const Picture::Element& element : picture.elements()) least.add({measure.distance.to(element)});
  for (const KxGePoint3d& point : pointsOfText(*entity, picture, measure.toWorld))
    least.pointOfText = std::min(least.pointOfText, measure.distance.to(point));
  // The address tells which of the two measures is in use; Measure must go on referring to the
  // member and not to a copy. The inside counts as just within reach, so that any nearer line
  // wins.
  if (table && &measure.distance == &inSpace_ && isIn(*table, measure.toWorld)) least.add({reach_});
  return least;
}

// Of one without an end, as much as can be seen at the point from nearly anywhere.
static KxDbCurvePiece endedAround(KxDbCurvePiece piece, const KxGePoint3d& point) {
  constexpr double kFar = 1000;
  // The distance is divided by the length of u to get parameters: with u 2 long and the point 4
  // from the origin, the piece goes 1000 * 5 / 2 = 2500 to either side. A ray keeps its own end.
  const double near = piece.paramNear(point),
               reach = kFar * (1 + point.distanceTo(piece.origin)) / piece.u.length();
  piece.start = std::max(piece.start, near - reach);
  piece.end = std::min(piece.end, near + reach);
  return piece;
}

double PickBox::awayOf(const KxDbCurve& curve, const Measure& measure) const {
  const BoxTest matters = reaching(measure.toWorld);
  const auto isNear = [&](const Box& own) { return !matters || matters(EntityBox{own}); };
  double least = std::numeric_limits<double>::infinity();
  // If no piece is near, the distance stays infinite.
  for (const NearPiece& near : piecesNear(curve, isNear, ArcPlace::Arc)) {
    const KxDbCurvePiece piece =
        near.piece.isFinite() ? near.piece : endedAround(near.piece, measure.toWorld.inverse() * point_);
    if (!isNear(boxAround(piece))) continue;  // most of a long one
    least = std::min(least, measure.distance.to(piece, measure.toWorld));
  }
  return least;
}

// Its text is part of it, and has no place of its own.
PickBox::Away PickBox::awayOf(const KxDbDimension& dimension, const Measure& measure) const {
  Away least;
  // Without its block the dimension can't be found. Hidden parts don't count.
  if (const auto* parts = liveObject<KxDbBlockTableRecord>(dimension.dimBlockId()))
    for (const KxDbObjectId& id : parts->entityIds())
      if (const auto* part = liveObject<KxDbEntity>(id); part && part->visibility() == KxDb::kVisible)
        least.add({awayOf(id, measure).drawn});
  return least;
}

PickBox::Away PickBox::awayOf(const KxDbBlockReference& reference, const Measure& measure) const {
  Away least;
  // The reference's own transform applies first, then those around it, and nested references go on
  // multiplying in the same way.
  const KxGeMatrix3d inside = measure.toWorld * reference.blockTransform();
  const ShownBlock block(reference, reaching(inside));
  // These are measured with the outer transform, as they lie beside the reference and not within
  // its block.
  for (const KxDbObjectId text : block.texts()) least.add(awayOf(text, measure));
  for (const KxDbObjectId id : block.entities())
    if (!EntityBoxes::of(id).dependsOnView) least.add(awayOf(id, {measure.distance, inside}));
  return least;
}
