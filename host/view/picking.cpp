#include "host/view/picking.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "host/kxdb/external_drawings.h"
#include "kxcore/coordinates.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"

namespace {

constexpr double kAperture = 0.5;
constexpr int kDeepestBlock = 20;  // a damaged drawing's block may contain itself

double distance(const KxDbLine& line, const KxGePoint3d& point) {
  const KxGeVector3d along = line.endPoint() - line.startPoint();
  const double length = along.dotProduct(along);
  const double at = length > 0 ? (point - line.startPoint()).dotProduct(along) / length : 0;
  return point.distanceTo(line.startPoint() + along * std::clamp(at, 0.0, 1.0));
}

double distance(const KxDbCircle& circle, const KxGePoint3d& point) {
  const KxGeVector3d out = point - circle.center();
  const double above = out.dotProduct(circle.normal().normal());
  const double inPlane = std::sqrt(std::max(0.0, out.dotProduct(out) - above * above));
  return std::hypot(inPlane - circle.radius(), above);
}

double distance(KxDbEntity& entity, const KxGePoint3d& point) {
  if (const auto* line = KxDbLine::cast(&entity)) return distance(*line, point);
  if (const auto* circle = KxDbCircle::cast(&entity)) return distance(*circle, point);
  return std::numeric_limits<double>::infinity();
}

class Search {
 public:
  // The scale tells how much larger a block's own lengths are shown.
  void look(const KxArray<KxDbObjectId>& entities, const KxGePoint3d& point, double scale) {
    for (const KxDbObjectId id : entities) {
      const KxDbObjectPointer<KxDbEntity> entity(id);
      if (!entity) continue;
      inside_.push_back(id);
      if (const auto* reference = KxDbBlockReference::cast(entity.get()))
        lookInto(*reference, point, scale);
      else if (const double away = distance(*entity, point) * scale; away < least_) {
        least_ = away;
        nearest_.assign(inside_.rbegin(), inside_.rend());
      }
      inside_.pop_back();
    }
  }

  const std::vector<KxDbObjectId>& nearest() const { return nearest_; }

 private:
  void lookInto(const KxDbBlockReference& reference, const KxGePoint3d& point, double scale) {
    if (inside_.size() > kDeepestBlock) return;
    const KxGeMatrix3d toWorld = reference.blockTransform();
    const KxDbObjectPointer<KxDbBlockTableRecord> block(reference.blockTableRecord());
    if (block && toWorld.det() != 0)
      look(blockContents(*block), toWorld.inverse() * point, scale * std::cbrt(std::abs(toWorld.det())));
  }

  double least_ = kAperture;
  std::vector<KxDbObjectId> nearest_;
  std::vector<KxDbObjectId> inside_;
};

}  // namespace

std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point) {
  Search search;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId());
  if (space) search.look(space->entityIds(), kxdbUcs2Wcs(point), 1);
  return search.nearest();
}
