/*
 * Checks that what the user chose by hand, such as the place of a text, the offset of a dimension
 * line or the direction of a radius, survives an edit of the measured geometry. The tests draw a
 * small scene with typed commands, keep a reference to the dimension, edit the geometry with
 * further commands and compare the places with coordinates worked out by hand. As last() finds the
 * most recent object of a class, the order of the typed steps decides which object is looked at.
 */
#include <numbers>

#include "host/kxcore/selection.h"
#include "host/kxdb/dimensions/attaching.h"
#include "kxdb/block_reference.h"
#include "tests/loaded/associativity/dimension_test.h"

// What the user placed himself, when the geometry under a dimension changes.

namespace {

class KeepingRelationsTest : public DimensionTest {
 protected:
  // Starts from an empty drawing, so that an answer like all in the steps can't catch what an
  // earlier case left. The result refers to the live object and shows later edits too.
  template <typename Class>
  const Class& drawn(std::initializer_list<const wchar_t*> steps) {
    type({L"erase all", L""});
    type(steps);
    return last<Class>();
  }
};

// Between the ends at the same part of the span, beyond them at the same distance.
TEST_F(KeepingRelationsTest, TextAlongALinearDimension) {
  // The span from 40 to 80 becomes 40 to 100. Text at 50 stood at a quarter of it and goes to 40 +
  // 60 / 4 = 55. Text at 90 was 10 beyond the second end and goes to 110, while the first end, and
  // the text 10 beyond it, stay.
  const struct {
    const wchar_t *text, *move;
    KxGePoint3d expected;
  } cases[] = {
      {L"dimtedit 60,10 50,12", L"move 80,50", {55, 12, 0}},   // the second line, to the right
      {L"dimtedit 60,10 90,12", L"move 80,50", {110, 12, 0}},  // beyond it
      {L"dimtedit 60,10 30,12", L"move 80,50", {30, 12, 0}},   // beyond the first one
  };
  for (const auto& c : cases) {
    const auto& dimension = drawn<KxDbRotatedDimension>(
        {L"line 40,20 40,60", L"", L"line 80,20 80,60", L"", L"dimlinear 40,20 80,20 h 60,10"});
    type({c.text, c.move, L"", L"0,0 20,0"});
    EXPECT_EQ(dimension.measurement(), 60);
    expectPoint(dimension.textPosition(), c.expected);
  }
}

// A mirrored circle begins on the other side, a turned one elsewhere.
TEST_F(KeepingRelationsTest, WhatIsMeasuredWhenDimensionAndGeometryMoveTogether) {
  const struct {
    const wchar_t *command, *answers;
    double expected;
  } edits[] = {{L"mirror all", L"0,0 100,0 y", 40},
               {L"mirror all", L"0,0 0,100 n", 40},
               {L"rotate all", L"0,0 90", 40},
               {L"rotate all", L"20,30 37", 40},
               {L"scale all", L"0,0 2", 80}};
  for (const auto& edit : edits) {
    const auto& dimension = drawn<KxDbAlignedDimension>(
        {L"line 40,100 90,100", L"", L"circle 40,40 20", L"dimaligned 40,100 40,60 10,80"});
    ASSERT_EQ(following(dimension), 3);
    // The move afterwards gives a place on the circle that was carried over wrongly another chance
    // to show. last() is asked anew because mirroring with n keeps the source and adds a copy.
    for (const auto& [command, answers] :
         {std::pair{edit.command, edit.answers}, {L"move all", L"0,0 5,5"}}) {
      type({command, L"", answers});
      EXPECT_NEAR(last<KxDbAlignedDimension>().measurement(), edit.expected, 1e-7)
          << text::toUtf8(edit.command) << " " << text::toUtf8(edit.answers);
    }
  }
}

// Far from the origin the ends don't move by exactly the same.
TEST_F(KeepingRelationsTest, TextOfADimensionThatMovesAsAWhole) {
  // Near 31 million neighbouring doubles are about 4e-9 apart, near 1.2 million about 2e-10, so
  // adding 3.3 rounds differently at the two ends. The text must still go by exactly the same
  // shift.
  const auto& dimension = drawn<KxDbAlignedDimension>({L"line 1234567.1,20 31234600.7,20", L"", L"zoom e",
                                                       L"dimaligned 1234567.1,20 31234600.7,20 0,30",
                                                       L"dimtedit last", L"20000000,40"});
  host.selection.previous = {last<KxDbLine>().objectId()};
  type({L"move previous", L"", L"0,0 3.3,7.7"});
  expectPoint(dimension.xLine2Point(), {31234604, 27.7, 0});
  expectPoint(dimension.textPosition(), {20000003.3, 47.7, 0});
}

TEST_F(KeepingRelationsTest, TheLineOfAnAlignedDimension) {
  const auto& dimension = drawn<KxDbAlignedDimension>(
      {L"line 40,20 80,20", L"", L"dimaligned 40,20 80,20 60,30", L"rotate 60,20", L"", L"40,20 90"});
  expectPoint(dimension.xLine2Point(), {40, 60, 0});
  // The dimension line lay 10 above the line. After a quarter turn above has become left, hence x
  // = 40 - 10.
  expectPoint(dimension.dimLinePoint(), {30, 60, 0});
}

// Where two ends meet nothing tells directions, and what lay beside them stays there.
TEST_F(KeepingRelationsTest, WhatLiesBesideEndsThatMeet) {
  const auto& dimension =
      drawn<KxDbAlignedDimension>({L"line 40,20 40,60", L"", L"line 80,20 80,60", L"",
                                   L"dimaligned 40,20 80,20 60,10", L"move 80,50", L"", L"0,0 -40,0"});
  expectPoint(dimension.dimLinePoint(), {40, 10, 0});
  type({L"move previous", L"", L"0,0 40,0"});
  expectPoint(dimension.dimLinePoint(), {80, 10, 0});

  // The vertex is 20,20. The move puts the end of the first ray onto it, so this ray has no
  // direction left by which the arc could be placed.
  const auto& angle = drawn<KxDb3PointAngularDimension>(
      {L"line 20,20 20,0", L"", L"line 60,20 60,0", L"", L"line 20,60 0,60", L"", L"dimangular", L"",
       L"20,20 60,20 20,60 30,30", L"move 60,10", L"", L"0,0 -40,0"});
  expectPoint(angle.xLine1Point(), {20, 20, 0});
  expectPoint(angle.arcPoint(), {30, 30, 0});

  const auto& radius =
      drawn<KxDbRadialDimension>({L"circle 40,40 20", L"dimradius 40,60 40,80", L"dimdiameter 60,40 80,40"});
  const auto& diameter = last<KxDbDiametricDimension>();
  // With both of its points in one place a dimension has no direction either, yet regenerating
  // must find the full radius and diameter again. The pointers are temporaries, gone before the
  // command runs.
  KxDbObjectPointer<KxDbRadialDimension>(radius.objectId(), KxDb::kForWrite)->setChordPoint(radius.center());
  KxDbObjectPointer<KxDbDiametricDimension>(diameter.objectId(), KxDb::kForWrite)
      ->setChordPoint(diameter.farChordPoint());
  type({L"dimregen"});
  EXPECT_NEAR(radius.measurement(), 20, 1e-9);
  EXPECT_NEAR(diameter.measurement(), 40, 1e-9);
}

TEST_F(KeepingRelationsTest, TheDirectionOfARadius) {
  const auto& radius = drawn<KxDbRadialDimension>(
      {L"circle 40,40 20", L"dimradius 40,60 40,80", L"scale 60,40", L"", L"40,40 1.5"});
  expectPoint(radius.chordPoint(), {40, 70, 0});
  // The circle is picked at its right, but the text lies above it, and the text decides: the chord
  // point is expected on top.
  const auto& diameter = drawn<KxDbDiametricDimension>(
      {L"circle 40,40 20", L"dimdiameter 60,40 40,80", L"scale 60,40", L"", L"40,40 1.5"});
  expectPoint(diameter.chordPoint(), {40, 70, 0});
  expectPoint(diameter.farChordPoint(), {40, 10, 0});
}

TEST_F(KeepingRelationsTest, TheArcBetweenTwoLines) {
  const auto& angle =
      drawn<KxDb2LineAngularDimension>({L"line 20,20 60,20", L"", L"line 20,20 20,60", L"",
                                        L"dimangular 50,20 20,50 30,30", L"rotate 20,50", L"", L"20,20 45"});
  EXPECT_NEAR(angle.measurement(), 3 * std::numbers::pi / 4, 1e-9);
  // The arc point lay 10,10 from the vertex, halfway between 0 and 90 degrees. With the second
  // line at 135 degrees it keeps its distance and goes to the new half, 67.5 degrees.
  const double radius = std::hypot(10, 10), middle = 3 * std::numbers::pi / 8;
  expectPoint(angle.arcPoint(), {20 + radius * std::cos(middle), 20 + radius * std::sin(middle), 0});
}

// The near one of two places, though the far one has the nearer parameter.
TEST_F(KeepingRelationsTest, TheSideOfAnIntersection) {
  const auto& dimension =
      drawn<KxDbAlignedDimension>({L"circle 40,40 20", L"line 10,40 90,40", L"", L"dimaligned 0,0 5,0 3,3"});
  const KxDbObjectId circle = last<KxDbCircle>().objectId(), line = last<KxDbLine>().objectId();
  KxDbOsnapPointRef reference = snapTo(KxDbFullSubentPath({circle}), KxDb::kOsModeIntersec, {60, 40, 0});
  reference.setIntIdPath(KxDbFullSubentPath({line}));
  ASSERT_TRUE(attachPoint(dimension.objectId(), 0, reference));
  // The line goes from y = 40 over 42 to 38. The right crossing thereby jumps from angle 0.1 on
  // the circle to about 6.18, while the left one is at 3.24, nearer by number. The right one is at
  // x = 40 + sqrt(20 * 20 - 2 * 2).
  type({L"dimregen", L"move 80,40", L"", L"0,0 0,2", L"move previous", L"", L"0,0 0,-4"});
  expectPoint(dimension.xLine1Point(), {40 + std::sqrt(396), 38, 0});
}

// An ellipse has a centre, but no radius that could be measured.
TEST_F(KeepingRelationsTest, ARadiusWhoseCircleIsDistorted) {
  const auto& dimension = drawn<KxDbRadialDimension>(
      {L"circle 40,40 20", L"block", L"wheel", L"0,0 all", L"", L"dimradius 40,60 40,80"});
  KxDbObjectPointer<KxDbBlockReference>(last<KxDbBlockReference>().objectId(), KxDb::kForWrite)
      ->setScaleFactors({1, 0.5, 1});
  type({L"dimregen", L"dimregen"});
  // Mask 2 stands for the centre alone. The chord point is let go and keeps its 20 above the
  // centre, though the top of the ellipse is at y = 30.
  EXPECT_EQ(following(dimension), 2);
  expectPoint(dimension.center(), {40, 20, 0});
  expectPoint(dimension.chordPoint(), {40, 40, 0});
}

TEST_F(KeepingRelationsTest, TheFreeLinesOfAMultileader) {
  const auto& leader = drawn<KxDbMLeader>({L"line 20,20 60,20", L"", L"mleader 60,20 30,50", L"", L"80,80",
                                           L"note", L"move 40,20", L"", L"0,0 5,0"});
  KxGePoint3d tips[2];
  for (int line = 0; line < 2; ++line) leader.getFirstVertex(line, tips[line]);
  expectPoint(tips[0], {65, 20, 0});
  expectPoint(tips[1], {30, 50, 0});
}

}  // namespace
