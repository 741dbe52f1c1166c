/*
 * Measures the length and the enclosed area of a curve by adding up its pieces, and answers 0
 * where a curve is empty or endless.
 */
#include "host/kxdb/curves/measures.h"

double lengthOf(const KxDbCurve& curve) {
  double end = 0, length = 0;
  const bool hasEnd = curve.getEndParam(end) == Kstx::eOk && curve.getDistAtParam(end, length) == Kstx::eOk;
  return hasEnd ? length : 0;
}

double areaOf(const KxDbCurve& curve) {
  const KxArray<KxDbCurvePiece> pieces = curve.pieces();
  if (pieces.isEmpty()) return 0;
  for (const KxDbCurvePiece& piece : pieces)
    if (!piece.isFinite()) return 0;
  // Counted from the curve's own start, so that a shape far from the origin loses no digits.
  const KxGePoint3d base = pieces[0].pointAt(pieces[0].start);
  // Sums twice the area as a vector, so the plane may be tilted. A square of side 2 gets 4 from
  // each of the two sides away from base, and 8 / 2 = 4. The closing line ends at base and would
  // add nothing.
  KxGeVector3d twice;
  for (const KxDbCurvePiece& piece : pieces) {
    const KxGePoint3d from = piece.pointAt(piece.start), to = piece.pointAt(piece.end);
    if (piece.isStraight())
      twice = twice + (from - base).crossProduct(to - base);
    else
      twice = twice + (piece.origin - base).crossProduct(to - from) +
              piece.u.crossProduct(piece.v) * (piece.turn * (piece.end - piece.start));
  }
  return twice.length() / 2;
}
