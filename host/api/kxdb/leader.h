/*
 * Declares two entities that point at something with lines. The first is a curve that holds its
 * own vertices and refers to its annotation by id; the second holds its text and a flat list of
 * lines, each carrying the number of its leader. Their member macros are expanded by KXDB_MEMBERS
 * into storage, access and filing, and the setters made that way assign only when beginChange()
 * succeeds.
 */
#pragma once

#include "kxdb/curves.h"

// The soft pointer doesn't keep the annotation from being purged, whereas the hard one keeps the
// dimension style.
#define KXDB_LEADER_MEMBERS(F, OWN)                                      \
  F(KxArray<KxGePoint3d>, vertices, setVertices, KxArray<KxGePoint3d>()) \
  F(KxDbSoftPointerId, annotationObjId, setAnnotationObjId, {})          \
  F(KxDbHardPointerId, dimensionStyle, setDimensionStyle, {})            \
  F(double, dimscale, setDimscale, 1)                                    \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)

// Points with its first vertex at something, to which another object at its end says more.
class KxDbLeader : public KxDbCurve {
  KXRX_DECLARE(KxDbLeader)
  KXDB_MEMBERS(KXDB_LEADER_MEMBERS)

 public:
  int numVertices() const { return vertices_.length(); }
  // Without vertices this answers a default point, which looks like a real one, so callers check
  // numVertices() first.
  KxGePoint3d firstVertex() const { return numVertices() > 0 ? vertices_[0] : KxGePoint3d(); }
  Kstx::ErrorStatus setVertexAt(int index, const KxGePoint3d& point);

  KxArray<KxDbCurvePiece> pieces() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  // Stretch point i is vertex i, as the vertices are given out unchanged.
  KxArray<KxGePoint3d> getStretchPoints() const override { return vertices(); }
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;
};

struct KxDbMLeaderLine {
  int leader = 0;
  int index = 0;
  KxArray<KxGePoint3d> vertices = KxArray<KxGePoint3d>();

  friend bool operator==(const KxDbMLeaderLine&, const KxDbMLeaderLine&) = default;
};

// Lines are listed with OWN, so no getter or setter is made for them and the class writes their
// access itself.
#define KXDB_MLEADER_MEMBERS(F, OWN)                               \
  OWN(KxArray<KxDbMLeaderLine>, lines, KxArray<KxDbMLeaderLine>()) \
  F(KxDbHardPointerId, mleaderStyle, setMLeaderStyle, {})          \
  F(KxString, textContents, setTextContents, {})                   \
  F(KxGePoint3d, textLocation, setTextLocation, {})                \
  F(double, textHeight, setTextHeight, 2.5)                        \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)         \
  F(double, scale, setScale, 1)

// A text with leaders, each of which has one or more lines.
class KxDbMLeader : public KxDbEntity {
  KXRX_DECLARE(KxDbMLeader)
  KXDB_MEMBERS(KXDB_MLEADER_MEMBERS)

 public:
  Kstx::ErrorStatus addLeader(int& leader);
  Kstx::ErrorStatus addLeaderLine(int leader, const KxArray<KxGePoint3d>& vertices, int& line);

  KxArray<int> getLeaderIndexes() const;
  KxArray<int> getLeaderLineIndexes(int leader) const;
  // Takes no leader, so a line's number has to tell it apart among the lines of all leaders.
  Kstx::ErrorStatus getFirstVertex(int line, KxGePoint3d& point) const;
  Kstx::ErrorStatus setFirstVertex(int line, const KxGePoint3d& point);
  // Where other objects cross its lines.
  void recomputeBreakPoints();

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
