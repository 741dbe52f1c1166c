/*
 * Checks that randomly made curves and texts are picked at points known to lie on them, over sizes
 * from far below a pixel to far beyond the view. Entities go straight into the model or into a
 * block shown through a stretched and turned reference. They pile up over the rounds, so each pick
 * asks for one particular entity and ignores the others. For circles it also checks that the
 * inside picks nothing.
 */
#include <cmath>

#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "host/view/picking.h"
#include "kxdb/arc.h"
#include "kxdb/block_reference.h"
#include "kxdb/ellipse.h"
#include "kxdb/mtext.h"
#include "kxdb/polyline.h"
#include "kxdb/text.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_camera.h"

namespace {

// In the view of a new drawing, which shows some objects as a dot and others only in part.
class RandomPicks : public DocumentTest, protected RandomSpace {
 protected:
  // Draws the exponent at random, so sizes from 0.01 to 100000 come up equally often in each power
  // of ten.
  double anySize() { return std::pow(10, any(-2, 5)); }
  KxGePoint3d anyFlatPoint() { return {any(-500, 500), any(-500, 500), 0}; }

  // Makes one curve of each kind at the same place and returns the one asked for. The kind is an
  // index into the array at the end and must be 0 to 4.
  std::unique_ptr<KxDbCurve> anyCurve(int kind) {
    const KxGePoint3d at = anyFlatPoint();
    const double size = anySize(), start = any(0, 6), turn = any(0.001, 6.2);
    // The ellipse has its long axis along x and a short one from a hundredth of it up to its
    // equal. The turn ends before a full round, so the ellipse stays open.
    const KxDbCurvePiece round{.start = 0,
                               .end = turn,
                               .origin = at,
                               .u = {size, 0, 0},
                               .v = {0, size * any(0.01, 1), 0},
                               .turn = 1};
    auto line = std::make_unique<KxDbLine>();
    auto circle = std::make_unique<KxDbCircle>();
    auto arc = std::make_unique<KxDbArc>();
    auto ellipse = std::make_unique<KxDbEllipse>();
    auto polyline = std::make_unique<KxDbPolyline>();
    line->setStartPoint(at);
    line->setEndPoint(at + KxGeVector3d{std::cos(start), std::sin(start), 0} * size);
    circle->setCenter(at);
    circle->setRadius(size);
    arc->setCenter(at);
    arc->setRadius(size);
    arc->setStartAngle(start);
    // Brings an end beyond a full turn back into range: a start of 5 and a turn of 3 give 8, which
    // becomes 1.717.
    arc->setEndAngle(std::fmod(start + turn, 6.283));
    ellipse->setShape(round);
    // The first edge may bend strongly, while the second gets a bend close to zero, between an arc
    // and a straight line.
    polyline->setVertices(
        {{{at.x, at.y}, any(-2, 2)}, {{at.x + size, at.y}, any(-0.01, 0.01)}, {{at.x, at.y + size}}});
    std::unique_ptr<KxDbCurve> all[] = {std::move(line), std::move(circle), std::move(arc),
                                        std::move(ellipse), std::move(polyline)};
    // The chosen curve has to be moved out, since a unique pointer cannot be copied. The other
    // four are destroyed with the array.
    return std::move(all[kind]);
  }
  template <typename Entity>
  static KxDbObjectId add(KxDbObjectId block, std::unique_ptr<Entity> made) {
    const KxDbObjectPointer<KxDbBlockTableRecord> owner(block, KxDb::kForWrite);
    // The unique pointer has to let go here, or it would delete an entity that belongs to the
    // drawing by then.
    const KxDbObjectPointer<Entity> entity(made.release());
    owner->appendKxDbEntity(entity.get());
    return entity->objectId();
  }
  // The filter accepts only paths whose innermost entity is the one sought, so an entity lying
  // over it cannot hide it. It works the same inside a block, where the path goes on with the
  // reference.
  bool isFound(KxDbObjectId id, const KxGePoint3d& point) const {
    const auto path =
        entityPathAt(*drawing.database, point, [&](const auto& found) { return found.front() == id; });
    return !path.empty() && path.front() == id;
  }
};

TEST_F(RandomPicks, CurvesAreFoundWhereTheyLieAndNowhereElse) {
  constexpr double kReach = 3;
  // The circle becomes the first content of a block, to which later rounds add their curves while
  // a reference to it is already in place.
  type({L"circle 0,0 1", L"block", L"part", L"0,0", L"last", L""});
  const KxDbObjectPointer<KxDbSymbolTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()));
  KxDbObjectId part;
  blocks->getIdAt(L"part", part);
  auto reference = std::make_unique<KxDbBlockReference>();
  reference->setBlockTableRecord(part);
  // Unequal factors turn circles and arcs of the block into parts of ellipses.
  reference->setScaleFactors({3, 0.5, 1});
  reference->setRotation(0.4);
  // Taken before the reference is moved into the drawing, after which the local pointer is empty.
  const KxGeMatrix3d toWorld = reference->blockTransform();
  const KxDbObjectId space = drawing.database->modelSpaceId();
  add(space, std::move(reference));
  const KxGeMatrix3d toDevice = drawing.view.surface.views.current().worldToDeviceMatrix();
  for (int i = 0; i < 300; ++i) {
    // Model and block alternate and the kind changes every second round, so each kind is tried in
    // both places: rounds 0 and 1 make lines, 2 and 3 circles.
    const bool isInBlock = i % 2;
    const KxDbObjectId id = add(isInBlock ? part : space, anyCurve(i / 2 % 5));
    const KxDbObjectPointer<KxDbCurve> curve(id);
    const auto& pieces = curve->pieces();
    // A curve in the block is stored in the block's own coordinates, so its piece is carried into
    // the world before a point is taken from it.
    const KxDbCurvePiece piece =
        pieces[pieces.length() - 1].transformed(isInBlock ? toWorld : KxGeMatrix3d());
    const KxGePoint3d on = piece.pointAt(any(piece.start, piece.end));
    EXPECT_TRUE(isFound(id, on)) << i;
    // Inside a circle, beside the lines with which it is drawn.
    const double pixels = (toDevice * piece.u).length(), within = 1 - 2 * kReach / pixels;
    // The factor exceeds 0.5 only for radii above 12 pixels; in smaller circles the point could
    // come too near the outline on the other side or be picked as a dot. Circles in the block are
    // left out because they appear as ellipses.
    if (curve->isA() == KxDbCircle::desc() && !isInBlock && within > 0.5) {
      EXPECT_FALSE(isFound(id, piece.origin + (on - piece.origin) * within)) << i;
    }
  }
}

