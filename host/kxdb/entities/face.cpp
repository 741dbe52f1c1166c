/*
 * Gives a face's four corners, kept as separate members, access by an index from 0 to 3, and
 * moves, lists and draws them. Any other index yields eOutOfRange and changes nothing. Edge i
 * belongs to corner i and has bit i in hiddenEdges().
 */
#include "kxdb/face.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbFace, KxDbEntity, L"3DFACE", KXDB_FACE_MEMBERS)

namespace {

constexpr int kVertices = 4;
bool isVertex(int index) { return index >= 0 && index < kVertices; }

}  // namespace

Kstx::ErrorStatus KxDbFace::getVertexAt(int index, KxGePoint3d& vertex) const {
  if (!isVertex(index)) return Kstx::eOutOfRange;
  const KxGePoint3d vertices[kVertices] = {first(), second(), third(), fourth()};
  vertex = vertices[index];
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbFace::setVertexAt(int index, const KxGePoint3d& vertex) {
  if (!isVertex(index)) return Kstx::eOutOfRange;
  constexpr decltype(&KxDbFace::setFirst) kSetters[kVertices] = {&KxDbFace::setFirst, &KxDbFace::setSecond,
                                                                 &KxDbFace::setThird, &KxDbFace::setFourth};
  return (this->*kSetters[index])(vertex);
}

Kstx::ErrorStatus KxDbFace::makeEdgeVisibleAt(int index) {
  // Clears one bit and keeps the others: with hidden edges 6 and index 1 the mask takes away 2,
  // which leaves 4.
  return isVertex(index) ? setHiddenEdges(hiddenEdges() & ~(1 << index)) : Kstx::eOutOfRange;
}

Kstx::ErrorStatus KxDbFace::transformBy(const KxGeMatrix3d& transform) {
  setFirst(transform * first());
  setSecond(transform * second());
  setThird(transform * third());
  return setFourth(transform * fourth());
}

void KxDbFace::list() const {
  KxDbEntity::list();
  for (const KxGePoint3d& corner : {first(), second(), third(), fourth()}) listPoint(L"at point", corner);
}

bool KxDbFace::subWorldDraw(KxGiWorldDraw* draw) {
  for (int i = 0; i < kVertices; ++i) {
    KxGePoint3d edge[2];
    getVertexAt(i, edge[0]);
    // Edge i runs to the next corner, and the remainder brings edge 3 back to corner 0, which
    // closes the outline.
    getVertexAt((i + 1) % kVertices, edge[1]);
    if (isEdgeVisibleAt(i)) draw->geometry().polyline(2, edge);
  }
  return true;
}
