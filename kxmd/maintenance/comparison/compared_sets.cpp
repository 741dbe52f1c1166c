/*
 * Splits two sets of drawing objects into what only the base has, what only the other side has and
 * what both share. Curves and points are read as geometry, a tolerance is drawn from their
 * original coordinates, and then each side is moved so that its reference point falls on the
 * origin. The overlap entities made from them are compared as two whole sets before the parts are
 * collected.
 */
#include "maintenance/comparison/compared_sets.h"

#include <algorithm>

#include "kxdb/open.h"
#include "kxdb/point.h"

namespace {

using Geometry = std::vector<std::pair<KxDbObjectId, std::unique_ptr<KxGeEntity3d>>>;

// Many polylines are closed by a second vertex at the same place; it makes no difference to what is shown.
std::unique_ptr<KxGeEntity3d> withoutEmptyCurves(std::unique_ptr<KxGeCurve3d> curve) {
  if (!curve || curve->kind() != KxGeEntity3d::kComposite) return curve;
  KxGeCompositeCurve3d::Curves curves;
  for (const auto& own : static_cast<const KxGeCompositeCurve3d&>(*curve).curves())
    if (own->length(own->piece().start, own->piece().end) > KxGeContext::gTol.equalPoint)
      curves.emplace_back(static_cast<KxGeSimpleCurve3d*>(own->copy().release()));
  // When every piece is too short, the curve stays as it was rather than becoming a composite of
  // nothing.
  if (curves.empty()) return curve;
  return std::make_unique<KxGeCompositeCurve3d>(std::move(curves));
}

Geometry geometryOf(const KxArray<KxDbObjectId>& ids) {
  Geometry all;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbCurve> curve(id);
    // Looked for only when the id didn't open as a curve. Objects that are neither, and curves
    // without geometry, are left out.
    const KxDbObjectPointer<KxDbPoint> point(curve ? KxDbObjectId() : id);
    auto geometry = curve   ? withoutEmptyCurves(kxdbGeCurveOf(*curve))
                    : point ? std::make_unique<KxGePosition3d>(point->position())
                            : nullptr;
    if (geometry) all.emplace_back(id, std::move(geometry));
  }
  return all;
}

// Curves count by their two ends only; what matters is the magnitude of the coordinates, not an
// exact extent.
double largestCoordinate(const Geometry& all) {
  double largest = 0;
  const auto see = [&](const KxGePoint3d& point) {
    largest = std::max({largest, std::abs(point.x), std::abs(point.y), std::abs(point.z)});
  };
  for (const auto& [id, geometry] : all) {
    if (geometry->kind() == KxGeEntity3d::kPosition) {
      see(static_cast<const KxGePosition3d&>(*geometry).point3d());
      continue;
    }
    const auto& curve = static_cast<const KxGeCurve3d&>(*geometry);
    see(curve.startPoint());
    see(curve.endPoint());
  }
  return largest;
}

// What was drawn far from the origin has been rounded there, wherever it is moved to.
KxGeTol toleranceFor(const Geometry& base, const Geometry& compared) {
  constexpr double kRounding = 1e-13;
  KxGeTol tolerance = KxGeContext::gTol;
  const double largest = std::max(largestCoordinate(base), largestCoordinate(compared));
  // At a coordinate of 1e7 the rounding allowance is 1e-6. It replaces the general tolerance only
  // when it is larger.
  tolerance.equalPoint = std::max(tolerance.equalPoint, kRounding * largest);
  return tolerance;
}

// Uses up the geometry, and leaves out objects for which createOverlapEntity returns nothing.
OverlapEntities buildOverlapEntities(Geometry geometry, const KxGePoint3d& reference,
                                     const KxGeTol& tolerance) {
  OverlapEntities entities;
  const KxGeMatrix3d toOrigin = KxGeMatrix3d::translation(KxGePoint3d::kOrigin - reference);
  for (auto& [id, own] : geometry) {
    own->transformBy(toOrigin);
    if (auto entity = createOverlapEntity(id, std::move(own), tolerance))
      entities.push_back(std::move(entity));
  }
  return entities;
}

}  // namespace

ComparedParts compareEntitySets(const ComparedObjects& base, const ComparedObjects& compared) {
  Geometry ofBase = geometryOf(base.ids), ofCompared = geometryOf(compared.ids);
  // Has to come before the sets are built, which moves the coordinates to the origin and empties
  // both lists.
  const KxGeTol tolerance = toleranceFor(ofBase, ofCompared);
  const OverlapEntities first = buildOverlapEntities(std::move(ofBase), base.reference, tolerance);
  const OverlapEntities second = buildOverlapEntities(std::move(ofCompared), compared.reference, tolerance);
  // Returns nothing: the splits below depend on what it leaves in the entities.
  overlapSets(first, second);
  ComparedParts parts;
  auto& [baseOnly, comparedOnly, common] = parts;
  for (const auto& entity : first) splitByOverlap(*entity, baseOnly, &common);
  // The common parts were already taken from the base; taking them here too would give them twice.
  for (const auto& entity : second) splitByOverlap(*entity, comparedOnly, nullptr);
  return parts;
}
