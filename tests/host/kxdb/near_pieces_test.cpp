/*
 * Checks piecesNear against a full walk over random polylines: a piece whose drawn points or arc
 * centre fall in a small box must be among those returned, with its index and shape intact.
 */
#include "host/kxdb/curves/near_pieces.h"

#include <gtest/gtest.h>

#include "kxdb/polyline.h"
#include "tests/support/random_numbers.h"

namespace {

// Whatever of a polyline lies in a box, its arcs' centres included, is found by a look at the box.
TEST(NearPieces, AreAllThatAWholeLookFinds) {
  RandomNumbers numbers;
  const auto between = [&](double least, double most) {
    return std::uniform_real_distribution(least, most)(numbers);
  };
  constexpr double kBulges[] = {0, 1e-11, 0.001, -0.2, 1, -1.5, 30};
  for (int round = 0; round < 300; ++round) {
    KxDbPolyline polyline;
    KxArray<KxDbPolylineVertex> vertices;
    // Zero to eleven vertices, so empty polylines and those with a single vertex are covered too.
    for (int i = round % 12; i > 0; --i)
      vertices.append(
          KxDbPolylineVertex{{between(-9, 9), between(-9, 9)}, kBulges[numbers() % std::size(kBulges)]});
    polyline.setVertices(vertices);
    polyline.setClosed(round % 2);
    polyline.setElevation(between(-5, 5));
    polyline.setNormal(KxGeVector3d{between(-1, 1), between(-1, 1), between(0.1, 1)}.normal());
    const KxGePoint3d middle{between(-9, 9), between(-9, 9), between(-5, 5)};
    const Box around({middle - KxGeVector3d{2, 2, 2}, middle + KxGeVector3d{2, 2, 2}});
    const auto near = piecesNear(
        polyline, [&](const Box& own) { return around.touches(own); }, ArcPlace::ArcAndCenter);
    const KxArray<KxDbCurvePiece> all = polyline.pieces();
    for (int i = 0; i < all.length(); ++i) {
      bool isThere = !all[i].isStraight() && around.contains(Box({all[i].origin}));
      for (const KxGePoint3d& point : drawnPoints(all[i])) isThere |= around.contains(Box({point}));
      const auto found =
          std::find_if(near.begin(), near.end(), [&](const NearPiece& piece) { return piece.index == i; });
      // Checked one way: a piece with nothing in the box may still be returned, but one with
      // something there may not be missed.
      ASSERT_TRUE(found != near.end() || !isThere) << round << " " << i;
      if (found == near.end()) continue;
      // Piece i runs over parameters i to i + 1, so this compares a point 0.3 of the way along it.
      EXPECT_EQ(found->piece.pointAt(i + 0.3), all[i].pointAt(i + 0.3));
    }
  }
}

}  // namespace
