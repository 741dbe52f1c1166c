#include "host/kxcore/documents.h"
#include "host/kxgi/picture.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxcore/selection_sets.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "tests/support/host_test.h"
#include "view/dview/pak_entity.h"

namespace {

using Elements = std::vector<Picture::Element>;

class DviewPreview : public DocumentTest {
 protected:
  DviewPreview() { view.setView({100, 50, 1}, {100, 50, 0}, KxGeVector3d::kYAxis, 300, 200); }

  static Elements pictureOf(KxGiDrawable& drawable, const KxGsView& shown) {
    Picture picture(shown);
    picture.draw(drawable);
    return picture.elements();
  }

  GsView& view = drawing.view.surface.views.ofModel();
};

// Other viewports have the marker at the same value.
TEST_F(DviewPreview, TheRulerLiesAlongTheUpperEdgeWithItsMarkerAtTheCursor) {
  CKxDviewCtrl ruler(view);
  GsView other;
  other.setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 30, 20);
  for (const double x : {-80.0, 70.0, 100.0, 205.0, 900.0}) {
    ruler.setPoint({x, 3, 0});
    const Elements shown = pictureOf(ruler, view);
    for (const Picture::Element& element : shown)
      for (const KxGePoint3d& point : element.points) {
        EXPECT_GE(point.y, 50 + 83 - 1e-9);
        EXPECT_LE(point.y, 50 + 95 + 1e-9);
        EXPECT_LE(std::abs(point.x - 100), 124 + 1e-9);
      }
    const KxGePoint3d tip = shown.back().points.at(5);
    EXPECT_NEAR(tip.x, std::clamp(x, -20.0, 220.0), 1e-9);
    EXPECT_NEAR(pictureOf(ruler, other).back().points.at(5).x, (tip.x - 100) / 10, 1e-9);
    EXPECT_EQ(shown.front().color.colorIndex(), 2);
    EXPECT_EQ(shown.back().color.colorIndex(), 7);
  }
}

// No copy can be made of one.
class OnlyOne : public KxDbLine {
  KXRX_DECLARE(OnlyOne)
};
KXRX_DEFINE_ABSTRACT(OnlyOne, KxDbLine)

TEST_F(DviewPreview, MovesCopiesAndWhatCantBeCopied) {
  type({L"circle 10,10 5"});
  KxDbObjectId lineId;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLine> line(new OnlyOne);
    space->appendKxDbEntity(line.get());
    line->setEndPoint({7, 8, 0});
    lineId = line->objectId();
  }
  const auto seen = [&] { return pictureOf(*KxDbObjectPointer<KxDbLine>(lineId), view).at(0).points; };
  const auto before = seen();
  KxGdsName all;
  ASSERT_EQ(kxedSSGet(L"ALL", nullptr, nullptr, nullptr, all), RTNORM);
  const KxArray<KxDbObjectId> ids =
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds();
  {
    PakEntity preview(all);
    preview.slider = std::make_unique<CKxDviewCtrl>(view);
    preview.transformBy(KxGeMatrix3d::scaling(3));
    preview.transformBy(KxGeMatrix3d::translation({1, 2, 0}));
    const Elements shown = pictureOf(preview, view);
    EXPECT_EQ(shown.back().points.back(), (KxGePoint3d{22, 26, 0}));
    const Picture::Element& circle = shown[shown.size() - 2];
    EXPECT_NEAR(circle.points[0].distanceTo({31, 32, 0}), 15, 1e-9);
    EXPECT_GT(shown.size(), 10u) << "the ruler comes first";
    EXPECT_EQ(KxDbObjectPointer<KxDbEntity>(ids[0])->visibility(), KxDb::kInvisible);
  }
  EXPECT_EQ(KxDbObjectPointer<KxDbEntity>(ids[0])->visibility(), KxDb::kVisible);
  EXPECT_EQ(seen(), before);
  kxedSSFree(all);
}

}  // namespace
