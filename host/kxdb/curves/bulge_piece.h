#pragma once

#include <memory>
#include <vector>

#include "kxdb/curves.h"
#include "kxdb/polyline.h"

// A bulge within this is none.
constexpr double kStraightBulge = 1e-10;

struct BulgePoint {
  KxGePoint3d point;
  double bulge = 0;
};

// The segments of a polyline; each parameter counts the vertices before it.
KxArray<KxDbCurvePiece> bulgePieces(const std::vector<BulgePoint>& points, bool isClosed,
                                    const KxGeVector3d& normal);

// The vertices and segments of a polyline, each worked out only when it is asked for.
class PolylineParts {
 public:
  explicit PolylineParts(const KxDbPolyline& polyline)
      : vertices_(polyline.vertices()),
        plane_(KxGeMatrix3d::planeToWorld(polyline.normal())),
        normal_(polyline.normal()),
        elevation_(polyline.elevation()),
        segments_(vertices_.length() < 2 ? 0 : vertices_.length() - (polyline.isClosedByFlag() ? 0 : 1)) {}

  int segments() const { return segments_; }
  // The first one follows the last one.
  BulgePoint vertex(int index) const {
    const KxDbPolylineVertex& vertex = vertices_[index % vertices_.length()];
    return {plane_ * KxGePoint3d{vertex.point.x, vertex.point.y, elevation_}, vertex.bulge};
  }
  KxDbCurvePiece segment(int index) const;

 private:
  const KxArray<KxDbPolylineVertex> vertices_;
  const KxGeMatrix3d plane_;
  const KxGeVector3d normal_;
  const double elevation_;
  const int segments_;
};

// A segment as an entity: a line, or an arc that starts where the piece ends when that goes with the clock.
std::unique_ptr<KxDbCurve> segmentOf(const KxDbCurvePiece& piece);
