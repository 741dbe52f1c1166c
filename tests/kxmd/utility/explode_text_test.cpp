/*
 * Explodes multiline text into outlines with the explodetext command and compares the drawing
 * before and after. Texts are added directly to model space, then commands are typed, and the
 * result is judged by the picture's elements or by the entities still shown. Objects opened by the
 * helpers are closed again when these return, so that the command can open them itself.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxgi/picture.h"
#include "host/kxgi/replay.h"
#include "kxdb/block.h"
#include "kxdb/hatch.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxdb/vertex_polylines.h"
#include "tests/support/command_test.h"

namespace {

class ExplodeText : public CommandTest {
 protected:
  KxDbObjectId addText(const wchar_t* contents, const KxGeVector3d& normal, const KxGePoint3d& at) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    space->appendKxDbEntity(text.get());
    text->setTextStyle(drawing.database->textstyle());
    text->setTextHeight(2);
    text->setNormal(normal);
    // Turned by 0.7 radians within the text's own plane, so that a mix-up of axes would show.
    text->setDirection(normal.perpVector().rotateBy(0.7, normal));
    text->setLocation(at);
    text->setContents(contents);
    return text->objectId();
  }
  // A font that fills its letters.
  void useTypeface() {
    // This is the same style record that addText() assigns, so its texts get the typeface.
    const KxDbObjectPointer<KxDbTextStyleTableRecord> style(drawing.database->textstyle(), KxDb::kForWrite);
    style->setTypeface(L"Arial");
  }

  std::vector<Picture::Element> drawn() const {
    Picture picture{KxGsView()};
    drawSpace(picture, drawing.database->modelSpaceId());
    return picture.elements();
  }

  template <typename Entity>
  std::vector<const Entity*> all() const {
    std::vector<const Entity*> found;
    for (const KxDbObjectId& id : shownEntities(*drawing.database))
      if (const auto* entity = liveObject<Entity>(id)) found.push_back(entity);
    return found;
  }
};

// Whatever the plane, each letter's outline lies where the letter was, and has its colour.
TEST_F(ExplodeText, LeavesTheLettersWhereTheyWere) {
  // Facing up, facing down, upright, and an oblique one that isn't of unit length.
  const KxGeVector3d normals[] = {{0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {1, 2, 3}};
  for (const KxGeVector3d& normal : normals) {
    addText(L"{\\LI{\\C1;L}}T", normal, {3, 4, 5});
    const std::vector<Picture::Element> before = drawn();
    type({L"explodetext all", L""});
    const std::vector<Picture::Element> after = drawn();
    // Stops here on a mismatch, because the loop indexes both lists alike.
    ASSERT_EQ(after.size(), before.size());
    for (std::size_t i = 0; i < before.size(); ++i) {
      EXPECT_EQ(after[i].color, before[i].color);
      // Each old corner needs a new point within 1e-9; where an outline starts and which way it
      // runs doesn't matter.
      for (const KxGePoint3d& corner : before[i].points)
        EXPECT_TRUE(std::any_of(after[i].points.begin(), after[i].points.end(),
                                [&](const KxGePoint3d& point) { return point.distanceTo(corner) < 1e-9; }));
    }
    EXPECT_TRUE(all<KxDbMText>().empty());
    // One undo must bring back the text and remove all its pieces, hence exactly one entity.
    type({L"u"});
    EXPECT_EQ(all<KxDbMText>().size(), 1u);
    EXPECT_EQ(entityCount(), 1);
    type({L"erase all", L""});
  }
}

TEST_F(ExplodeText, FillsAreasInTheirOwnPlaneWhenTheUserWantsThat) {
  useTypeface();
  addText(L"IL{\\C1;T}", {0, 0, 1}, {0, 0, 5});
  type({L"explodetext all", L""});
  EXPECT_TRUE(all<KxDbHatch>().empty());
  host.variables.set(L"TXTHATCH", short{1});
  // Undo restores the text first, so the same one is exploded with and without hatches.
  type({L"u", L"explodetext all", L""});
  const std::vector<const KxDbHatch*> hatches = all<KxDbHatch>();
  ASSERT_EQ(hatches.size(), 2u) << shown();
  EXPECT_EQ(hatches[0]->numLoops(), 2);
  EXPECT_EQ(hatches[0]->elevation(), 5);
  EXPECT_TRUE(hatches[0]->color().isByLayer());
  EXPECT_EQ(hatches[1]->color().colorIndex(), 1);
  EXPECT_EQ(all<KxDb2dPolyline>().size(), 3u);
}

TEST_F(ExplodeText, KeepsTheTextWhenItsPiecesFindNoPlace) {
  const KxDbObjectId id = addText(L"I", {0, 0, 1}, {});
  {
    // While this holds the block open for reading, the command can't open it for writing and add
    // pieces. The text must then not be erased.
    const KxDbObjectPointer<KxDbBlockTableRecord> inUse(drawing.database->modelSpaceId(), KxDb::kForRead);
    type({L"explodetext all", L""});
  }
  EXPECT_FALSE(id.isErased());
  EXPECT_EQ(entityCount(), 1);
}

}  // namespace
