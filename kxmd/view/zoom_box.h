#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

// What ZOOM Dynamic shows: the box to zoom to, the whole drawing and the view as it was.
class CVrZoomDynEntity : public KxDbEntity {
 public:
  double height() const { return width * ratio; }
  KxGePoint3d opposite() const { return corner + KxGeVector3d{width, height(), 0}; }

  void centreOn(const KxGePoint3d& point);
  // Widens the box to the point; its left edge stays.
  void widenTo(const KxGePoint3d& point);

  double width = 210;
  double ratio = 1;  // of the height to the width
  KxGePoint3d corner;
  KxGePoint3d allMin;
  KxGePoint3d allMax;
  KxGePoint3d viewMin;
  KxGePoint3d viewMax;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
