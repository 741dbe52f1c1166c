/*
 * Checks -VPORTS as it is answered at the command line: dividing, joining, saving, restoring,
 * listing and deleting. Results are compared as text that gives the number and corners of each
 * record, so numbers and order count as well as places. The tests also hold that a refused or
 * wrong answer leaves the records alone and lets the command ask again.
 */
#include "tests/loaded/view/vports_test.h"

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/camera.h"
#include "host/view/drawing_view.h"

namespace {

using Vports = VportsTest;

// The record that was there stays the current one, and gets the last place.
TEST_F(Vports, DividesTheCurrentViewport) {
  // An empty answer takes the default: "2" then divides vertically, and no answers at all give
  // three with the large one on the right. Thirds are written with four digits.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* shown;
  } cases[] = {
      {{L"-vports 2", L""}, L"2: 0.5,0 1,1; 3: 0,0 0.5,1; "},
      {{L"-vports 2 h"}, L"2: 0,0.5 1,1; 3: 0,0 1,0.5; "},
      {{L"-vports", L"", L""}, L"2: 0.5,0 1,1; 3: 0,0.5 0.5,1; 4: 0,0 0.5,0.5; "},
      {{L"-vports 3 l"}, L"2: 0,0 0.5,1; 3: 0.5,0.5 1,1; 4: 0.5,0 1,0.5; "},
      {{L"-vports 3 a"}, L"2: 0,0.5 1,1; 3: 0,0 0.5,0.5; 4: 0.5,0 1,0.5; "},
      {{L"-vports 3 b"}, L"2: 0,0 1,0.5; 3: 0.5,0.5 1,1; 4: 0,0.5 0.5,1; "},
      {{L"-vports 3 v"}, L"2: 0.6667,0 1,1; 3: 0,0 0.3333,1; 4: 0.3333,0 0.6667,1; "},
      {{L"-vports 3 horizontal"}, L"2: 0,0.6667 1,1; 3: 0,0 1,0.3333; 4: 0,0.3333 1,0.6667; "},
      {{L"-vports 4"}, L"2: 0.5,0 1,0.5; 3: 0.5,0.5 1,1; 4: 0,0.5 0.5,1; 5: 0,0 0.5,0.5; "},
  };
  for (const auto& c : cases) {
    type(c.steps);
    EXPECT_EQ(viewports(), c.shown);
    EXPECT_EQ(cvport(), 2);
    // Goes back to one viewport, from which the next case starts.
    type({L"-vports si"});
    EXPECT_EQ(viewports(), L"2: 0,0 1,1; ");
  }
}

TEST_F(Vports, RefusesToDivideWhatIsTooSmall) {
  // The current viewport is a third of the width after the first command and a ninth after the
  // second.
  type({L"-vports 3 v", L"-vports 3 v"});
  const std::wstring before = viewports();
  EXPECT_NE(shownBy({L"-vports 4"}).find(L"当前视口太小，无法划分"), std::wstring::npos);
  EXPECT_EQ(viewports(), before);
}

TEST_F(Vports, APressChoosesTheViewportInWhichTheUserWorks) {
  type({L"-vports 4"});
  EXPECT_EQ(cvport(), 2);
  // Pixel (100, 100) lies in the upper left quarter, which has number 4.
  type({L"!press 100 100", L"!release 100 100"});
  EXPECT_EQ(cvport(), 4);
  const Camera before(drawing.view.surface.views.ofModel());
  // The drag begins over viewport 3 and ends over 5, but must neither choose them nor pan them.
  type({L"rtpan", L"!press 900 100", L"!release 100 700", L""});
  EXPECT_EQ(cvport(), 4) << "a command of the view goes on in its viewport";
  const Camera panned(drawing.view.surface.views.ofModel());
  EXPECT_NE(panned, before);
  // Saving and restoring must bring back the panned view in its own viewport and the earlier view
  // in the three others.
  type({L"-vports s", L"kept", L"-vports r", L"kept"});
  int pannedOnes = 0;
  for (const short number : {2, 3, 4, 5}) {
    host.variables.set(L"CVPORT", number);
    const Camera shown(drawing.view.surface.views.ofModel());
    const bool isPanned = shown.target.distanceTo(panned.target) < 1e-6;
    pannedOnes += isPanned;
    expectSame(shown, isPanned ? panned : before);
  }
  EXPECT_EQ(pannedOnes, 1);
  // A number that no viewport has is refused.
  EXPECT_FALSE(host.variables.set(L"CVPORT", short{9}));
}

TEST_F(Vports, JoinsTwoToARectangle) {
  // The press names 3 as the dominant one, so 3 survives with the whole right half. The current
  // viewport 2 is gone, and 3 becomes the current one.
  type({L"-vports 4", L"-vports j", L"!press 900 100", L"!release 900 100", L"2"});
  EXPECT_EQ(viewports(), L"3: 0.5,0 1,1; 4: 0,0.5 0.5,1; 5: 0,0 0.5,0.5; ");
  EXPECT_EQ(cvport(), 3);
  // The answers are pairs: 4 with itself, then 3 with 4, which are a half beside a quarter. 99
  // doesn't exist, and 4 with 5 succeeds. After each refusal the command asks for the dominant one
  // again.
  const std::wstring said = shownBy({L"-vports j", L"4", L"4", L"3", L"4", L"99", L"4", L"5"});
  EXPECT_NE(said.find(L"所选视口必须不同。"), std::wstring::npos);
  EXPECT_NE(said.find(L"所选视口无法形成一个矩形。"), std::wstring::npos);
  EXPECT_NE(said.find(L"无效的视口标识符。"), std::wstring::npos);
  EXPECT_EQ(viewports(), L"3: 0.5,0 1,1; 4: 0,0 0.5,1; ");
  // An empty answer takes the current viewport as the dominant one.
  type({L"-vports j", L"", L"3"});
  EXPECT_EQ(viewports(), L"4: 0,0 1,1; ") << "the current one is the last dominant one";
  EXPECT_NE(shownBy({L"-vports j"}).find(L"只有一个视口是活动视口。"), std::wstring::npos);
}

