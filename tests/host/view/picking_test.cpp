/*
 * Checks which entity a point in the drawing picks, with entities built straight into block
 * records instead of by commands. The fixture fixes the scale of the view so that distances in
 * units can be read as pixels, and each test then asks for the path at chosen points. A path runs
 * from the entity that was hit outward through the block references that contain it, and is empty
 * where nothing is hit.
 */
#include "host/view/picking.h"
#include "host/kxcore/documents.h"
#include "host/kxgs/device_view.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/point.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"
#include "kxgs/view.h"
#include "tests/support/host_test.h"

namespace {

// Ten pixels show one unit.
class PickingTest : public DocumentTest {
 protected:
  PickingTest() {
    // The field is derived from the viewport's pixels, so the scale holds for whatever size the
    // window has. Pixel rows count downward, which is why the lower left corner carries the
    // height.
    KxGsPixelRect place;
    GsView& view = drawing.view.surface.views.ofModel();
    view.getViewport(place);
    view.setView({0, 0, 1}, {}, KxGeVector3d::kYAxis, place.upperRight.x / 10.0, place.lowerLeft.y / 10.0);
  }

  // The entity joins its block before the change runs, so the change works on an entity that
  // already belongs to the drawing. Both pointers let go on return, which leaves the block free to
  // be opened again by the next call.
  template <typename Entity, typename Change>
  KxDbObjectId add(KxDbObjectId block, Change change) {
    const KxDbObjectPointer<KxDbBlockTableRecord> owner(block, KxDb::kForWrite);
    const KxDbObjectPointer<Entity> entity(new Entity);
    owner->appendKxDbEntity(entity.get());
    change(*entity);
    return entity->objectId();
  }
  KxDbObjectId addBlock(const wchar_t* name) {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(name);
    blocks->add(block.get());
    return block->objectId();
  }

  using Path = std::vector<KxDbObjectId>;
  Path at(double x, double y) { return entityPathAt(*drawing.database, {x, y, 0}); }

  const KxDbObjectId space = drawing.database->modelSpaceId();
};

TEST_F(PickingTest, FindsWhatIsDrawnWithinThreePixels) {
  const KxDbObjectId area = add<KxDbSolid>(space, [](KxDbSolid& solid) {
    solid.setPoints({{0, 0, 0}, {4, 0, 0}, {4, 4, 0}, {0, 4, 0}});
  });
  const KxDbObjectId across = add<KxDbLine>(space, [](KxDbLine& line) {
    line.setStartPoint({-5, 2, 0});
    line.setEndPoint({5, 2, 0});
  });
  const KxDbObjectId dot = add<KxDbPoint>(space, [](KxDbPoint& point) { point.setPosition({-8, 0, 0}); });
  const KxDbObjectId word = add<KxDbText>(space, [](KxDbText& text) {
    text.setPosition({10, 0, 0});
    text.setHeight(8);
    text.setTextString(L"H");
  });
  // At ten pixels to a unit the reach of three pixels is 0.3 units. The line at height 2 is ten
  // pixels from (1, 1) but two from (1, 1.8), where it wins over the area beneath it. Left of the
  // area, 0.2 units still hits and 0.4 misses.
  EXPECT_EQ(at(1, 1), Path{area});
  EXPECT_EQ(at(1, 1.8), Path{across});
  EXPECT_EQ(at(-0.2, 1), Path{area});
  EXPECT_EQ(at(-0.4, 1), Path{});
  EXPECT_EQ(at(-8.2, 0.2), Path{dot});
  EXPECT_EQ(at(12.5, 4), Path{word});
  // The temporary pointer ends with this statement, so the line is closed again before the next
  // pick looks at it.
  KxDbObjectPointer<KxDbEntity>(across, KxDb::kForWrite)->setVisibility(KxDb::kInvisible);
  EXPECT_EQ(at(1, 1.8), Path{area});
}

// The block is shown twice as wide as high, which makes an ellipse of its circle. It also contains itself, as
// one of a damaged drawing may.
TEST_F(PickingTest, LooksIntoBlocksButNeverIntoOneInsideItself) {
  const KxDbObjectId inner = addBlock(L"inner"), outer = addBlock(L"outer");
  const KxDbObjectId circle = add<KxDbCircle>(inner, [](KxDbCircle&) {});
  const auto refer = [&](KxDbObjectId from, KxDbObjectId to, double x) {
    return add<KxDbBlockReference>(from, [&](KxDbBlockReference& reference) {
      reference.setBlockTableRecord(to);
      reference.setPosition({x, 0, 0});
      reference.setScaleFactors({2, 1, 1});
    });
  };
  // The one reference that the expected path names between the circle and the sheet; those made in
  // the loop must not turn up in its place.
  const KxDbObjectId middle = refer(outer, inner, 0);
  // Three hundred references lead back into blocks that are already being searched. Following them
  // without end would multiply the work a hundredfold and more at each level.
  for (int i = 0; i < 100; ++i) {
    refer(inner, outer, i);
    refer(outer, outer, i);
    refer(outer, space, i);
  }
  const KxDbObjectId shown = refer(space, outer, 10);
  // Both references double the width, so the circle reaches 4 units to the side of x = 10 but only
  // 1 unit up. The point (11, 0) lies inside that outline, ten pixels from its centre, and picks
  // nothing.
  EXPECT_EQ(at(14, 0), (Path{circle, middle, shown}));
  EXPECT_EQ(at(10, 1), (Path{circle, middle, shown}));
  EXPECT_EQ(at(11, 0), Path{});
}

}  // namespace
