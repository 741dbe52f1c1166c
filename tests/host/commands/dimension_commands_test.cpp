/*
 * Each test types commands as a user would and then reads the dimensions that came of them, by the
 * text they show, by their measurement or by where they stand. The fixture's drawing, variables
 * and transcript are shared by the steps of a test, so loops erase what was drawn or note a count
 * or length first and look only at what is new. texts() gathers what the current space shows,
 * while newest() opens the latest entity, for writing where a test changes it behind the commands.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/header.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension_style.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "tests/support/host_test.h"

namespace {

class DimensionCommands : public DocumentTest {
 protected:
  // What they read, in the order in which they were drawn.
  static std::wstring texts() {
    // Only the current space is read, and what isn't a dimension is passed over. A blank follows
    // each text, so expected strings end in one, and an empty string means that there is no
    // dimension.
    const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
    std::wstring all;
    for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(database->currentSpaceId())->entityIds())
      if (const auto* dimension = liveObject<KxDbDimension>(id))
        all += std::wstring(dimension->shownText().view()) + L" ";
    return all;
  }
  void set(const wchar_t* name, const Variables::Value& value) {
    EXPECT_TRUE(host.variables.set(name, value)) << text::toUtf8(name);
  }
  void useStyle(const wchar_t* name) { set(L"DIMSTYLE", std::wstring(name)); }
};

// The place of the dimension line decides the direction. With corners at 0 and 100 and a centre at
// 30, a place below gives 30 and 70; a place at the right measures upwards, 0 to 20 to 40. Of arcs
// and splines only the ends count, and a leader adds no point. Points that nearly share a
// coordinate count once: turned by 36.87 degrees, the ends of the second segment both lie at about
// x=50, so one 50.00 is left and no 0.00.
TEST_F(DimensionCommands, QdimMeasuresBetweenCornersEndsAndCentres) {
  const struct {
    std::vector<const wchar_t*> drawn;
    const wchar_t* location;
    const wchar_t* texts;
  } cases[] = {
      {{L"pline 0,0 100,0 100,40 0,40 close", L"circle 30,20 5"}, L"50,-15", L"30.00 70.00 "},
      {{L"pline 0,0 100,0 100,40 0,40 close", L"circle 30,20 5"}, L"120,20", L"20.00 20.00 "},
      {{L"pline 0,0 100,0 100,40 0,40 close"}, L"50,55", L"100.00 "},
      {{L"line 0,0 10,5", L"", L"arc 20,0 25,5 30,0", L"spline 40,0 45,5 50,0", L""},
       L"20,-9",
       L"10.00 10.00 10.00 10.00 10.00 "},
      {{L"circle 30,20 5"}, L"0,0", L""},
      {{L"line 0,0 100,0", L"", L"leader 50,0 70,30", L"", L"chamfer"}, L"50,-20", L"100.00 "},
      {{L"line 0,0 30,0", L"", L"line 60,0 90,0", L""}, L"200,-20", L"30.00 30.00 30.00 "},
      {{L"line 0,0 40,30 34,38", L"", L"ucs z 36.87"}, L"20,-20", L"50.00 "},
      {{L"ucs z 37",
        L"pline 3512345.67,5812345.89 3512375.67,5812345.89 3512375.67,5812385.89 "
        L"3512345.67,5812385.89 close"},
       L"3512350,5812300",
       L"30.00 "},
  };
  for (const auto& c : cases) {
    // Some cases turn the axes, so the world's come back before the next one is drawn.
    type({L"ucs world", L"erase all", L""});
    for (const wchar_t* step : c.drawn) user({step});
    type({L"qdim all", L"", c.location});
    EXPECT_EQ(texts(), c.texts);
  }
}

TEST_F(DimensionCommands, QdimTellsWhenAllLiesAtOnePlace) {
  // Both circles give the same centre, which leaves nothing to measure between.
  type({L"circle 0,0 1", L"circle 0,0 2", L"qdim all", L"", L"9,9"});
  EXPECT_EQ(texts(), L"");
  EXPECT_NE(shown().find(L"There are no two points"), std::wstring::npos) << shown();
}

// A place beyond the points on both sides leaves the direction to them: a rise of 0.0001 counts as
// none and gives 50.00, but one of 0.01 is measured. From 0,0 to 30,40 a place at 200,-20 gives
// the height 40, and one at 20,-20, below the span, gives the width 30. A direction that is typed
// holds even where it measures 0.00.
TEST_F(DimensionCommands, DimlinearMeasuresWhereThePointsLieApart) {
  const struct {
    const wchar_t *typed, *text;
  } cases[] = {{L"0,0 30,0 200,-20", L"30.00 "},
               {L"192,0 192,30 197,40", L"30.00 "},
               {L"0,0 50,0.0001 200,-20", L"50.00 "},
               {L"0,0 30,0.01 200,-20", L"0.01 "},
               {L"0,0 30,40 200,-20", L"40.00 "},
               {L"0,0 30,40 20,-20", L"30.00 "},
               {L"0,0 30,0 vertical 200,-20", L"0.00 "},
               {L"3512345.67,5812345.89 3512345.7,5812345.89 3512400,5812345", L"0.03 "}};
  for (const wchar_t* axes : {L"ucs world", L"ucs z 37", L"ucs x 90"})
    for (const auto& c : cases) {
      // The turns add up, since each case turns the axes again from where they are. The points are
      // typed in those axes too, so the texts must not change.
      type({L"erase all", L"", axes, (std::wstring(L"dimlinear ") + c.typed).c_str()});
      EXPECT_EQ(texts(), c.text) << text::toUtf8(axes) << " " << text::toUtf8(c.typed);
    }
}

TEST_F(DimensionCommands, AnglesHaveTheSignOfTheirUnit) {
  // One dimension serves all rows. Its text has to follow the variables without a new command: a
  // right angle reads 90 degrees, 100g or 1.57r.
  type({L"line 0,0 100,0", L"", L"line 0,0 0,100", L"", L"dimangular 50,0 0,50 30,30"});
  const struct {
    short units, precision;
    const wchar_t* text;
  } cases[] = {{0, 0, L"90\u00B0 "}, {0, 2, L"90.00\u00B0 "}, {1, 4, L"90\u00B000'00\" "},
               {2, 0, L"100g "},     {3, 2, L"1.57r "},       {4, 2, L"90\u00B000' "}};
  for (const auto& c : cases) {
    host.variables.set(L"AUNITS", c.units);
    host.variables.set(L"AUPREC", c.precision);
    EXPECT_EQ(texts(), c.text);
  }
  host.variables.set(L"AUNITS", short{0});
  host.variables.set(L"AUPREC", short{0});
  // The brackets stand for the measured value, so it keeps its unit inside a text of the user's
  // own.
  newest<KxDbDimension>(KxDb::kForWrite)->setDimensionText(L"about <>");
  EXPECT_EQ(texts(), L"about 90\u00B0 ");
}

// As on a plan, where nobody sees whether a line rises.
TEST_F(DimensionCommands, AnglesLieInThePlaneOfTheDimension) {
  // Seen from above, the lines run towards 30,40 and 50,0, which makes atan2(40, 30), about 53.13
  // degrees. In space the angle between them would be about 53.66, far outside the tolerance.
  type({L"line 0,0,5 30,40,10", L"", L"line 0,0,5 50,0,3", L"", L"zoom extents"});
  type({L"dimangular", L"", L"0,0,5 30,40,10 50,0,3 20,10"});
  EXPECT_NEAR(newest<KxDbDimension>()->measurement(), std::atan2(40, 30), 1e-12);
  // Both picks are the middles of the lines, with their heights, so that each surely lies on its
  // line.
  type({L"dimangular 15,20,7.5 25,0,4 20,10"});
  EXPECT_NEAR(newest<KxDbDimension>()->measurement(), std::atan2(40, 30), 1e-12) << "of two lines";
  // Now the second line passes 7 above the corner and the two no longer meet in space. The
  // dimension that is there must keep its angle, and a new one must find the same.
  type({L"move 25,0,4", L"", L"0,0 0,0,7"});
  EXPECT_NEAR(newest<KxDbDimension>()->measurement(), std::atan2(40, 30), 1e-12) << "one above the other";
  type({L"dimangular 15,20,7.5 25,0,11 10,5"});
  EXPECT_NEAR(newest<KxDbDimension>()->measurement(), std::atan2(40, 30), 1e-12) << "measured there";
  // Turned about x, the arc stands upright through 0,0,10 in the world. From above it would look
  // like a straight line, so the half circle can be measured only in its own plane.
  type({L"ucs x 90", L"arc 10,0 0,10 -10,0", L"zoom extents", L"ucs world", L"dimangular 0,0,10 0,0,20"});
  EXPECT_NEAR(newest<KxDbDimension>()->measurement(), M_PI, 1e-9) << "an arc lies in a plane of its own";
}

TEST_F(DimensionCommands, AnglesKeepTheirDecimalsWhereNobodySaysHowMany) {
  type({L"line 0,0 100,0", L"", L"line 0,0 @100<22.481", L"", L"dimangular 50,0 46.2,19.119 80,15"});
  // The dimension's own decimals count while AUPREC is 0: 22.481 degrees reads 22.48 with two and
  // 22 with none. An AUPREC of 1 goes before them and gives 22.5. In minutes, 0.481 of a degree is
  // 28.86 and reads 29.
  const struct {
    short units, precision, decimals;
    const wchar_t* text;
  } cases[] = {{0, 0, 2, L"22.48\u00B0 "},
               {0, 0, 0, L"22\u00B0 "},
               {0, 1, 2, L"22.5\u00B0 "},
               {1, 0, 2, L"22\u00B029' "},
               {3, 0, 2, L"0.39r "}};
  for (const auto& c : cases) {
    set(L"AUNITS", c.units);
    set(L"AUPREC", c.precision);
    newest<KxDbDimension>(KxDb::kForWrite)->setDimdec(c.decimals);
    EXPECT_EQ(texts(), c.text);
  }
}

// The dimension before lies on the same point of the circle.
TEST_F(DimensionCommands, RoundOnesStandWhereTheUserClicksAndHideNoCurve) {
  type({L"circle 0,0 10"});
  for (const wchar_t* command :
       {L"dimradius 10,0 20,0", L"dimdiameter 10,0 20,0", L"dimjogged 10,0 1,1 20,0 5,0"}) {
    // The count proves that a new dimension came. Without it a command that failed could pass,
    // since the dimension before has its text at 20,0 too.
    const int before = entityCount();
    type({command});
    ASSERT_EQ(entityCount(), before + 1) << text::toUtf8(command);
    EXPECT_EQ(newest<KxDbDimension>()->textPosition(), (KxGePoint3d{20, 0, 0})) << text::toUtf8(command);
  }
  // A line and the texts of the dimensions lie over 20,0 as well, and the pick must still reach
  // the table.
  type({L"table 0,0 2 2", L"line 0,0 40,0", L"", L"table write 20,0 A1 Bolt"});
  EXPECT_EQ(shown().find(L"This is no table"), std::wstring::npos) << shown();
}

// Continuing starts at the second point of the latest dimension, a baseline at its first. After
// 400,0 to 400,200 a point at height 300 therefore gives 100 or 300. The direction is kept as
// well: from 430,40 to 460,80 the aligned one measures 50 along its slope.
TEST_F(DimensionCommands, GoOnFromTheLastOneInItsDirection) {
  const struct {
    std::vector<const wchar_t*> drawn;
    const wchar_t* texts;
  } cases[] = {
      {{L"dimaligned 400,0 400,200 430,100", L"dimcontinue 450,300", L""}, L"400.00 200.00 100.00 "},
      {{L"dimaligned 400,0 400,200 430,100", L"dimbaseline 450,300", L""}, L"400.00 200.00 300.00 "},
      {{L"dimaligned 400,0 430,40 400,30", L"dimcontinue 460,80", L""}, L"400.00 50.00 50.00 "},
      {{L"dimaligned 400,0 400,200 430,100", L"dimlinear 0,50 70,50 30,90", L"dimcontinue 90,20", L""},
       L"400.00 200.00 70.00 20.00 "},
  };
  for (const auto& c : cases) {
    // This older dimension ends at 400,0. Going on from it instead would measure across, 50 to the
    // point 450,300, and show in the texts.
    type({L"erase all", L"", L"dimlinear 0,0 400,0 200,-30"});
    for (const wchar_t* step : c.drawn) user({step});
    type({L"!wait 1"});
    EXPECT_EQ(texts(), c.texts) << c.drawn[0];
  }
}

// Also where a wall is stepped, and behind one whose line was drawn somewhere else.
TEST_F(DimensionCommands, ThoseOfABaselineStandApart) {
  set(L"DIMSCALE", 50.);
  set(L"DIMTXT", 4.);
  for (const wchar_t* first : {L"dimlinear 0,0 5000,0 2500,-500", L"dimlinear 0,-501 5000,0 2500,-500",
                               L"dimlinear 0,0 5000,-501,3000 2500,-500"}) {
    type({first});
    // The point slides along the dimension line from x=2500 to 1000. The height stays -500, and
    // only that may matter for those that follow.
    newest<KxDbRotatedDimension>(KxDb::kForWrite)->setDimLinePoint({1000, -500, 0});
    // Three dimensions follow from two commands, and the second command has to go on below what
    // the first one left. From -500 to -1400 makes 300 for each, which is 6 at the scale of 50.
    type({L"dimbaseline 7000,-9000 9000,-9000", L"", L"dimbaseline 9500,0", L""});
    EXPECT_NEAR(newest<KxDbRotatedDimension>()->dimLinePoint().y, -1400, 1e-9) << first;
  }
}

TEST_F(DimensionCommands, EveryStyleKeepsWhatIsSetForIt) {
  const struct {
    const wchar_t *style, *text;
    double height;
  } cases[] = {{L"Garden", L"Office", 7}, {L"Detail", L"Standard", 3.5}, {L"Standard", L"Office", 5}};
  type({L"named dimstyle", L"Garden", L"named dimstyle", L"Detail", L"named textstyle", L"Office"});
  // The style is made current first, so that the values set next are its own. The heights all
  // differ, so a value that reached another style would show after reading.
  for (const auto& c : cases) {
    useStyle(c.style);
    set(L"DIMTXSTY", std::wstring(c.text));
    set(L"DIMTXT", c.height);
  }
  drawing.database->saveAs(L"C:\\styles.dwg");
  ASSERT_EQ(drawing.database->readDwgFile(L"C:\\styles.dwg"), Kstx::eOk);
  for (const auto& c : cases) {
    useStyle(c.style);
    EXPECT_EQ(host.variables.get(L"DIMTXT"), Variables::Value(c.height)) << c.style;
    type({L"dimlinear 0,0 400,0 200,-30"});
    EXPECT_EQ(newest<KxDbDimension>()->dimtxt(), c.height) << c.style;
    EXPECT_EQ(nameInDrawing(newest<KxDbDimension>()->dimtxsty()), c.text);
  }
}

TEST_F(DimensionCommands, TakeWhatEarlierDrawingsHadForOneStyle) {
  type({L"named dimstyle", L"Garden"});
  {
    // This puts a style's name and height into the header, while the style itself keeps its own
    // height. The inner scope ends the access before the drawing is saved.
    const auto part = openHeaderPart(*drawing.database, KxDbDimStyleTableRecord::desc());
    auto* values = KxDbDimStyleTableRecord::cast(part.get());
    values->setName(L"Garden");
    values->setDimtxt(7);
  }
  drawing.database->saveAs(L"C:\\earlier.dwg");
  ASSERT_EQ(drawing.database->readDwgFile(L"C:\\earlier.dwg"), Kstx::eOk);
  // Another style is current after reading, so the 7 must not show until Garden is chosen.
  EXPECT_EQ(host.variables.get(L"DIMTXT"), Variables::Value(2.5));
  useStyle(L"Garden");
  EXPECT_EQ(host.variables.get(L"DIMTXT"), Variables::Value(7.0));
}

TEST_F(DimensionCommands, GoToTheLayerThatIsMeantForThem) {
  const auto layerOfNewest = [] { return nameInDrawing(newest<KxDbEntity>()->layerId()); };
  EXPECT_FALSE(host.variables.set(L"DIMLAYER", std::wstring(L"a*b")));
  set(L"DIMLAYER", std::wstring(L"Dims"));
  // The first round needs a layer that isn't there yet, the second finds it made.
  for (int i = 0; i < 2; ++i) {
    type({L"dimlinear 0,0 400,0 200,-30"});
    EXPECT_EQ(layerOfNewest(), L"Dims");
  }
  type({L"circle 0,0 1"});
  EXPECT_EQ(layerOfNewest(), L"0");
  set(L"DIMLAYER", std::wstring(L"."));
  type({L"dimlinear 0,0 400,0 200,-30"});
  EXPECT_EQ(layerOfNewest(), L"0");

  set(L"DIMLAYER", std::wstring(L"Dims"));
  // The transcript keeps all that was said, so silence has to be checked before the layer is
  // frozen.
  EXPECT_EQ(shown().find(L"can't be seen"), std::wstring::npos);
  type({L"layer freeze", L"Dims", L"", L"dimlinear 0,0 400,0 200,-30"});
  EXPECT_NE(shown().find(L"can't be seen: its layer \"Dims\" is frozen."), std::wstring::npos) << shown();
}

// The model changes behind a sheet that nobody looks at.
TEST_F(DimensionCommands, OfASheetAreDrawnRightWhileAnotherOneIsShown) {
  // This reads the text that was drawn into the dimension's block, not one worked out on asking,
  // so it would show a block that was left as it was. It stays empty if the block has no such
  // text.
  const auto drawnText = [](KxDbObjectId dimension) {
    KxString text;
    const auto* block = liveObject<KxDbBlockTableRecord>(liveObject<KxDbDimension>(dimension)->dimBlockId());
    for (const KxDbObjectId& id : block->entityIds())
      if (const auto* part = liveObject<KxDbMText>(id)) part->text(text);
    return text;
  };
  type({L"layout A", L"dimlinear 0,0 100,0 50,20"});
  const KxDbObjectId id = newest();
  // On a sheet a negative factor counts by its size: 100 times 2 reads 200.00.
  KxDbObjectPointer<KxDbDimension>(id, KxDb::kForWrite)->setDimlfac(-2);
  EXPECT_EQ(drawnText(id), L"200.00");
  for (const wchar_t* other : {L"layout B", L"layout Model"}) {
    type({other});
    // The second length shows that the block is drawn anew each time, not just at the first change
    // after the sheet was left.
    for (const double length : {120, 150}) {
      KxDbObjectPointer<KxDbRotatedDimension>(id, KxDb::kForWrite)->setXLine2Point({length, 0, 0});
      EXPECT_EQ(drawnText(id), text::format(L"%.2f", 2 * length).c_str());
    }
  }
}

// A lone @ means the last point. As a later point in these commands it would repeat the one just
// given, as when "@5,0" is typed with a blank in it, so it is refused and nothing is drawn.
TEST_F(DimensionCommands, TakeNoPointThatIsCutBehindTheSignForTheLastOne) {
  for (const wchar_t* line :
       {L"dimlinear 0,0 @ 5,0", L"dimlinear 0,0 5,0 @ 0,-5", L"dimaligned 0,0 5,0 @ 0,-5",
        L"dimordinate 0,0 @ 5,0", L"leader 0,0 @ 5,0", L"mleader 0,0 @ 5,0"}) {
    const std::size_t before = shown().size();
    type({line, L"!esc"});
    EXPECT_NE(shown().find(L"Invalid point.", before), std::wstring::npos) << text::toUtf8(line);
    EXPECT_EQ(entityCount(), 0) << text::toUtf8(line);
  }
  // As a first point the sign is welcome: from 9,0 the dimension runs to 14,0 and gives 5.00. Its
  // line is placed at 14,-5, so continuing to @ measures 0.00 and @3,0 then adds 3.00.
  type({L"line 7,0 9,0", L"", L"dimlinear @ @5,0 @0,-5", L"dimcontinue @ @3,0", L""});
  EXPECT_EQ(texts(), L"5.00 0.00 3.00 ");
}

}  // namespace
