/*
 * Types commands that dimension model points through a viewport or along the line of sight, and
 * then reads the shown text, what the dimension follows and the messages. The numbers have to be
 * those of the model, though the points are given in paper coordinates or hide others behind them.
 * seen turns a model point into such coordinates with the viewport as it is at that moment, so the
 * view has to be set before it is called.
 */
#include "kxdb/linear_dimensions.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"
#include "tests/loaded/associativity/dimension_test.h"

// What dimensions take of points that are seen behind each other or through a viewport, and follow later.

namespace {

class SeenPoints : public DimensionTest {
 protected:
  std::wstring value() const { return std::wstring(last<KxDbDimension>().shownText().view()); }
  // Where the viewport shows a point, as LIST would show it there.
  std::wstring seen(const KxGePoint3d& point) const {
    KxGeMatrix3d toPaper;
    EXPECT_TRUE(KxGsBaseVectorizeView(last<KxDbViewport>()).getModelToPaper(toPaper));
    const KxGePoint3d at = toPaper * point;
    // The space at the end lets the next point be appended directly.
    return text::format(L"%.4f,%.4f ", at.x, at.y);
  }
};

TEST_F(SeenPoints, OnASheetMayLieAtAnyDepth) {
  // The viewport shows 200 units on 100, with 20,0 at its middle 50,50. So the ends 0,0 and 40,0
  // are seen at 40,50 and 60,50, and 20 on paper has to read 40.00.
  type({L"line 0,0,9 40,0,9", L"", L"line 20,-5,9 20,5,9", L"", L"layout", L"mview 0,0 100,100", L"mspace",
        L"zoom c 20,0 200", L"pspace", L"zoom e"});
  // The picks at 40.2 and 59.9 are 19.7 apart, which would read 39.40 if they didn't go to the
  // ends. Nothing lies at 60,57, so that case follows with its first point alone.
  const struct {
    const wchar_t *steps, *value;
    int follows;
  } cases[] = {{L"dimlinear 40,50 60,50 50,20", L"40.00", 3},
               {L"dimaligned 40,50 60,50 50,20", L"40.00", 3},
               {L"dimaligned 40,50 50,50 50,20", L"20.00", 3},  // where the lines cross
               {L"dimaligned|!pick 40.2,50|!pick 59.9,50|50,20", L"40.00", 3},
               {L"dimlinear 40,50 60,57 50,20", L"40.00", 1}};
  // The result must not depend on luprec, and dimregen must not change it.
  for (const wchar_t* decimals : {L"4", L"2"})
    for (const auto& c : cases) {
      type({L"luprec", decimals});
      typeSteps(c.steps);
      EXPECT_EQ(value(), c.value) << text::toUtf8(c.steps);
      EXPECT_EQ(following(last<KxDbDimension>()), c.follows) << text::toUtf8(c.steps);
      type({L"dimregen"});
      EXPECT_EQ(value(), c.value) << text::toUtf8(c.steps);
    }
  type({L"leader 40,50 30,30", L"", L"note"});
  EXPECT_EQ(following(last<KxDbLeader>()), 1);
}

TEST_F(SeenPoints, UnderLinesOnPaperKeepTheSizeOfThePart) {
  type({L"pline 0,0 40,0 40,20 0,20 close", L"circle 30,10 3", L"layout", L"mview 0,0 100,100", L"mspace",
        L"zoom c 20,0 200", L"pspace", L"line 0,50 40,50", L"", L"line 60,50 60,90", L"", L"line 5,5 25,5",
        L""});
  // The corner 40,0 is seen at 60,50 and the circle's centre 30,10 at 55,55, so 15 across on paper
  // reads 30.00. Lines on paper end at 40,50 and 60,50 too, but the model has to win there. From
  // 5,5 to 25,5 there is just the line on paper, and its 20 stays 20.00.
  for (const auto& [steps, value] : {std::pair{L"dimlinear 40,50 60,50 50,20", L"40.00"},
                                     {L"dimlinear 40,50 55,55 50,20", L"30.00"},
                                     {L"dimlinear 5,5 25,5 15,0", L"20.00"}}) {
    type({steps});
    EXPECT_EQ(this->value(), value) << text::toUtf8(steps);
    EXPECT_EQ(following(last<KxDbDimension>()), 3) << text::toUtf8(steps);
  }
}

TEST_F(SeenPoints, ThroughAnIsometricViewportGiveTrueLengths) {
  type({L"line 0,0 30,0", L"", L"line 30,0 30,40", L"", L"line 30,0 30,0,50", L"", L"-view seiso", L"layout",
        L"mview 0,0 100,100", L"mspace", L"-view seiso", L"zoom e", L"pspace"});
  const struct {
    KxGePoint3d to;
    const wchar_t* value;
  } cases[] = {{{0, 0, 0}, L"30.00"}, {{30, 40, 0}, L"40.00"}, {{30, 0, 50}, L"50.00"}};
  // In this view the three axes look equally shortened, to about 0.816 of their length, so the
  // paper alone would give too little for each of these lines.
  for (const auto& c : cases) {
    type({(L"dimaligned " + seen({30, 0, 0}) + seen(c.to) + L"5,5").c_str()});
    EXPECT_EQ(value(), c.value);
  }
}

TEST_F(SeenPoints, AtDifferentDepthsAreToldOfWhereTheViewHidesThat) {
  type({L"circle 0,0,0 5", L"circle 60,80,40 5", L"circle 60,0,0 5", L"layout", L"mview 0,0 100,100",
        L"mspace", L"zoom c 0,0 400", L"pspace"});
  // These two centres are equally deep. The next pair looks 100 apart from above, but with 40 of
  // height between them it is 107.70.
  type({(L"dimaligned " + seen({0, 0, 0}) + seen({60, 0, 0}) + L"5,5").c_str()});
  EXPECT_FALSE(isShown(L"different depths")) << shown();
  type({(L"dimaligned " + seen({0, 0, 0}) + seen({60, 80, 40}) + L"5,5").c_str()});
  EXPECT_TRUE(isShown(L"different depths: 107.70 is")) << shown();
}

TEST_F(SeenPoints, BehindEachOtherLieAsDeepAsTheFirst) {
  // Both lines run along the line of sight, so the two ends of each are seen as one point. The
  // second point has to take the end as deep as the first: the other end would give 25.00, from 20
  // up and 15 back. Drawing the upper line both ways keeps the order of its ends from deciding.
  for (const wchar_t* line : {L"line 0,0,20 0,15,20", L"line 0,15,20 0,0,20"})
    for (const wchar_t* deep : {L"", L",-15"})
      for (const wchar_t* second : {L"!pick 0,20", L"0,20"}) {
        type({L"ucs world", L"erase all", L"", line, L"", L"line 0,0 0,15", L"", L"ucs x 90", L"-view front",
              L"zoom e"});
        typeSteps(std::wstring(L"dimaligned 0,0") + deep + L"|" + second + L"|-2,1");
        EXPECT_EQ(value(), L"20.00") << text::toUtf8(line) << text::toUtf8(deep) << text::toUtf8(second);
        EXPECT_EQ(following(last<KxDbDimension>()), 3);
        type({L"dimregen"});
        EXPECT_EQ(value(), L"20.00");
      }
  type({L"ucs world", L"layout", L"mview 0,0 100,100", L"mspace", L"-view front", L"zoom e", L"pspace"});
  type({(L"dimaligned " + seen({0, 0, 0}) + seen({0, 0, 20}) + L"20,20").c_str()});
  EXPECT_EQ(value(), L"20.00") << "on a sheet";
}

TEST_F(SeenPoints, OfAnOrdinateGoAlongWithItsOrigin) {
  // At half size the model's origin is seen at 80,40, where the UCS is put and a paper line ends.
  // The circle's centre lies 30,20 from there, which has to read 60 and 40.
  type({L"pline 0,0 120,0 120,80 0,80 close", L"circle 60,40 5", L"layout", L"mview 10,10 210,110", L"mspace",
        L"zoom c 60,40 200", L"pspace", L"line 0,0 80,40", L"", L"ucs 80,40", L"dimordinate 30,20 30,60",
        L"dimordinate 30,20 90,20"});
  const auto expectValues = [&](const std::vector<double>& values) {
    std::vector<double> found;
    for (const KxDbObjectId& id : entities())
      if (const auto* ordinate = liveObject<KxDbOrdinateDimension>(id))
        found.push_back(std::stod(text::toUtf8(ordinate->shownText().view())));
    EXPECT_EQ(found, values) << shown();
  };
  expectValues({60, 40});
  EXPECT_FALSE(isShown(L"follows nothing")) << shown();
  // Panning moves origin and centre together; the zoom below doubles their distance on paper.
  // Neither may change the values.
  type({L"mspace", L"zoom c 100,50 200", L"pspace"});
  expectValues({60, 40});
  type({L"mspace", L"zoom c 60,40 100", L"pspace"});
  expectValues({60, 40});
  type({L"ucs world", L"u", L"u", L"redo"});
  expectValues({60, 40});
}

TEST_F(SeenPoints, OfAnOrdinateSayWhereTheOriginStays) {
  type({L"circle 60,40 5", L"dimordinate 60,40 60,60"});
  EXPECT_FALSE(isShown(L"follows nothing")) << "the user's own origin: " << shown();
  type({L"layout", L"mview 10,10 210,110", L"mspace", L"zoom c 60,40 200", L"pspace", L"line 0,0 7,7", L"",
        L"dimordinate 7,7 7,30"});
  EXPECT_FALSE(isShown(L"follows nothing")) << "on paper: " << shown();
  // The circle's centre is followed here, but the origin is that of the paper, outside the
  // viewport.
  type({L"dimordinate 110,60 110,90"});
  EXPECT_TRUE(isShown(L"follows nothing with points 1.")) << shown();
}

TEST_F(SeenPoints, ThatLieOnNothingMeasureThePaper) {
  // The line's ends are seen at 95,60 and 125,60, so 30 on paper reads 60.00. Ten higher there is
  // nothing, and 30.00 remains.
  type({L"line 0,0 60,0", L"", L"layout", L"mview 10,10 210,110", L"mspace", L"zoom c 30,0 200", L"pspace",
        L"dimaligned 95,60 125,60 110,50"});
  EXPECT_EQ(newest<KxDbAlignedDimension>()->shownText(), L"60.00") << shown();
  EXPECT_FALSE(isShown(L"measures the paper"));
  type({L"dimaligned 95,70 125,70 110,80"});
  EXPECT_EQ(newest<KxDbAlignedDimension>()->shownText(), L"30.00") << shown();
  EXPECT_TRUE(isShown(L"So it measures the paper, and not the model.")) << shown();
}

// Centre lines end there, too.
TEST_F(SeenPoints, BelongToTheHoleThatIsMoved) {
  // The line's end and the centre share 60,0, and the pick at 64,0 moves the round one by -5.
  // Circle and line come in either order, so the order of drawing can't decide.
  const struct {
    const wchar_t *steps, *value;
  } cases[] = {{L"circle 60,0 4|line 0,0 60,0||dimordinate 60,0 60,30|move 64,0||0,0 -5,0", L"55.00"},
               {L"line 0,0 60,0||circle 60,0 4|dimlinear 0,0 60,0 30,20|move 64,0||0,0 -5,0", L"55.00"},
               {L"ellipse 60,0 64,0 2|line 0,0 60,0||dimlinear 0,0 60,0 30,20|move 64,0||0,0 -5,0", L"55.00"},
               // The arc of a door stands at the wall that ends there.
               {L"arc 64,0 60,4 56,0|line 0,0 60,0||dimlinear 0,0 60,0 30,20|move 64,0||0,0 -5,0", L"60.00"}};
  for (const auto& c : cases) {
    type({L"erase all", L""});
    typeSteps(c.steps);
    EXPECT_EQ(value(), c.value) << text::toUtf8(c.steps);
  }
}

}  // namespace
