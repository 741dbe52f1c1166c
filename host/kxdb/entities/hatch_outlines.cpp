#include "host/kxdb/entities/hatch_outlines.h"

#include "host/kxdb/drawings.h"
#include "kxdb/curves.h"
#include "kxdb/eval_watcher.h"
#include "kxdb/hatch.h"

namespace {

// Round edges become short straight ones.
std::vector<KxGePoint3d> cornersOf(const KxDbCurve& curve) {
  constexpr int kSteps = 32;
  std::vector<KxGePoint3d> corners;
  if (!curve.isClosed()) return corners;
  for (const KxDbCurvePiece& piece : curve.pieces()) {
    const int steps = piece.isStraight() ? 1 : kSteps;
    for (int i = 0; i < steps; ++i)
      corners.push_back(piece.pointAt(piece.start + (piece.end - piece.start) * i / steps));
  }
  return corners;
}

class HatchFollowing : public KxDbEvalWatcherPE {
  void modified(KxDbObject* watching, const KxDbObject* outline) override {
    auto* hatch = KxDbHatch::cast(watching);
    if (!hatch || outline == hatch || !hatch->isWriteEnabled()) return;
    const KxArray<KxDbObjectId> followed = hatch->followedOutlines();
    if (outline->isErased() ||
        (followed.contains(outline->objectId()) && hatch->fillOutlines(followed) != Kstx::eOk))
      hatch->leaveOutlines();
  }
};

}  // namespace

Kstx::ErrorStatus KxDbHatch::fillOutlines(const KxArray<KxDbObjectId>& curves) {
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal()).inverse();
  KxArray<KxDbHatchLoop> loops;
  KxArray<KxDbSoftPointerId> outlines;
  double height = 0;
  for (const KxDbObjectId& id : curves) {
    const auto* curve = liveObject<KxDbCurve>(id);
    const std::vector<KxGePoint3d> corners = curve ? cornersOf(*curve) : std::vector<KxGePoint3d>();
    if (corners.size() < 2) return Kstx::eInvalidInput;
    KxDbHatchLoop loop{.type = kExternal | kPolyline};
    for (const KxGePoint3d& corner : corners) {
      const KxGePoint3d flat = toPlane * corner;
      if (loops.isEmpty() && loop.vertices.isEmpty()) height = flat.z;
      loop.vertices.append(KxGePoint2d{flat.x, flat.y});
      loop.bulges.append(0);
    }
    loops.append(loop);
    outlines.append(id);
  }
  const Kstx::ErrorStatus status = change(loops_, loops);
  if (status != Kstx::eOk) return status;
  setElevation(height);
  return change(outlines_, outlines);
}

KxArray<KxDbObjectId> KxDbHatch::followedOutlines() const {
  KxArray<KxDbObjectId> followed;
  for (const KxDbObjectId& id : outlines_) {
    const auto* curve = liveObject<KxDbCurve>(id);
    if (!curve || !curve->hasPersistentReactor(objectId())) return KxArray<KxDbObjectId>();
    followed.append(id);
  }
  return followed;
}

void addHatchFollowing() {
  static HatchFollowing following;
  KxDbHatch::desc()->addX(KxDbEvalWatcherPE::desc(), &following);
}
