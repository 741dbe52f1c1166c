/*
 * Fills in the VPORTS dialog on a layout and checks the viewports it creates: where they lie, how
 * far apart, from which side they look and at what. The fixture first draws a line in the model,
 * whose middle the new viewports are expected to aim at, and then goes to the paper. A test sets
 * rows and fields, clicks, gives two corners or presses Enter, and reads the paper's block. It
 * erases everything before the next case, because the viewports are counted.
 */
#include <random>

#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "tests/loaded/view/vports_divisions.h"
#include "tests/loaded/view/vports_test.h"
#include "tests/support/random_numbers.h"

namespace {

// x and y are the lower left corner, to which width and height are added.
struct VportsArea {
  double x, y, width, height;
};

// The viewports that VPORTS puts onto the paper of a layout.
class LayoutVports : public VportsTest {
 protected:
  LayoutVports() { type({L"line 1000,1000 1100,1020", L"", L"layout"}); }

  // Keeps the order of the block, on which tests rely that look at the first and the second
  // viewport. Other objects on the paper are left out.
  static std::vector<const KxDbViewport*> onPaper(const KxDbDatabase& drawing) {
    std::vector<const KxDbViewport*> found;
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(drawing.paperSpaceId());
    for (const KxDbObjectId& id : paper->entityIds())
      if (const auto* viewport = liveObject<KxDbViewport>(id)) found.push_back(viewport);
    return found;
  }
  // Writes the centre and then the size, so a viewport from 0,40 to 100,80 reads 50,60 100x40.
  static std::wstring places(const KxDbDatabase& drawing) {
    std::wstring all;
    for (const KxDbViewport* v : onPaper(drawing))
      all += text::format(L"%g,%g %gx%g; ", v->centerPoint().x, v->centerPoint().y, v->width(), v->height());
    return all;
  }
  // The layout is open for writing only while change runs, so the reference must not be kept.
  void setPaper(const std::function<void(KxDbLayout&)>& change) {
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(database()->paperSpaceId());
    change(*KxDbObjectPointer<KxDbLayout>(paper->getLayoutId(), KxDb::kForWrite));
  }
};

// With half of the gap around each, they cover the area with half of the gap around it.
void expectFilled(const std::vector<const KxDbViewport*>& viewports, const VportsArea& area, double gap) {
  double covered = 0;
  for (const KxDbViewport* v : viewports) {
    covered += (v->width() + gap) * (v->height() + gap);
    EXPECT_GE(v->centerPoint().x - v->width() / 2, area.x - 1e-9);
    EXPECT_GE(v->centerPoint().y - v->height() / 2, area.y - 1e-9);
    EXPECT_LE(v->centerPoint().x + v->width() / 2, area.x + area.width + 1e-9);
    EXPECT_LE(v->centerPoint().y + v->height() / 2, area.y + area.height + 1e-9);
    for (const KxDbViewport* other : viewports) {
      // Stops at itself, so each pair is compared once.
      if (other == v) break;
      const double across =
          std::abs(v->centerPoint().x - other->centerPoint().x) - (v->width() + other->width()) / 2;
      const double up =
          std::abs(v->centerPoint().y - other->centerPoint().y) - (v->height() + other->height()) / 2;
      // The distance is negative where two overlap in that direction. It is enough that they are
      // apart in one of the two, as neighbours in a row share their height.
      EXPECT_GE(std::max(across, up), gap - 1e-9);
    }
  }
  const double whole = (area.width + gap) * (area.height + gap);
  EXPECT_NEAR(covered, whole, whole * 1e-9);
}

TEST_F(LayoutVports, FillAnyAreaWithExactlyTheirSpacing) {
  RandomNumbers random;
  const auto number = [&](double from, double to) {
    return std::uniform_real_distribution(from, to)(random);
  };
  // Stops after the first round that fails, which leaves its trace as the only one.
  for (int i = 0; i < 150 && !HasFailure(); ++i) {
    const PlainDivision& division = kDivisions[random() % 9];
    SCOPED_TRACE(division.row);
    const VportsArea area{number(-100, 100), number(-100, 100), number(1, 400), number(1, 300)};
    // Less than half of the shorter side, so that even three viewports in a row, with two gaps
    // between them, keep some width.
    const double gap = number(0, std::min(area.width, area.height) / 2.1);
    const bool is3D = random() % 2;
    const std::wstring row = text::format(L"!set 40459 #%d", division.row);
    const std::wstring spacing = text::format(L"!set 40462 %.17g", gap);
    // The corners are given as lower right and upper left, so the area must not depend on their
    // order.
    const std::wstring first = text::format(L"%.17g,%.17g", area.x + area.width, area.y);
    const std::wstring second = text::format(L"%.17g,%.17g", area.x, area.y + area.height);
    type({L"vports", row.c_str(), spacing.c_str(), is3D ? L"!set 40465 三维" : L"!set 40465 二维",
          L"!click 40432", first.c_str(), second.c_str()});

    ASSERT_EQ(database()->saveAs(L"C:\\paper.kxd"), Kstx::eOk);
    KxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(L"C:\\paper.kxd"), Kstx::eOk);
    // The file that was read back has to pass the same checks as the drawing in memory.
    for (const KxDbDatabase* drawn : {database(), &again}) {
      const auto viewports = onPaper(*drawn);
      ASSERT_EQ(viewports.size(), division.places.size());
      expectFilled(viewports, area, gap);
      for (const auto& place : division.places) {
        // The places are fractions of the area, so 0.5 to 1 has its middle at three quarters. They
        // take no account of the gap, and the viewport with the nearest centre is therefore the
        // one meant.
        const KxGePoint3d middle{area.x + area.width * (place.left + place.right) / 2,
                                 area.y + area.height * (place.low + place.high) / 2, 0};
        const auto there = std::min_element(
            viewports.begin(), viewports.end(), [&](const KxDbViewport* a, const KxDbViewport* b) {
              return a->centerPoint().distanceTo(middle) < b->centerPoint().distanceTo(middle);
            });
        // A 2D setup looks from the top in each viewport, a 3D one from the side that the division
        // names. Only the direction counts, so both vectors are normalised.
        EXPECT_LT(((*there)->viewDirection().normal() - (is3D ? place.from : kTop).normal()).length(), 1e-12);
        EXPECT_LT((*there)->viewTarget().distanceTo({1050, 1010, 0}), 1e-9) << "the middle of the model";
      }
    }
    type({L"erase all", L""});
  }
}

