#include "kxdb/hatch.h"

#include <cmath>

#include "host/kxdb/color_text.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/settings.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

static auto membersOf(const KxDbHatchLoop*) {
  return std::tuple(&KxDbHatchLoop::type, &KxDbHatchLoop::vertices, &KxDbHatchLoop::bulges);
}

KXDB_DEFINE(KxDbHatch, KxDbSolid, L"HATCH", KXDB_HATCH_MEMBERS)

Kstx::ErrorStatus KxDbHatch::appendLoop(int type, const KxArray<KxGePoint2d>& vertices,
                                        const KxArray<double>& bulges) {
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
  const KxArray<KxDbObjectId> followed = followedOutlines();
  const KxGeVector3d facing = transformedNormal(transform, normal());
  const KxGeMatrix3d toPlane =
      KxGeMatrix3d::planeToWorld(facing).inverse() * transform * KxGeMatrix3d::planeToWorld(normal());
  KxArray<KxDbHatchLoop> moved = loops_;
  double height = elevation();
  for (KxDbHatchLoop& loop : moved)
    for (KxGePoint2d& vertex : loop.vertices) {
      const KxGePoint3d at = toPlane * KxGePoint3d{vertex.x, vertex.y, elevation()};
      vertex = {at.x, at.y};
      height = at.z;
    }
  const auto turned = [&](double angle) {
    const KxGeVector3d along =
        KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(angle), std::sin(angle), 0};
    return angleInPlane(transform * along, facing);
  };
  setPatternAngle(turned(patternAngle()));
  if (isGradient()) setGradientAngle(turned(gradientAngle()));
  if (transform.isUniScaledOrtho()) setPatternScale(patternScale() * transform.scale());
  setNormal(facing);
  if (!followed.isEmpty()) return fillOutlines(followed);  // which are transformed themselves
  setElevation(height);
  return change(loops_, moved);
}

void KxDbHatch::list() const {
  KxDbEntity::list();
  KxArray<KxGePoint3d> outline = points();
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(normal());
  for (const KxDbHatchLoop& loop : loops_)
    for (const KxGePoint2d& vertex : loop.vertices)
      outline.append(toWorld * KxGePoint3d{vertex.x, vertex.y, elevation()});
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
  draw->subEntityTraits().setFillType(isFilled ? kKxGiFillAlways : kKxGiFillNever);
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(normal());
  for (const KxDbHatchLoop& loop : loops_) {
    std::vector<KxGePoint3d> points;
    for (const KxGePoint2d& vertex : loop.vertices)
      points.push_back(toWorld * KxGePoint3d{vertex.x, vertex.y, elevation()});
    draw->geometry().polygon(static_cast<int>(points.size()), points.data());
  }
  return true;
}
