#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_FACE_MEMBERS(F, OWN)       \
  F(KxGePoint3d, first, setFirst, {})   \
  F(KxGePoint3d, second, setSecond, {}) \
  F(KxGePoint3d, third, setThird, {})   \
  F(KxGePoint3d, fourth, setFourth, {}) \
  F(int, hiddenEdges, setHiddenEdges, 0)

// A plane or twisted area between four points in space. Edges that aren't visible are those inside a larger
// surface. Vertices and the edges that begin at them are counted from 0; others answer eOutOfRange.
class KxDbFace : public KxDbEntity {
  KXRX_DECLARE(KxDbFace)
  KXDB_MEMBERS(KXDB_FACE_MEMBERS)

 public:
  Kstx::ErrorStatus getVertexAt(int index, KxGePoint3d& vertex) const;
  Kstx::ErrorStatus setVertexAt(int index, const KxGePoint3d& vertex);
  bool isEdgeVisibleAt(int index) const { return !(hiddenEdges() & 1 << index); }
  Kstx::ErrorStatus makeEdgeVisibleAt(int index);

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
