#pragma once

#include <memory>
#include <vector>

#include "kxdb/curves.h"

// Polylines whose vertices are objects of their own. Those of type 1 give a fitted curve its shape and aren't
// on it.
constexpr int kKxDbFitVertex = 1;

#define KXDB_2D_VERTEX_MEMBERS(F, OWN)      \
  F(KxGePoint3d, position, setPosition, {}) \
  F(double, bulge, setBulge, 0)             \
  F(int, vertexType, setVertexType, 0)

// Its position lies in the polyline's plane.
class KxDb2dVertex : public KxDbEntity {
  KXRX_DECLARE(KxDb2dVertex)
  KXDB_MEMBERS(KXDB_2D_VERTEX_MEMBERS)
};

#define KXDB_3D_VERTEX_MEMBERS(F, OWN)      \
  F(KxGePoint3d, position, setPosition, {}) \
  F(int, vertexType, setVertexType, 0)

class KxDb3dPolylineVertex : public KxDbEntity {
  KXRX_DECLARE(KxDb3dPolylineVertex)
  KXDB_MEMBERS(KXDB_3D_VERTEX_MEMBERS)
};

#define KXDB_VERTEX_POLYLINE_MEMBERS(F, OWN)                          \
  OWN(KxArray<KxDbHardOwnerId>, vertices, KxArray<KxDbHardOwnerId>()) \
  F(bool, isClosedByFlag, setClosed, false)

class KxDbVertexPolyline : public KxDbCurve {
  KXRX_DECLARE(KxDbVertexPolyline)
  KXDB_MEMBERS(KXDB_VERTEX_POLYLINE_MEMBERS)

 public:
  ~KxDbVertexPolyline() override;

  // The vertex stays open for writing, and belongs to the caller when it isn't taken. One that is outside of
  // a drawing comes into it with its polyline.
  Kstx::ErrorStatus appendVertex(KxDbEntity* vertex);
  // The host calls it when the polyline has come into a drawing.
  void bringVertices();
  // The live ones in their order.
  KxArray<KxDbObjectId> vertexIds() const;
  // Those that lie on the curve.
  KxArray<KxDbObjectId> curveVertexIds() const;

  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;

 protected:
  struct Place {
    KxDbObjectId id;
    KxGePoint3d point;  // in the world
    double bulge = 0;
  };
  // Those on the curve.
  virtual KxArray<Place> places() const = 0;
  virtual KxGeVector3d plane() const { return KxGeVector3d::kZAxis; }
  virtual Kstx::ErrorStatus setPlaces(const KxArray<Place>& places, const KxGeVector3d& normal) = 0;

  // Of a polyline that is in no drawing.
  const std::vector<std::unique_ptr<KxDbEntity>>& looseVertices() const { return looseVertices_; }

 private:
  std::vector<std::unique_ptr<KxDbEntity>> looseVertices_;
};

#define KXDB_2D_POLYLINE_MEMBERS(F, OWN)                   \
  F(double, elevation, setElevation, 0)                    \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis) \
  F(double, thickness, setThickness, 0)

class KxDb2dPolyline : public KxDbVertexPolyline {
  KXRX_DECLARE(KxDb2dPolyline)
  KXDB_MEMBERS(KXDB_2D_POLYLINE_MEMBERS)

 protected:
  KxArray<Place> places() const override;
  KxGeVector3d plane() const override { return normal(); }
  Kstx::ErrorStatus setPlaces(const KxArray<Place>& places, const KxGeVector3d& newNormal) override;
};

class KxDb3dPolyline : public KxDbVertexPolyline {
  KXRX_DECLARE(KxDb3dPolyline)

 protected:
  KxArray<Place> places() const override;
  Kstx::ErrorStatus setPlaces(const KxArray<Place>& places, const KxGeVector3d& newNormal) override;
};