TEST_F(LayoutVports, LookFromTheIsometricSideThatWasChosen) {
  // The texts name the view in Chinese: southwest, southeast, northeast and northwest isometric,
  // then left and bottom. Southwest stands at negative x and negative y, above the model.
  const struct {
    const wchar_t* view;
    KxGeVector3d from;
  } sides[] = {{L"!set 40466 西南等轴测", {-1, -1, 1}}, {L"!set 40466 东南等轴测", {1, -1, 1}},
               {L"!set 40466 东北等轴测", {1, 1, 1}},   {L"!set 40466 西北等轴测", {-1, 1, 1}},
               {L"!set 40466 *左视*", {-1, 0, 0}},      {L"!set 40466 *仰视*", {0, 0, -1}}};
  for (const auto& side : sides) {
    // Enter in place of the first corner takes the default area.
    type({L"vports", L"!set 40459 #2", L"!set 40465 三维", side.view, L"!click 40432", L""});
    ASSERT_EQ(onPaper(*database()).size(), 1u);
    EXPECT_EQ(onPaper(*database())[0]->viewDirection(), side.from);
    type({L"erase all", L""});
  }
}

// The first row in the new viewports' tab and in that of the saved ones.
TEST_F(LayoutVports, ShowWhatTheViewportsOfModelSpaceShow) {
  // The upper half looks from the front. The press at row 600 of 800 enters the lower half, which
  // then gets the northeast isometric view before both are saved as sides.
  type({L"model", L"-vports 2 h", L"-view front", L"!press 600 600", L"!release 1 1", L"-view neiso",
        L"-vports s", L"sides", L"layout"});
  // The current division and the saved one are alike, so all three choices must give the same
  // viewports.
  for (const auto& [tab, row] : {std::pair(L"!set 40431 #1", L"!set 40459 #1"),
                                 {L"!set 40431 #2", L"!set 40485 sides"},
                                 {L"!set 40431 #2", L"!set 40485 #1"}}) {
    type({L"vports", tab, row, L"!click 40432", L"0,0", L"100,80"});
    const auto viewports = onPaper(*database());
    ASSERT_EQ(viewports.size(), 2u);
    // The area of 100 by 80 is halved without a gap, and the upper viewport comes first.
    EXPECT_EQ(places(*database()), L"50,60 100x40; 50,20 100x40; ");
    EXPECT_LT((viewports[0]->viewDirection().normal() - kFront).length(), 1e-12);
    EXPECT_LT((viewports[1]->viewDirection().normal() - KxGeVector3d{1, 1, 1}.normal()).length(), 1e-12);
    type({L"erase all", L""});
  }
}

