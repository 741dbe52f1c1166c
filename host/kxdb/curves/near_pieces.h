#pragma once

#include <functional>
#include <vector>

#include "host/kxgi/entity_boxes.h"
#include "kxdb/curves.h"

struct NearPiece {
  int index;  // among all pieces of the curve
  KxDbCurvePiece piece;
};

// What counts as a place of an arc: the arc alone, or also the centre that others snap to.
enum class ArcPlace { Arc, ArcAndCenter };

// The pieces of which the boxes pass a test. Those of a polyline that lie elsewhere aren't even built.
std::vector<NearPiece> piecesNear(const KxDbCurve& curve, const std::function<bool(const Box&)>& matters,
                                  ArcPlace place);

// A box that holds the piece. An arc gets that of its whole circle.
Box boxAround(const KxDbCurvePiece& piece);

// As it is drawn.
std::vector<KxGePoint3d> drawnPoints(const KxDbCurvePiece& piece);
// With how many lines, and how far it swells out of them at the most.
int linesOf(const KxDbCurvePiece& piece);
double swellOf(const KxDbCurvePiece& piece);
