/*
 * Makes hatch loops of closed curves and keeps them up to date. A changed curve reaches
 * HatchFollowing, which has the hatch follow it: if the drawing's filledHatches contains the
 * hatch, only the loops of that curve are compared and replaced, otherwise all outlines are filled
 * again and the hatch is added there. Loops and outlines match by index, and the first outline
 * gives the elevation.
 */
#include "host/kxdb/entities/hatch_outlines.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/eval_watcher.h"
#include "kxdb/hatch.h"

namespace {

// In the plane of a loop.
bool isArcInPlane(const KxDbCurvePiece& piece) {
  constexpr double kRounding = 1e-9;
  // An arc of a circle has axes of equal length at right angles, here without z. The room grows
  // with the radius, and with its square for the product of two axes.
  const double radius = piece.u.length(), room = kRounding * radius;
  return std::abs(piece.v.length() - radius) <= room &&
         std::abs(piece.u.dotProduct(piece.v)) <= room * radius && std::abs(piece.u.z) <= room &&
         std::abs(piece.v.z) <= room;
}

double turnOf(const KxDbCurvePiece& piece) { return std::abs(piece.turn * (piece.end - piece.start)); }

// Of the arc between two points that comes by a third one in the middle.
double bulgeBy(const KxGePoint3d& from, const KxGePoint3d& middle, const KxGePoint3d& to) {
  const KxGeVector3d chord = to - from, way = middle - from;
  const double square = chord.x * chord.x + chord.y * chord.y;
  // The bulge is the height of the arc over half its chord. From (0, 0) by (1, -1) to (2, 0) it is
  // 2 * 2 / 4 = 1, half a circle. Without a chord there is nothing to divide by.
  return square == 0 ? 0 : 2 * (chord.y * way.x - chord.x * way.y) / square;
}

// Arcs stay arcs, of half a circle at most. Other round edges become as many as look the same.
KxDbHatchLoop loopAlong(const std::vector<KxDbCurvePiece>& edges) {
  constexpr double kRounding = 1e-9;
  constexpr int kArcsInEllipse = 64;
  KxDbHatchLoop loop{.type = KxDbHatch::kExternal | KxDbHatch::kPolyline};
  for (const KxDbCurvePiece& edge : edges) {
    const int perTurn = isArcInPlane(edge) ? 2 : kArcsInEllipse;
    // A full circle gives 2 arcs, a quarter 1 and a full ellipse 64. Taking off the rounding keeps
    // half a circle that comes out slightly too long from being split, and an edge that doesn't
    // turn still counts as one.
    const int arcs = std::max(1, static_cast<int>(std::ceil(turnOf(edge) / kFullTurn * perTurn - kRounding)));
    const auto at = [&](double arc) {
      return edge.pointAt(edge.start + (edge.end - edge.start) * arc / arcs);
    };
    for (int i = 0; i < arcs; ++i) {
      // Only the start of each arc is added, as its end is the start of the next one and the last
      // one ends at the first vertex.
      loop.vertices.append(KxGePoint2d{at(i).x, at(i).y});
      loop.bulges.append(edge.isStraight() ? 0 : bulgeBy(at(i), at(i + 0.5), at(i + 1)));
    }
  }
  return loop;
}

struct FlatOutline {
  KxDbHatchLoop loop;
  double elevation = 0;
};

// As a closed curve lies in the plane of a normal.
std::optional<FlatOutline> flatOutline(KxDbObjectId id, const KxGeVector3d& normal) {
  const auto* curve = liveObject<KxDbCurve>(id);
  if (!curve || !curve->isClosed()) return std::nullopt;
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal).inverse();
  std::vector<KxDbCurvePiece> edges;
  for (const KxDbCurvePiece& piece : curve->pieces()) edges.push_back(piece.transformed(toPlane));
  const FlatOutline outline{loopAlong(edges), edges.empty() ? 0 : edges[0].pointAt(edges[0].start).z};
  return outline.loop.vertices.length() < 2 ? std::nullopt : std::optional(outline);
}

class HatchFollowing : public KxDbEvalWatcherPE {
  void modified(KxDbObject* watching, const KxDbObject* outline) override {
    auto* hatch = KxDbHatch::cast(watching);
    // An erased outline leaves the hatch as it is.
    if (!hatch || outline == hatch || outline->isErased()) return;
    // A hatch that isn't open for writing can't take the new shape now. Once forgotten, it looks
    // at all its outlines the next time it follows one.
    if (!hatch->isWriteEnabled())
      hatch->database()->state().filledHatches.forget(hatch->objectId());
    else if (hatch->follow(outline->objectId()) != Kstx::eOk)
      hatch->leaveOutlines();
  }
};

}  // namespace