TEST_F(RandomPicks, TextsAreFoundWhereTheyStartAndWhereTheyWerePut) {
  const KxDbObjectId space = drawing.database->modelSpaceId();
  for (int i = 0; i < 60; ++i) {
    const KxGePoint3d at = anyFlatPoint();
    auto line = std::make_unique<KxDbText>();
    line->setHeight(anySize());
    // The full stop covers only a small part of the height of its line, so it tests texts whose
    // ink may lie away from the point at which they were put.
    line->setTextString(i % 3 ? L"Kitchen" : L".");
    line->setRotation(any(0, 6));
    // The horizontal mode changes each round and the vertical one every third, which goes through
    // all twelve pairs.
    line->setHorizontalMode(i % 3);
    line->setVerticalMode(i / 3 % 4);
    line->setPosition(at);
    line->setAlignmentPoint(at);
    // Needs both points set, and works out from the alignment point where the text starts. The
    // start is read back afterwards, while the local pointer still holds the text.
    line->adjustAlignment(nullptr);
    const KxGePoint3d start = line->position();
    auto lines = std::make_unique<KxDbMText>();
    lines->setTextHeight(anySize());
    // \P begins a new paragraph, so this text has two lines.
    lines->setContents(L"Kitchen\\Pand hall");
    // Goes through the nine attachments from 1 to 9, so the place given is in turn each corner,
    // the middle of each side and the centre.
    lines->setAttachment(1 + i % 9);
    lines->setLocation(at);
    const KxDbObjectId one = add(space, std::move(line)), other = add(space, std::move(lines));
    // With most alignments the place given and the start of the text differ, and a click on either
    // must find it.
    EXPECT_TRUE(isFound(one, at)) << i;
    EXPECT_TRUE(isFound(one, start)) << i;
    EXPECT_TRUE(isFound(other, at)) << i;
  }
}

}  // namespace
