/*
 * Plays the picture of a view to a listener that writes down the colours and pixels as text, and
 * compares that text. The fixture sets up a view with simple numbers; the tests fill model space
 * directly or by typed commands and then replay it. Much of it is about which layer decides on
 * colour and visibility for things in blocks, tables and attributes. Since the text keeps the
 * order of drawing, it also tells what lies in front.
 */
#include <functional>

#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/view/drawing_surface.h"
#include "host/view/drawing_view.h"
#include "kxcore/environment_colors.h"
#include "kxdb/attribute.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "kxdb/point.h"
#include "kxdb/solid.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "kxgs/slide_player.h"
#include "tests/support/host_test.h"
#include "view/zoom.h"

namespace {

// Writes down what it is told.
class Player : public KxGsSlidePlayer {
 public:
  // The colour leads the line of the shape that follows it, so "3:area" is a green area.
  void setColor(const KxCmEntityColor& color) override { heard += text::format(L"%d:", color.colorIndex()); }
  void addPolyline(int count, const POINT* points, bool closed) override {
    add(closed ? L"outline" : L"line", count, points);
  }
  void addFilledPolygon(int count, const POINT* points, bool) override { add(L"area", count, points); }

  std::wstring heard;

 private:
  // Writes one line for a shape, with its points as x,y pairs. The tests compare these lines
  // letter by letter, so the format is part of them.
  void add(const wchar_t* what, int count, const POINT* points) {
    heard += what;
    for (int i = 0; i < count; ++i) heard += text::format(L" %d,%d", points[i].x, points[i].y);
    heard += L"\n";
  }
};

class ReplayTest : public DocumentTest {
 protected:
  ReplayTest() {
    // 200 by 100 pixels show 20 by 10 units around 10,5, so a unit is 10 pixels and y runs
    // downwards: a point x,y appears at 10x, 100 - 10y. The point 5,5 is therefore at 50,50.
    surface.views.ofModel().setViewport({{0, 100}, {200, 0}});
    surface.views.ofModel().setView({10, 5, 1}, {10, 5, 0}, KxGeVector3d::kYAxis, 20, 10);
  }

  // Fills the entity first and colours it afterwards, so a colour set within fill would be
  // overwritten by the argument.
  template <typename Entity>
  void add(const std::function<void(Entity&)>& fill, const KxCmColor& color = KxCmEntityColor::kByLayer) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<Entity> entity(new Entity);
    fill(*entity);
    entity->setColor(color);
    EXPECT_EQ(space->appendKxDbEntity(entity.get()), Kstx::eOk);
  }

  std::wstring replay() {
    Player player;
    surface.replay(&player, 0);
    return player.heard;
  }

  DrawingSurface& surface = drawing.view.surface;
};

// The lines come in the order in which the entities were added. The colour 0xFF7F00 is told as
// number 30 of the palette, and the text "a b" as one outline for each of its two letters.
TEST_F(ReplayTest, TellsWhatTheViewShowsInPixels) {
  add<KxDbLine>([](KxDbLine& line) { line.setEndPoint({20, 10, 0}); });
  add<KxDbSolid>(
      [](KxDbSolid& area) {
        area.setPoints({{0, 0, 0}, {5, 0, 0}, {5, 5, 0}});
      },
      {KxCmEntityColor::kByACI, 3});
  add<KxDbPoint>(
      [](KxDbPoint& dot) {
        // Far beyond any pixel: the x coordinate has to stop at the largest 32-bit integer instead
        // of overflowing, while y = 2 gives 80 as usual.
        dot.setPosition({1e300, 2, 0});
      },
      {KxCmEntityColor::kByColor, 0xFF7F00});
  add<KxDbText>([](KxDbText& text) {
    text.setTextString(L"a b");
    text.setHeight(2);
  });
  // Must leave no trace in the expected text.
  add<KxDbCircle>([](KxDbCircle& unseen) { unseen.setVisibility(KxDb::kInvisible); });
  EXPECT_EQ(replay(),
            L"7:line 0,100 200,0\n"
            L"3:area 0,100 50,100 50,50\n"
            L"30:line 2147483647,80\n"
            L"7:outline 1,100 11,100 11,87 1,87\n"
            L"7:outline 25,100 35,100 35,80 25,80\n");
}

TEST_F(ReplayTest, FollowsTheLayers) {
  add<KxDbPoint>([](KxDbPoint&) {});
  // Opens the layer for one change and closes it on return, before the next replay reads it.
  const auto change = [&](auto set) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing.database->layerZero(), KxDb::kForWrite);
    set(*layer);
  };
  change([](KxDbLayerTableRecord& layer) { layer.setColor({KxCmEntityColor::kByACI, 5}); });
  EXPECT_EQ(replay(), L"5:line 0,100\n");
  change([](KxDbLayerTableRecord& layer) { layer.setIsOff(true); });
  EXPECT_EQ(replay(), L"");
}

