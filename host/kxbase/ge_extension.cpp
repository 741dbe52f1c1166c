#include "kxbase/ge_extension.h"

#include <algorithm>

GeExInterface* GeExInterface::get() {
  static GeExInterface instance;
  return &instance;
}

// The sum over the edges weighs large parts more, so that short edges don't make the plane lean.
Kstx::ErrorStatus GeExInterface::planeNormal(int count, const KxGePoint3d* points, KxGeVector3d& normal,
                                             const KxGeTol& tol) const {
  if (count < 3) return Kstx::eInvalidInput;
  KxGeVector3d around;
  double reach = 0;
  for (int i = 0; i < count; ++i) {
    const KxGeVector3d from = points[i] - points[0], to = points[(i + 1) % count] - points[0];
    around = around + from.crossProduct(to);
    reach = std::max(reach, from.length());
  }
  if (around.length() <= tol.equalPoint * reach) {
    // Nothing encloses an area that turns one way: look for any third point beside the line.
    const KxGePoint3d* far = std::max_element(points, points + count, [&](const auto& a, const auto& b) {
      return (a - points[0]).length() < (b - points[0]).length();
    });
    const KxGeVector3d along = (*far - points[0]).normal();
    const KxGePoint3d* beside = std::max_element(points, points + count, [&](const auto& a, const auto& b) {
      return along.crossProduct(a - points[0]).length() < along.crossProduct(b - points[0]).length();
    });
    around = along.crossProduct(*beside - points[0]);
    if (around.length() <= tol.equalPoint) return Kstx::eOk;
  }
  const KxGeVector3d found = around.normal();
  const double loose = std::max(tol.equalPoint, reach * 1e-9);
  for (int i = 1; i < count; ++i)
    if (std::abs((points[i] - points[0]).dotProduct(found)) > loose) return Kstx::eNotApplicable;
  normal = found;
  return Kstx::eOk;
}