std::vector<KxGePoint3d> cornersAlong(const KxArray<KxDbCurvePiece>& edges) {
  constexpr double kStep = kFullTurn / 64;
  std::vector<KxGePoint3d> corners;
  for (const KxDbCurvePiece& edge : edges) {
    // A full circle gets 64 corners, a quarter 16 and a straight edge just its start.
    const int steps = std::max(1, static_cast<int>(std::lround(turnOf(edge) / kStep)));
    for (int i = 0; i < steps; ++i)
      corners.push_back(edge.pointAt(edge.start + (edge.end - edge.start) * i / steps));
  }
  return corners;
}

// All curves are flattened before anything is changed, so one that is open or gone leaves the
// hatch with its old loops.
Kstx::ErrorStatus KxDbHatch::fillOutlines(const KxArray<KxDbObjectId>& curves) {
  KxArray<KxDbHatchLoop> loops;
  KxArray<KxDbSoftPointerId> outlines;
  double height = 0;
  for (const KxDbObjectId& id : curves) {
    const auto outline = flatOutline(id, normal());
    if (!outline) return Kstx::eInvalidInput;
    if (loops.isEmpty()) height = outline->elevation;
    loops.append(outline->loop);
    outlines.append(id);
  }
  // Forgotten first, so that a hatch whose change fails below doesn't count as filled.
  if (database()) database()->state().filledHatches.forget(objectId());
  const Kstx::ErrorStatus status = change(loops_, loops);
  if (status != Kstx::eOk) return status;
  setElevation(height);
  return change(outlines_, outlines);
}

KxArray<KxDbObjectId> KxDbHatch::followedOutlines() const {
  KxArray<KxDbObjectId> followed;
  // Without equal lengths an index no longer tells which outline belongs to which loop.
  if (outlines_.length() != loops_.length()) return followed;  // some were erased when the drawing was saved
  for (const KxDbObjectId& id : outlines_) {
    const auto* curve = liveObject<KxDbCurve>(id);
    // All or none: a single outline that is gone, or doesn't have the hatch as a reactor, means
    // that it follows nothing.
    if (!curve || !curve->hasPersistentReactor(objectId())) return KxArray<KxDbObjectId>();
    followed.append(id);
  }
  return followed;
}

int KxDbHatch::lostOutlines() const {
  return static_cast<int>(std::count_if(outlines_.begin(), outlines_.end(),
                                        [](const KxDbObjectId& id) { return id.isErased(); }));
}

Kstx::ErrorStatus KxDbHatch::fillAgain(KxDbObjectId curve) {
  for (int i = 0; i < outlines_.length(); ++i) {
    // The search goes on after a match, since the same curve may be given more than once.
    if (outlines_[i] != curve) continue;
    const auto outline = flatOutline(curve, normal());
    if (!outline) return Kstx::eInvalidInput;
    if (i == 0 && outline->elevation != elevation()) setElevation(outline->elevation);
    // A loop that comes out the same is passed over before beginChange, so the hatch isn't changed
    // for nothing.
    if (outline->loop == loops_[i]) continue;
    const Kstx::ErrorStatus status = beginChange();
    if (status != Kstx::eOk) return status;
    loops_[i] = outline->loop;
  }
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbHatch::follow(KxDbObjectId changed) {
  if (!database()) return Kstx::eNotInDatabase;
  FilledHatches& filled = database()->state().filledHatches;
  if (filled.contains(objectId())) return fillAgain(changed);
  const KxArray<KxDbObjectId> followed = followedOutlines();
  if (!followed.isEmpty()) {
    // Objects other than its outlines don't concern the hatch.
    if (!followed.contains(changed)) return Kstx::eOk;
    const Kstx::ErrorStatus status = fillOutlines(followed);
    if (status == Kstx::eOk) filled.add(objectId());
    return status;
  }
  // Not all outlines are followed here, so nothing can be filled again. The hatch stands only as
  // long as the changed curve still gives the loop it has; otherwise the error makes the caller
  // give up the outlines.
  for (int i = 0; i < outlines_.length(); ++i) {
    if (outlines_[i] != changed) continue;
    const auto outline = flatOutline(changed, normal());
    if (i >= loops_.length() || !outline || !(outline->loop == loops_[i])) return Kstx::eInvalidInput;
  }
  return Kstx::eOk;
}

void addHatchFollowing() {
  // Static, because the class descriptor is handed its address and uses it after this function has
  // returned.
  static HatchFollowing following;
  KxDbHatch::desc()->addX(KxDbEvalWatcherPE::desc(), &following);
}