// The block holds a dot on layer 0 in a block of its own, and a green one beside it.
TEST_F(ReplayTest, ShowsLayerZeroOfABlockAsTheLayerOfItsReference) {
  // The nested block checks that layer 0 is handed down through two levels, from the reference of
  // the plant to the dot within the inner block.
  type({L"point 0,0", L"block", L"inner", L"0,0", L"all", L""});
  type({L"-layer make", L"Leaves", L"color", L"green", L"", L"", L"point 1,0", L"-layer set", L"0", L""});
  type({L"block", L"plant", L"0,0", L"all", L"", L"erase all", L""});
  // The insertion at 5,5 puts the dot at 50,50, red like Plants, and the one beside it at 6,5,
  // which is 60,50, green like Leaves.
  type({L"-layer make", L"Plants", L"color", L"red", L"", L"", L"-insert", L"plant", L"5,5"});
  const std::wstring red = L"1:line 50,50\n", green = L"3:line 60,50\n", both = red + green;
  EXPECT_EQ(replay(), both) << shown();
  // Makes another layer current, so that the cases can freeze Plants.
  type({L"-layer make", L"Others", L""});
  // Off and frozen differ for the layer of the reference. With Plants off, the green dot stays, as
  // it has a layer of its own; with Plants frozen, the whole reference is gone. Layer 0 changes
  // nothing in either way, because its dot counts as lying on Plants.
  const struct {
    const wchar_t *hide, *show, *layer;
    std::wstring seen;
  } cases[] = {{L"off", L"on", L"0", both},           {L"freeze", L"thaw", L"0", both},
               {L"off", L"on", L"Plants", green},     {L"freeze", L"thaw", L"Plants", L""},
               {L"off", L"on", L"Leaves", red},       {L"freeze", L"thaw", L"Leaves", red},
               {L"off", L"on", L"Plants,Leaves", L""}};
  for (const auto& [hide, show, layer, seen] : cases) {
    type({L"-layer", hide, layer, L""});
    EXPECT_EQ(replay(), seen) << text::toUtf8(hide) << " " << text::toUtf8(layer);
    // What can't be seen can't be picked either, so the newest entity is missing exactly when the
    // picture is empty.
    EXPECT_EQ(newestEntity(*drawing.database).isNull(), seen.empty()) << text::toUtf8(layer);
    // Undoes the case, so that the next one starts with everything visible.
    type({L"-layer", show, layer, L""});
  }
  EXPECT_EQ(replay(), both);
}

TEST_F(ReplayTest, ShowsBlocksInCellsOnTheLayerOfTheTable) {
  type({L"point 0,0", L"block", L"dot", L"0,0", L"all", L"", L"erase all", L"", L"-layer make", L"Lists",
        L"color", L"red", L"", L""});
  KxDbObjectId dot;
  KxDbObjectPointer<KxDbBlockTable>(drawing.database->symbolTableId(KxDbBlockTable::desc()))
      ->getIdAt(L"dot", dot);
  add<KxDbTable>([&](KxDbTable& table) { table.setBlockTableRecordId(0, 0, 0, dot); });
  // The dot was drawn on layer 0. It has to stay visible because within the table it follows the
  // layer Lists.
  type({L"-layer freeze", L"0", L""});
  EXPECT_NE(replay().find(L"1:line"), std::wstring::npos) << replay();
}

TEST_F(ReplayTest, HidesAttributesWithTheirLayer) {
  type({L"-layer make", L"Notes", L"", L"attdef", L"nr", L"", L"I", L"", L"2,2", L"3", L"-layer set", L"0",
        L"", L"point 0,0", L"block", L"sign", L"0,0", L"all", L""});
  EXPECT_NE(replay().find(L"outline"), std::wstring::npos) << shown();
  type({L"-layer freeze", L"Notes", L""});
  // The attribute has gone with its layer, while the dot on layer 0 is still drawn.
  EXPECT_EQ(replay(), L"7:line 0,100\n");
  // The layer of the attribute is locked but that of the block isn't, so the move is allowed and
  // has to take the attribute along.
  type({L"-layer thaw", L"Notes", L"lock", L"Notes", L"", L"move last", L"", L"0,0 5,0"});
  const KxDbObjectId number = newest<KxDbBlockReference>()->attributeIds()[0];
  // It was placed at x = 2 and moved by 5, so about 7 is expected.
  EXPECT_GT(KxDbObjectPointer<KxDbAttribute>(number)->position().x, 6) << "goes with its block";
}

TEST(Palette, FindsEachOfItsColoursAgain) {
  for (const int index : {1, 7, 8, 9, 10, 11, 25, 98, 138, 249, 250, 254}) {
    const KxCmEntityColor color = KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(index));
    // Compares colours and not indexes, since the palette has doubles: 1 and 10 are both pure red,
    // so the search may return the other one.
    EXPECT_EQ(KxCmEntityColor::lookUpRGB(static_cast<std::uint8_t>(color.colorIndex())), color) << index;
  }
  EXPECT_EQ(kxedGetRGB(30), RGB(255, 127, 0));
}

// What is written on a block can be read, whatever it is filled with.
TEST_F(ReplayTest, DrawsAttributesInFrontOfTheirBlock) {
  type({L"attdef", L"nr", L"", L"I", L"", L"2,2", L"3", L"circle 3,3 2", L"-hatch select last", L"", L"block",
        L"sign", L"0,0", L"all", L""});
  const std::wstring heard = replay();
  // Later in the text means drawn later, and so in front. The search for "line" also finds the end
  // of "outline", so it doesn't matter as which of the two the attribute is drawn.
  EXPECT_GT(heard.rfind(L"line"), heard.rfind(L"area")) << heard;
  EXPECT_NE(heard.rfind(L"area"), heard.npos);
}

}  // namespace
