#pragma once

#include <vector>

#include "kxdb/curves.h"

// The curves that an entity shows, also those inside a block.
std::vector<KxDbCurvePiece> piecesOf(const KxDbEntity& entity);

// Where two pieces meet. Straight ones and arcs may go on beyond their ends.
struct Reach {
  bool beforeStart = false;
  bool beyondEnd = false;
};
std::vector<KxGePoint3d> meetings(const KxDbCurvePiece& a, Reach ofA, const KxDbCurvePiece& b, Reach ofB);
