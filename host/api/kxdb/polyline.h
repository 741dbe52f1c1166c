#pragma once

#include "kxbase/lines.h"
#include "kxdb/curves.h"

class KxDb2dPolyline;

// In the polyline's plane. The bulge is that of the segment which starts here.
struct KxDbPolylineVertex {
  KxGePoint2d point;
  double bulge = 0;

  friend bool operator==(const KxDbPolylineVertex&, const KxDbPolylineVertex&) = default;
};

#define KXDB_POLYLINE_MEMBERS(F, OWN)                                                  \
  F(KxArray<KxDbPolylineVertex>, vertices, setVertices, KxArray<KxDbPolylineVertex>()) \
  F(bool, isClosedByFlag, setClosed, false)                                            \
  F(double, elevation, setElevation, 0)                                                \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)                             \
  F(double, thickness, setThickness, 0)

// Lines and arcs in one plane. Its parameter is 0 at the first vertex, 1 at the second and so on.
class KxDbPolyline : public KxDbCurve {
  KXRX_DECLARE(KxDbPolyline)
  KXDB_MEMBERS(KXDB_POLYLINE_MEMBERS)

 public:
  unsigned numVerts() const { return static_cast<unsigned>(vertices().length()); }
  Kstx::ErrorStatus getBulgeAt(unsigned index, double& bulge) const;
  // Fails for a straight segment.
  Kstx::ErrorStatus getArcSegAt(unsigned index, KxGeCircArc& arc) const;
  // Takes the shape of a polyline whose vertices are objects of their own.
  Kstx::ErrorStatus convertFrom(const KxDb2dPolyline& source);

  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  KxDbEntity* subentPtr(const KxDbFullSubentPath& path) const override;
  void list() const override;
};
