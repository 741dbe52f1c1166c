/*
 * Checks in small drawings when a dimension or leader keeps to its geometry and when it lets go.
 * Each test draws something, changes the geometry or the dimension by typed commands, and compares
 * points, lengths and the sum from following, where 3 means that both ends of a dimension hang on
 * something. The accessors look for the last object of a class, so after a copy or a paste they
 * speak of the new one.
 */
#include "host/kxdb/drawings.h"
#include "tests/loaded/associativity/dimension_test.h"

namespace {

class FollowingTest : public DimensionTest {
 protected:
  // From 20,20 to 60,20, with a dimension 10 above it.
  void measureLine() { type({L"line 20,20 60,20", L"", L"dimaligned 20,20 60,20 40,30"}); }
  const KxDbAlignedDimension& dimension() const { return last<KxDbAlignedDimension>(); }
};

TEST_F(FollowingTest, ADimensionFollowsItsLineThroughUndoAndFiles) {
  measureLine();
  EXPECT_EQ(dimension().measurement(), 40);
  EXPECT_EQ(following(dimension()), 3);
  // The move brings the line to 30,25 and 70,25. The stretch window holds only its right end,
  // which goes up to 70,65, so the length becomes 40 times the root of 2, or 56.57.
  type({L"move 30,20", L"", L"0,0 10,5", L"stretch 65,20 75,30 0,0 0,40"});
  expectPoint(dimension().xLine1Point(), {30, 25, 0});
  expectPoint(dimension().xLine2Point(), {70, 65, 0});
  type({L"list last", L""});
  EXPECT_TRUE(isShown(L"measured value 56.57")) << shown();
  EXPECT_TRUE(isShown(L"follows other objects with points 1 2")) << shown();

  type({L"u"});
  expectPoint(dimension().xLine2Point(), {70, 25, 0});
  expectPoint(last<KxDbLine>().endPoint(), {70, 25, 0});
  type({L"redo"});
  expectPoint(dimension().xLine2Point(), {70, 65, 0});

  // Opened again, the drawing must still know what the dimension hangs on: only the line's end is
  // stretched back, and the length returns to 40.
  type({L"saveas measured", L"", L"close", L"open measured", L"", L"stretch 65,60 75,70 0,0 0,-40"});
  expectPoint(dimension().xLine2Point(), {70, 25, 0});
  EXPECT_EQ(dimension().measurement(), 40);
}

TEST_F(FollowingTest, ALeaderEndsAtItsText) {
  type({L"circle 20,20 5", L"leader 25,20 40,30", L"", L"note"});
  const auto moved = [&](const wchar_t* note, const KxGePoint3d& end) {
    type({L"move", note, L"", L"0,0 0,10"});
    EXPECT_EQ(last<KxDbLeader>().vertices().last(), end) << text::toUtf8(shown());
    EXPECT_EQ(following(last<KxDbLeader>()), 1);
  };
  moved(L"41,29", {40, 40, 0});
  // The paste puts the lower left corner of the copied objects, 15,15, on 0,0. The leader's end
  // thus goes from 40,40 to 25,25, and the next move takes it to 25,35.
  type({L"copyclip", L"all", L"", L"new", L"pasteclip 0,0"});
  moved(L"26,24", {25, 35, 0});
  type({L"u"});
  EXPECT_EQ(last<KxDbLeader>().vertices().last(), KxGePoint3d(25, 25, 0));
}

// What a dimension loses, and whether the user hears of it.
TEST_F(FollowingTest, LosesWhatIsErasedOrLeftBehind) {
  const struct {
    std::initializer_list<const wchar_t*> steps;
    // The sum of the points that still follow, and how many new messages about the lost
    // association the user gets.
    int follows, told;
  } cases[] = {
      {{L"erase 30,20", L""}, 0, 1},
      {{L"move last", L"", L"0,0 0,5"}, 0, 1},  // the dimension alone
      {{L"stretch 55,15 65,25 0,0 5,5", L"move last", L"", L"0,0 0,0"}, 3, 0},
      {{L"copy last", L"", L"0,0 0,50"}, 0, 1},  // the copy has nothing to follow
      {{L"copy all", L"", L"0,0 0,50"}, 3, 0},
      {{L"mirror all", L"", L"0,0 0,10", L""}, 3, 0},
  };
  for (const auto& c : cases) {
    type({L"erase all", L""});
    measureLine();
    // The shown text goes on growing through all cases, so only the difference counts.
    const int before = timesShown(kNoLongerAssociative);
    type(c.steps);
    EXPECT_EQ(following(dimension()), c.follows) << text::toUtf8(*c.steps.begin());
    EXPECT_EQ(timesShown(kNoLongerAssociative) - before, c.told) << text::toUtf8(*c.steps.begin());
  }
}

TEST_F(FollowingTest, ARadiusStaysThatOfItsCircle) {
  for (const wchar_t* measuring : {L"dimradius 150,100 170,100", L"dimdiameter 150,100 170,100",
                                   L"dimjogged 100,150 110,100 170,100 125,101"})
    for (const bool scales : {false, true}) {
      type({L"erase all", L"", L"circle 100,100 50", measuring});
      const double length = last<KxDbDimension>().measurement();
      // Either way the dimension alone is changed and the circle stays, so the measured length
      // must stay too. Scaling the circle by 2 afterwards has to double it, which shows that the
      // dimension still follows.
      if (scales)
        type({L"scale last", L"", L"100,100 1.2"});
      else
        type({L"stretch 149,99 151,101 0,0 10,0"});
      EXPECT_NE(following(last<KxDbDimension>()), 0) << text::toUtf8(measuring) << scales;
      EXPECT_NEAR(last<KxDbDimension>().measurement(), length, 1e-9) << text::toUtf8(measuring) << scales;
      type({L"scale 100,150", L"", L"100,100 2"});
      EXPECT_NEAR(last<KxDbDimension>().measurement(), 2 * length, 1e-9) << text::toUtf8(measuring) << scales;
    }
}

// Its other end still follows.
TEST_F(FollowingTest, APointThatIsMovedAwayStaysWhereItIs) {
  type({L"line 20,20 60,20", L"", L"line 60,20 60,60", L"", L"dimaligned 20,20 60,60 30,50"});
  EXPECT_EQ(following(dimension()), 3);
  // The stretch by nothing leaves all in place. Erasing the first line frees the first point,
  // which stays at 20,20, while the second goes with the other line from 60,60 to 65,60.
  type({L"stretch 15,15 25,25 0,0 0,0", L"erase 30,20", L"", L"move 60,40", L"", L"0,0 5,0"});
  EXPECT_EQ(following(dimension()), 2);
  expectPoint(dimension().xLine1Point(), {20, 20, 0});
  expectPoint(dimension().xLine2Point(), {65, 60, 0});
}

// One of its points now lies where the other one was.
TEST_F(FollowingTest, ADimensionThatIsMovedByItsOwnLengthKeepsIt) {
  const auto rotated = [&]() -> const auto& { return last<KxDbRotatedDimension>(); };
  // Moved by 120, the first point lies on 120,0, where the second one was. This must not pass for
  // a point that is still in place, so both let go, and stretching the rectangle leaves the length
  // at 120.
  type({L"pline 0,0 120,0 120,80 0,80 close", L"dimlinear 0,0 120,0 60,-20", L"move last", L"", L"0,0 120,0",
        L"dimregen", L"stretch -5,-5 5,85 0,0 -10,0"});
  EXPECT_EQ(following(rotated()), 0);
  EXPECT_NEAR(rotated().measurement(), 120, 1e-9);
  // The first U takes back the stretch, the second one the move, and with it both references
  // return.
  type({L"u", L"u"});
  EXPECT_EQ(following(rotated()), 3);
  type({L"stretch -5,-5 5,85 0,0 -10,0"});
  EXPECT_NEAR(rotated().measurement(), 130, 1e-9);
  // The ends lie at -10 and 120, with 55 in the middle, so half a turn puts each on the other's
  // place.
  type({L"rotate last", L"", L"55,0 180"});  // its ends have only changed places
  EXPECT_EQ(following(rotated()), 3);
}

TEST_F(FollowingTest, GeometryAtTheOriginIsLeftLikeAnyOther) {
  // One end of the line is 0,0, which must count as a real place: moved away alone, the dimension
  // lets go of both points.
  type({L"line 0,0 60,0", L"", L"dimaligned 0,0 60,0 30,10", L"move last", L"", L"0,0 0,5"});
  EXPECT_EQ(following(dimension()), 0);
}

// A zoom inside a command, Esc in an inner command, and a missing end.
TEST_F(FollowingTest, CommandsInsideCommandsLoseNothing) {
  measureLine();
  // The zoom runs while the move still waits for its second point. The move must then end as usual
  // and take the dimension along.
  type({L"move 30,20", L"", L"0,0", L"'zoom e", L"0,10"});
  expectPoint(dimension().xLine1Point(), {20, 30, 0});
  // Esc ends the inner zoom and not the copy around it. The copied dimension starts 50 above
  // 20,30.
  type({L"copy all", L"", L"0,0", L"'zoom", L"!esc", L"0,50"});
  EXPECT_EQ(following(dimension()), 3);
  expectPoint(dimension().xLine1Point(), {20, 80, 0});
}

// Mirrored in place, the line takes along a dimension that wasn't chosen.
TEST_F(FollowingTest, AMirroredLineTakesItsDimensionAlong) {
  measureLine();
  // The mirror line is x = 0, so 20 becomes -20, and "yes" erases the original line.
  type({L"mirror 30,20", L"", L"0,0 0,10 yes"});
  expectPoint(dimension().xLine1Point(), {-20, 20, 0});
  EXPECT_EQ(following(dimension()), 3);
}

TEST_F(FollowingTest, ADimensionOnALockedLayerFollowsToo) {
  measureLine();
  const KxDbObjectId line = last<KxDbLine>().objectId();
  KxDbObjectId layerId;
  {
    const KxDbObjectPointer<KxDbLayerTable> layers(open().symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"Locked");
    layers->add(layer.get());
    layerId = layer->objectId();
    KxDbObjectPointer<KxDbEntity>(dimension().objectId(), KxDb::kForWrite)->setLayer(layerId);
  }
  // The layer is locked only once the dimension lies on it and the objects opened above are
  // closed. The lock is meant for the user's edits, while following its line must still move the
  // dimension.
  KxDbObjectPointer<KxDbLayerTableRecord>(layerId, KxDb::kForWrite)->setIsLocked(true);
  type({L"move 30,20", L"", L"0,0 10,5"});
  expectPoint(liveObject<KxDbLine>(line)->endPoint(), {70, 25, 0});
  expectPoint(dimension().xLine2Point(), {70, 25, 0});
}

}  // namespace
