/*
 * Checks what the in-place editor draws while a text is being edited: the areas behind the text,
 * the selection, and the preview of a dimension that isn't in the drawing yet. These drawables
 * belong to a running session, so the steps passed in take their pictures during it and the
 * results are compared afterwards. Finished objects or the drawing's own surface serve as the
 * measure for what should be seen.
 */
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxcore/display_settings.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/text.h"
#include "kxgs/slide_player.h"
#include "tests/kxmd/text/editor/drawn_text.h"

namespace {

// Counts the polylines of a replay. Colours and filled polygons are ignored, so filled shapes
// don't add to the number.
class LineCount : public KxGsSlidePlayer {
 public:
  void setColor(const KxCmEntityColor&) override {}
  void addPolyline(int, const POINT*, bool) override { ++count; }
  void addFilledPolygon(int, const POINT*, bool) override {}

  int count = 0;
};

class EditDrawables : public DrawnText {
 protected:
  static std::vector<int> parts(const KxCmEntityColor& color) {
    return {color.red(), color.green(), color.blue()};
  }
  std::vector<int> background() {
    KxCmEntityColor color;
    editor.editorBackgroundColor(color);
    return parts(color);
  }
};

TEST_F(EditDrawables, HideTheDrawingBehindALineWhereTheHostAsksForIt) {
  for (const unsigned options : {0u, kHidesDrawingBehind}) {
    KxDbText text;
    text.setTextStyle(drawing.database->textstyle());
    text.setHeight(10);
    text.setTextString(L"a line");
    Elements hidden;
    during({[&](InplaceSession& session) { hidden = pictureOf(session, InplaceSlot::Background); }},
           [&] { return editor.editText(&text, nullptr, false, options); });
    EXPECT_EQ(hidden.size(), options ? 1u : 0u);
  }
}

TEST_F(EditDrawables, FillTheTextsOwnBackgroundAsTheFinishedTextDoes) {
  const KxDbObjectId id = addMText(L"one\\Ptwo");
  for (const bool isOfView : {false, true}) {
    {
      // Closed again at the end of this block, before the text is opened for its picture and for
      // the edit.
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      KxCmColor red;
      red.setRGB(200, 10, 20);
      text->setBackgroundFill(true);
      text->setBackgroundFillColor(red);
      text->setUseBackgroundColor(isOfView);
    }
    // The first element of the finished text is its background. The editor's area must have the
    // same colour and place, whether the fill is the red set above or the view's own colour.
    const Elements finished = pictureOf(*KxDbObjectPointer<KxDbMText>(id));
    Elements edited;
    edit(id, {[&](InplaceSession& session) { edited = pictureOf(session, InplaceSlot::TextBackground); }});
    ASSERT_EQ(edited.size(), 1u);
    EXPECT_EQ(edited[0].shape, Picture::Element::Area);
    EXPECT_EQ(parts(edited[0].color), parts(finished.at(0).color));
    expectSamePlaces(edited, {finished[0]});
  }
}

TEST_F(EditDrawables, LieOnGreyWherePaperIsShown) {
  // Taken while model space is current, as the colour to expect again once option 3 is off.
  const std::vector<int> model = background();
  drawing.database->setTilemode(false);
  host.variables.set(L"CVPORT", short{1});
  kxedLayoutDisplay()->setOption(3, true);
  EXPECT_EQ(background(), (std::vector<int>{143, 145, 144}));
  kxedLayoutDisplay()->setOption(3, false);
  EXPECT_EQ(background(), model);
}

TEST_F(EditDrawables, LetSelectedTextBeSeenInViewsForSolids) {
  GsView& view = drawing.view.surface.views.current();
  for (const int mode : {0, 1}) {
    view.setMode(mode);
    edit(addMText(L"text"), {L"!key ctrl+a", [&](InplaceSession& session) {
                               // The picture is tied to the view, since the selection is drawn per
                               // view and its transparency depends on the view's mode.
                               Picture picture(view);
                               session.transient->drawable(InplaceSlot::Selection)->viewportDraw(&picture);
                               EXPECT_EQ(picture.elements().size(), 1u);
                               EXPECT_EQ(picture.subEntityTraits().transparency(), mode ? 0.5 : 1);
                             }});
  }
}

// Its text is edited before it comes into the drawing, as a part of the command that makes it.
TEST_F(EditDrawables, ShowTheLinesOfADimensionThatIsBeingMade) {
  // Replays what the surface holds at that moment, so it tells whether the preview is there during
  // the edit and gone after it.
  const auto shownLines = [&] {
    LineCount lines;
    drawing.view.surface.replay(&lines, 0);
    return lines.count;
  };
  // The drawing's change flags, which the edit must leave alone because the dimension isn't part
  // of the drawing yet.
  const int dbmod = kxdbGetDbmod(drawing.database.get());
  for (const bool preview : {false, true}) {
    KxDbObjectPointer<KxDbAlignedDimension> made(new KxDbAlignedDimension);
    made->setDimtxsty(drawing.database->textstyle());
    made->setXLine1Point({200, 200, 0});
    made->setXLine2Point({300, 200, 0});
    made->setDimLinePoint({250, 220, 0});
    int during = 0;
    // The local variable hides the method of the same name, hence the this.
    EXPECT_EQ(this->during({L"!key end", L"x",
                            [&](InplaceSession& session) {
                              // Clears the editor's own drawings, so that the lines counted next
                              // are those of the dimension.
                              session.transient->eraseAll();
                              during = shownLines();
                            }},
                           [&] { return editor.editDimensionText(made.get(), preview); }),
              kTextEdited);
    EXPECT_EQ(during, preview ? 3 : 0);
    EXPECT_EQ(shownLines(), 0);
    // The <> stands for the measured value, and the x was typed behind it. The points lie 300 -
    // 200 = 100 apart, so the finished dimension shows 100.0000x.
    EXPECT_EQ(made->dimensionText(), L"<>x");
    EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), dbmod) << "the drawing has nothing of it yet";
    if (!preview) continue;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    space->appendKxDbEntity(made.get());
    // Has to be closed here, because it is still open for writing and is about to be opened for
    // reading through its id.
    made.close();
    const KxDbObjectPointer<KxDbAlignedDimension> kept(space->entityIds().last());
    // The block with the dimension's picture must belong to this drawing as well, although the
    // preview was made before the dimension was added to it.
    EXPECT_EQ(kept->dimBlockId().database(), drawing.database.get());
    EXPECT_EQ(kept->shownText(), L"100.0000x");
  }
}

}  // namespace