TEST_F(Vports, SavesUnderNamesThatFitAndReplacesOnlyWhenAsked) {
  // The two names with a comma and a semicolon are refused and asked for again; the third is taken
  // without its outer spaces. Dividing the current one of two into three then leaves four
  // viewports on the screen.
  type({L"-vports 2", L"", L"-vports s", L"a,b", L"a;b", L" Plan 50%s ", L"-vports 3", L""});
  EXPECT_EQ(records(L"Plan 50%s").size(), 2u);
  EXPECT_EQ(records(L"a,b").size() + records(L"a;b").size(), 0u);
  // Neither an empty answer, nor "n", nor esc replaces the two saved records with the four shown.
  type({L"-vports s", L"PLAN 50%S", L"", L"plan 50%s", L"n", L"", L"-vports s", L"plan 50%s", L"!esc"});
  EXPECT_EQ(records(L"Plan 50%s").size(), 2u);
  type({L"-vports s", L"plan 50%s", L"y"});
  EXPECT_EQ(records(L"Plan 50%s").size(), 4u);
  type({L"-vports si"});
  // With EXPERT at 4 the saved configuration is replaced without a question.
  host.variables.set(L"EXPERT", short{4});
  type({L"-vports s", L"plan 50%s"});
  EXPECT_EQ(records(L"Plan 50%s").size(), 1u);
  EXPECT_NE(shown().find(L"配置“PLAN 50%S”已存在"), std::wstring::npos);
}

// Neither the saved viewports nor those on the screen are lost when the drawing can't take new ones.
TEST_F(Vports, KeepsWhatItCannotReplace) {
  type({L"-vports 2", L"", L"-vports s", L"plan", L"-vports 2", L""});
  const std::wstring active = viewports(), saved = viewports(L"plan");
  {
    // While the table is open here, the commands can't open it for writing. Saving and restoring
    // say so, and dividing must leave the screen as it is.
    const KxDbObjectPointer<KxDbViewportTable> busy(
        drawing.database->symbolTableId(KxDbViewportTable::desc()));
    EXPECT_NE(shownBy({L"-vports s", L"plan", L"y"}).find(L"未保存视口配置“plan”。"), std::wstring::npos);
    EXPECT_NE(shownBy({L"-vports r", L"plan"}).find(L"未恢复视口配置“plan”。"), std::wstring::npos);
    type({L"-vports 3", L""});
  }
  EXPECT_EQ(viewports(), active);
  EXPECT_EQ(viewports(L"plan"), saved);
  {
    // Now a single active record is held. Restoring, dividing and going back to one must each give
    // up as a whole, without removing the other records.
    const KxDbObjectPointer<KxDbViewportTableRecord> busy(records(viewportActiveNameStr)[0]);
    type({L"-vports r", L"plan", L"-vports 3", L"", L"-vports si"});
  }
  EXPECT_EQ(viewports(), active);
}

TEST_F(Vports, ListsAndDeletes) {
  type({L"-vports 2 h", L"-vports s", L"Low", L"-vports si", L"-vports s", L"High"});
  const std::wstring all = shownBy({L"-vports ?", L""});
  EXPECT_NE(all.find(L"当前配置:\nid# 2\n   角点: 0.0000,0.0000 1.0000,1.0000\n配置“LOW”: \n"),
            std::wstring::npos)
      << all;
  EXPECT_NE(all.find(L"配置“HIGH”: "), std::wstring::npos);
  // The pattern picks among the saved names, but the active configuration is listed all the same.
  const std::wstring saved = shownBy({L"-vports r", L"?", L"low"});
  EXPECT_NE(saved.find(L"配置“*ACTIVE”: \n   角点"), std::wstring::npos) << saved;
  EXPECT_EQ(saved.find(L"HIGH"), std::wstring::npos);
  // The name of the active records isn't taken for a saved configuration, neither in a list nor
  // when restoring.
  EXPECT_NE(shownBy({L"-vports ?", L"*active"}).find(L"未找到匹配的视口配置。"), std::wstring::npos);
  EXPECT_NE(shownBy({L"-vports r", L"*active", L""}).find(L"找不到视口配置“*active”。"), std::wstring::npos);
  EXPECT_NE(shownBy({L"-vports d", L"low"}).find(L"已删除一个视口配置。"), std::wstring::npos);
  EXPECT_NE(shownBy({L"-vports d", L"low"}).find(L"未找到匹配的视口配置。"), std::wstring::npos);
  EXPECT_EQ(records(L"low").size(), 0u);
}

TEST_F(Vports, LeadToMviewInALayout) {
  // In a layout the two points are the corners of one new viewport entity.
  type({L"layout", L"-vports", L"10,10", L"110,60"});
  EXPECT_EQ(entityCount(), 1);
}

}  // namespace