TEST_F(LayoutVports, FitIntoWhatAPrinterReaches) {
  // The changes add up, because each case works on the layout that the one before has left.
  const struct {
    std::function<void(KxDbLayout&)> change;
    const wchar_t* placed;
  } papers[] = {
      {[](KxDbLayout&) {}, L"200,138.5 400x277; "},
      {[](KxDbLayout& paper) {
         // One unit of paper stands for two of the drawing, so the area doubles from 400 by 277 to
         // 800 by 554.
         paper.setCustomPrintScale({1, 2});
       },
       L"400,277 800x554; "},
      {[](KxDbLayout& paper) {
         // A scale with a zero can't be used, and the result is that of 1 to 1.
         paper.setCustomPrintScale({0, 2});
       },
       L"200,138.5 400x277; "},
      {[](KxDbLayout& paper) {
         // The quarter turn swaps the sides to 277 by 400, with the middle at 138.5,200. The
         // origin is swapped too: 30 goes off x and 10 off y, which leaves 108.5,190.
         paper.setCustomPrintScale({1, 1});
         paper.setPlotRotation(KxDb::k90degrees);
         paper.setPlotOrigin({10, 30});
       },
       L"108.5,190 277x400; "},
      {[](KxDbLayout& paper) {
         // Of the sheet of 420 by 297 mm the margins leave 381 by 254, which is 15 by 10 inches.
         // The scale is still the 1 to 1 of the case before.
         paper.setPlotRotation(KxDb::k180degrees);
         paper.setPlotOrigin({});
         paper.setPlotLowerMargins({0, 0});
         paper.setPlotUpperMargins({39, 43});
         paper.setPlotPaperUnits(KxDb::kInches);
       },
       L"7.5,5 15x10; "},
  };
  for (const auto& paper : papers) {
    setPaper(paper.change);
    type({L"vports", L"!set 40459 #2", L"!click 40432", L""});
    EXPECT_EQ(places(*database()), paper.placed);
    type({L"erase all", L""});
  }
}

TEST_F(LayoutVports, ReadTheirSpacingAsDistancesAreTyped) {
  // One foot six is 18 inches. A negative number, nan and a word all count as no gap.
  const struct {
    short units;
    const wchar_t* typed;
    double gap;
  } spacings[] = {{4, L"!set 40462 1'6\"", 18}, {5, L"!set 40462 1/2", 0.5}, {2, L"!set 40462 7.5mm", 7.5},
                  {2, L"!set 40462 -3", 0},     {2, L"!set 40462 nan", 0},   {2, L"!set 40462 much", 0}};
  for (const auto& spacing : spacings) {
    // Has to be set before VPORTS opens, as it decides how the typed distance is read.
    host.variables.set(L"LUNITS", spacing.units);
    type({L"vports", L"!set 40459 #3", spacing.typed, L"!click 40432", L"0,0", L"100,60"});
    const auto viewports = onPaper(*database());
    ASSERT_EQ(viewports.size(), 2u);
    // Two viewports share what the gap leaves: with 18 each is (100 - 18) / 2 = 41 wide.
    EXPECT_NEAR(viewports[0]->width(), (100 - spacing.gap) / 2, 1e-9) << text::toUtf8(spacing.typed);
    type({L"erase all", L""});
  }
}

TEST_F(LayoutVports, CancelledCreateNothingAndLeadBackIntoTheViewport) {
  type({L"mview 0,0 50,50", L"mspace"});
  EXPECT_EQ(cvport(), 2);
  // Escape comes after the first corner, when the command has already left the viewport for the
  // paper; it has to lead back into viewport 2.
  type({L"vports", L"!set 40459 #2", L"!click 40432", L"60,0", L"!esc"});
  EXPECT_EQ(cvport(), 2);
  // Both corners have x = 60, so the area has no width. The message says that height and width
  // must be positive, and nothing is created.
  EXPECT_NE(shownBy({L"vports", L"!click 40432", L"60,0", L"60,80"}).find(L"高度和宽度必须为正。"),
            std::wstring::npos);
  EXPECT_EQ(onPaper(*database()).size(), 1u);
  host.variables.set(L"VPMAXIMIZEDSTATE", short{1});
  type({L"vports", L"!set 40459 #2", L"!click 40432", L"60,0", L"90,80"});
  EXPECT_EQ(host.variables.integer(L"VPMAXIMIZEDSTATE"), 0);
  // Unlike a cancelled command, one that succeeds leaves the user on the paper.
  EXPECT_EQ(cvport(), 1);
  // The viewport made by MVIEW and the new one.
  EXPECT_EQ(onPaper(*database()).size(), 2u);
}

}  // namespace
