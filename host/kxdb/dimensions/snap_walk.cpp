/*
 * Walks through the entities of a space, into blocks and behind viewports, and offers the points
 * to which one can snap. On the way down it gathers the ids and the transform, so each offer comes
 * in the coordinates of the space together with the path to its source. Derived classes say which
 * boxes matter and take the points and curves. That answer is asked for entities and again for
 * pieces of curves, which keeps large drawings from being searched in full.
 */
#include "host/kxdb/dimensions/snap_walk.h"

#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/near_pieces.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "kxdb/database.h"
#include "kxdb/leader.h"
#include "kxdb/other_curves.h"
#include "kxdb/polyline.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"

// Pieces are counted from 0 but edges from 1, so piece 0 of a polyline is edge 1. A polyline with
// vertex entities is led to by the id of the vertex instead, and other entities keep their way.
SnapWay wayToPart(const KxDbEntity& entity, int index, SnapWay way) {
  if (entity.isKindOf(KxDbPolyline::desc())) {
    way.type = KxDb::kEdgeSubentType;
    way.subent = index + 1;
  }
  if (entity.isKindOf(KxDbVertexPolyline::desc()))
    way.ids.append(static_cast<const KxDbVertexPolyline&>(entity).curveVertexIds()[index]);
  return way;
}

BoxTest SnapWalk::reaching(const KxGeMatrix3d& toSpace) const {
  return [this, toSpace = BoxTransform(toSpace)](const EntityBox& own) {
    // An entity whose snaps may lie away from its box can't be ruled out by the box, so it passes.
    return !own.hasSnapsNear || matters(toSpace(own.wider()));
  };
}

void SnapWalk::walkSpace(KxDbObjectId spaceOrViewport) {
  if (const auto* space = liveObject<KxDbBlockTableRecord>(spaceOrViewport))
    walk(shownEntities(*space, reaching({})), SnapWay());
}

std::vector<ShownModel> SnapWalk::modelsAt(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                                           const KxGePoint3d& point) {
  const bool isOnPaper = spaceOrViewport == drawing.paperSpaceId();
  // Models are only looked at from paper or through a viewport.
  if (!isOnPaper && !liveObject<KxDbViewport>(spaceOrViewport)) return {};
  std::vector<ShownModel> models = viewportsAt(drawing, point);
  if (!isOnPaper)
    std::erase_if(models, [&](const ShownModel& model) { return model.viewport != spaceOrViewport; });
  return models;
}

void SnapWalk::walkBehind(const KxDbDatabase& drawing, const ShownModel& shown) {
  // Works by its lifetime alone, so it must come before the entities are listed and last until
  // they are walked.
  const ViewedThrough through(shown.viewport);
  walk(shownEntities(*liveObject<KxDbBlockTableRecord>(drawing.modelSpaceId()), reaching(shown.toPaper)),
       SnapWay{.ids = {shown.viewport}, .toSpace = shown.toPaper});
}

void SnapWalk::walk(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport, const KxGePoint3d& point) {
  walkSpace(spaceOrViewport);
  for (const ShownModel& model : modelsAt(drawing, spaceOrViewport, point)) walkBehind(drawing, model);
}

void SnapWalk::walk(const std::vector<KxDbObjectId>& entities, const SnapWay& outside) {
  for (const KxDbObjectId& id : entities) {
    // A fresh copy for each entity, or the ids and transforms of one would stay in the way of the
    // next.
    SnapWay way = outside;
    way.ids.append(id);
    const auto* entity = liveObject<KxDbEntity>(id);
    if (!entity) continue;
    if (entity->isKindOf(KxDbBlockReference::desc())) {
      const auto& reference = static_cast<const KxDbBlockReference&>(*entity);
      // The block goes on the right, so its transform comes first: with a shift by 10 inside and a
      // scale of 2 outside, 1 becomes 11 and then 22.
      way.toSpace = way.toSpace * reference.blockTransform();
      // The test uses the transform with this block in it, as the boxes inside are in the
      // coordinates of the block.
      const ShownBlock block(reference, reaching(way.toSpace));
      walk(block.entities(), way);
    } else if (!entity->isKindOf(KxDbLeader::desc()) && !entity->isKindOf(KxDbHelix::desc())) {
      look(*entity, way);
    }
  }
}

void SnapWalk::look(const KxDbEntity& entity, const SnapWay& way) {
  if (!entity.isKindOf(KxDbCurve::desc())) {
    for (const KxDb::OsnapMode mode : {KxDb::kOsModeNode, KxDb::kOsModeIns}) {
      KxArray<KxGePoint3d> points;
      entity.getOsnapPoints(mode, 0, {}, {}, {}, points);
      for (const KxGePoint3d& at : points) offer(mode, way.toSpace * at, way);
    }
    return;
  }
  std::vector<KxDbCurvePiece> pieces;
  // Boxes of pieces are in the coordinates of the entity and must be brought to the space before
  // they are compared.
  const auto isNear = [this, toSpace = BoxTransform(way.toSpace)](const Box& own) {
    return matters(toSpace(own));
  };
  for (const NearPiece& near :
       piecesNear(static_cast<const KxDbCurve&>(entity), isNear, ArcPlace::ArcAndCenter)) {
    pieces.push_back(near.piece.transformed(way.toSpace));
    // The index comes with the piece, since pieces that are far away are left out and counting
    // here would name the wrong segment.
    lookAt(pieces.back(), wayToPart(entity, near.index, way));
  }
  // The curve is passed as one, with the way to the entity and not to a segment.
  passCurve(pieces, way);
}

void SnapWalk::lookAt(const KxDbCurvePiece& piece, const SnapWay& way) {
  const auto at = [&](double param) { return piece.pointAt(param); };
  // On a whole circle start and end coincide by chance of its parameters, so it offers neither
  // these nor a middle.
  const bool isWhole = !piece.isStraight() && piece.isFinite() && isNear(at(piece.start), at(piece.end));
  if (std::isfinite(piece.end) && !isWhole) offer(KxDb::kOsModeEnd, at(piece.end), way);
  if (std::isfinite(piece.start) && !isWhole) offer(KxDb::kOsModeStart, at(piece.start), way);
  // The middle is halfway between the parameters, so both ends must be finite.
  if (piece.isFinite() && !isWhole) offer(KxDb::kOsModeMid, at((piece.start + piece.end) / 2), way);
  if (piece.isStraight()) return;
  offer(KxDb::kOsModeCen, piece.origin, way);
  if (way.subent > 0 || piece.base != 0) return;  // a segment has no axes of its own
  // An arc offers only those of the four quadrants that lie on it.
  for (const KxGeVector3d& out : {piece.u, piece.v, -piece.u, -piece.v})
    if (const KxGePoint3d quadrant = piece.origin + out; isOn(piece, quadrant))
      offer(KxDb::kOsModeQuad, quadrant, way);
}
