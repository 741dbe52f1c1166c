#include "utility/text_polyline.h"

#include <algorithm>
#include <optional>

#include "kxbase/ge_extension.h"
#include "kxdb/vertex_polylines.h"

namespace {

template <typename Vertex>
void addVertex(KxDbVertexPolyline& polyline, const KxGePoint3d& at, const DrawnTraits& traits) {
  auto vertex = std::make_unique<Vertex>();
  vertex->setPosition(at);
  traits.applyTo(*vertex);
  if (polyline.appendVertex(vertex.get()) == Kstx::eOk) vertex.release();
}

KxGeVector3d withoutBack(const KxGeVector3d& normal) {
  const bool isFlat = normal.crossProduct(KxGeVector3d::kZAxis).isZeroLength();
  return isFlat ? KxGeVector3d::kZAxis : normal;
}

// None when there is no plane in which the polyline could lie.
std::optional<KxGeVector3d> planeOf(const std::vector<KxGePoint3d>& points, const KxGeVector3d& textNormal) {
  KxGeVector3d normal;
  const bool isRun = points.size() < 3;
  if (!isRun &&
      GeExInterface::get()->planeNormal(static_cast<int>(points.size()), points.data(), normal) != Kstx::eOk)
    return std::nullopt;
  if (!normal.isZeroLength()) return withoutBack(normal);
  normal = withoutBack(textNormal);
  const double height = points.front().asVector().dotProduct(normal);
  const bool isLevel = std::all_of(points.begin(), points.end(), [&](const KxGePoint3d& point) {
    return std::abs(point.asVector().dotProduct(normal) - height) <= KxGeContext::gTol.equalPoint;
  });
  return isLevel ? std::optional(normal) : std::nullopt;
}

std::unique_ptr<KxDbEntity> inSpace(const std::vector<KxGePoint3d>& points, bool isClosed,
                                    const DrawnTraits& traits) {
  auto polyline = std::make_unique<KxDb3dPolyline>();
  for (const KxGePoint3d& point : points) addVertex<KxDb3dPolylineVertex>(*polyline, point, traits);
  polyline->setClosed(isClosed);
  return polyline;
}

std::unique_ptr<KxDbEntity> inPlane(const std::vector<KxGePoint3d>& points, bool isClosed,
                                    const KxGeVector3d& normal, const DrawnTraits& traits) {
  const KxGeMatrix3d toPlane = KxGeMatrix3d::planeToWorld(normal).inverse();
  auto polyline = std::make_unique<KxDb2dPolyline>();
  polyline->setThickness(traits.thickness);
  polyline->setNormal(normal);
  polyline->setElevation((toPlane * points.front()).z);
  for (const KxGePoint3d& point : points) {
    const KxGePoint3d flat = toPlane * point;
    addVertex<KxDb2dVertex>(*polyline, {flat.x, flat.y, 0}, traits);
  }
  polyline->setClosed(isClosed);
  return polyline;
}

}  // namespace

std::unique_ptr<KxDbEntity> makePolylineFromPoints(const std::vector<KxGePoint3d>& run,
                                                   const KxGeVector3d& textNormal,
                                                   const DrawnTraits& traits) {
  if (run.size() < 2) return nullptr;
  std::vector<KxGePoint3d> points = run;
  const bool isClosed = points.back().isEqualTo(points.front());
  if (isClosed) points.pop_back();
  const std::optional<KxGeVector3d> normal = planeOf(points, textNormal);
  return normal ? inPlane(points, isClosed, *normal, traits) : inSpace(points, isClosed, traits);
}
