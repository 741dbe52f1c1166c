#pragma once

#include <vector>

#include "host/kxdb/curves/nearness.h"
#include "kxdb/curves.h"

// The curves that an entity shows, also those inside a block.
std::vector<KxDbCurvePiece> piecesOf(const KxDbEntity& entity);

inline bool isOn(const KxDbCurvePiece& piece, const KxGePoint3d& point) {
  return isNear(point, piece.pointAt(piece.paramNear(point)));
}

// Where two pieces meet. Straight ones and arcs may go on beyond their ends.
struct Reach {
  bool beforeStart = false;
  bool beyondEnd = false;
};
std::vector<KxGePoint3d> meetings(const KxDbCurvePiece& a, Reach ofA, const KxDbCurvePiece& b, Reach ofB);
