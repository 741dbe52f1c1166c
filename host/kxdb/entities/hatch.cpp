/*
 * Keeps the areas of a hatch as loops of vertices and bulges in the plane of its normal, at its
 * elevation, and transforms, lists and draws them. For drawing, arcs become short straight lines
 * in the plane and their corners are then brought into the world. A hatch that follows outlines is
 * filled from these again after a transform, while the others take their moved loops. One without
 * loops is left to KxDbSolid.
 */
#include "kxdb/hatch.h"

#include <cmath>

#include "host/kxdb/color_text.h"
#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/hatch_outlines.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/settings.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

static auto membersOf(const KxDbHatchLoop*) {
  return std::tuple(&KxDbHatchLoop::type, &KxDbHatchLoop::vertices, &KxDbHatchLoop::bulges);
}

namespace {

// In the hatch's plane.
KxArray<KxDbCurvePiece> edgesOf(const KxDbHatchLoop& loop, double elevation) {
  std::vector<BulgePoint> points;
  // A vertex without a bulge of its own begins a straight edge.
  for (int i = 0; i < loop.vertices.length(); ++i)
    points.push_back(
        {{loop.vertices[i].x, loop.vertices[i].y, elevation}, i < loop.bulges.length() ? loop.bulges[i] : 0});
  return bulgePieces(points, true, KxGeVector3d::kZAxis);
}

// What becomes of arcs when they are made longer on one side only is none any more.
KxDbHatchLoop withoutArcs(const KxDbHatchLoop& loop) {
  // Only x and y are kept, so the elevation passed here doesn't matter.
  KxDbHatchLoop straight{.type = loop.type};
  for (const KxGePoint3d& corner : cornersAlong(edgesOf(loop, 0))) {
    straight.vertices.append(KxGePoint2d{corner.x, corner.y});
    straight.bulges.append(0);
  }
  return straight;
}

}  // namespace

KXDB_DEFINE(KxDbHatch, KxDbSolid, L"HATCH", KXDB_HATCH_MEMBERS)

Kstx::ErrorStatus KxDbHatch::appendLoop(int type, const KxArray<KxGePoint2d>& vertices,
                                        const KxArray<double>& bulges) {
  // Two vertices are enough, since two arcs can enclose an area: bulges of 1 at both make a
  // circle. Each vertex needs the bulge of the edge that begins there.
  if (vertices.length() < 2 || vertices.length() != bulges.length()) return Kstx::eInvalidInput;
  KxArray<KxDbHatchLoop> all = loops_;
  all.append({type, vertices, bulges});
  return change(loops_, all);
}

Kstx::ErrorStatus KxDbHatch::setPattern(int type, const KxString& name) {
  const Kstx::ErrorStatus status = change(patternType_, type);
  return status == Kstx::eOk ? change(patternName_, name) : status;
}

Kstx::ErrorStatus KxDbHatch::transformBy(const KxGeMatrix3d& transform) {
  const Kstx::ErrorStatus status = KxDbSolid::transformBy(transform);
  if (status != Kstx::eOk || loops_.isEmpty()) return status;
  // Asked for before anything below changes loops_ or gives up the outlines, on which the answer
  // depends.
  const KxArray<KxDbObjectId> followed = followedOutlines();
  const KxGeVector3d facing = transformedNormal(transform, normal());
  // Read from the right: out of the old plane into the world, through the transform, and into the
  // plane of the new normal.
  const KxGeMatrix3d toPlane =
      KxGeMatrix3d::planeToWorld(facing).inverse() * transform * KxGeMatrix3d::planeToWorld(normal());
  KxArray<KxDbHatchLoop> moved = loops_;
  double height = elevation();
  for (KxDbHatchLoop& loop : moved) {
    // An uneven transform would make parts of ellipses of the arcs, which a bulge can't describe.
    if (!transform.isUniScaledOrtho()) loop = withoutArcs(loop);
    for (KxGePoint2d& vertex : loop.vertices) {
      // elevation() is still the old one; the new height is gathered apart and set only at the
      // end.
      const KxGePoint3d at = toPlane * KxGePoint3d{vertex.x, vertex.y, elevation()};
      vertex = {at.x, at.y};
      height = at.z;
    }
  }
  // Turns an angle of the old plane into one of the new plane by way of a direction in the world.
  // With the z axis as normal, a quarter turn about it makes angle 0 the direction (0, 1, 0),
  // hence pi / 2.
  const auto turned = [&](double angle) {
    const KxGeVector3d along =
        KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(angle), std::sin(angle), 0};
    return angleInPlane(transform * along, facing);
  };
  setPatternAngle(turned(patternAngle()));
  if (isGradient()) setGradientAngle(turned(gradientAngle()));
  if (transform.isUniScaledOrtho()) setPatternScale(patternScale() * transform.scale());
  // Has to wait until both angles are turned, because turned() still reads the old normal.
  setNormal(facing);
  if (!followed.isEmpty()) return fillOutlines(followed);  // which are transformed themselves
  leaveOutlines();
  setElevation(height);
  return change(loops_, moved);
}

void KxDbHatch::list() const {
  KxDbEntity::list();
  std::vector<BulgePoint> corners;
  // Corners of the base class are already in the world, whereas the edges of loops have to be
  // brought there first.
  for (const KxGePoint3d& corner : points()) corners.push_back({corner});
  KxArray<KxDbCurvePiece> outline = bulgePieces(corners, true, normal());
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(normal());
  for (const KxDbHatchLoop& loop : loops_)
    for (const KxDbCurvePiece& edge : edgesOf(loop, elevation())) outline.append(edge.transformed(toWorld));
  listExtents(outline);
  if (!followedOutlines().isEmpty()) kxutPrintf(L"  follows its outline\n");
  if (!isGradient()) {
    kxutPrintf(L"  pattern %s, scale %g, angle %s\n", patternName(), patternScale(),
               shownRotation(normal(), patternAngle()));
    return;
  }
  kxutPrintf(L"  gradient GR_%s, angle %s%s, colors", gradientName(),
             shownRotation(normal(), gradientAngle()), gradientShift() == 0 ? L", centered" : L"");
  for (const KxCmColor& color : getGradientColors()) kxutPrintf(L" %s", KxString(colorText(color)));
  kxutPrintf(L"\n");
}

bool KxDbHatch::subWorldDraw(KxGiWorldDraw* draw) {
  if (loops_.isEmpty()) return KxDbSolid::subWorldDraw(draw);
  const bool isFilled = integerSetting(L"FILLMODE", database()) != 0;
  // With FILLMODE at 0 the polygons are still drawn, but not filled.
  draw->subEntityTraits().setFillType(isFilled ? kKxGiFillAlways : kKxGiFillNever);
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(normal());
  for (const KxDbHatchLoop& loop : loops_) {
    std::vector<KxGePoint3d> points = cornersAlong(edgesOf(loop, elevation()));
    for (KxGePoint3d& point : points) point = toWorld * point;
    draw->geometry().polygon(static_cast<int>(points.size()), points.data());
  }
  return true;
}
