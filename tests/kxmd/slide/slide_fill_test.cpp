/*
 * Writes slides with filled outlines and reads them back, to check that the fills come out whole.
 * Small generators make the polygons, slideBytes and readSlide carry them through a slide file in
 * memory, and the result is compared by area, because one fill may return as several records.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "tests/kxmd/slide/slide_streams.h"

namespace {

using Points = KxArray<POINT>;

// Adds the cross products of neighbouring corners, the modulo pairing the last with the first. The
// absolute value drops the direction of the outline: a square of side 2 sums to 8 and gives 4.
double area(const Points& outline) {
  double twice = 0;
  for (int i = 0; i < outline.length(); ++i) {
    const POINT &a = outline[i], &b = outline[(i + 1) % outline.length()];
    twice += double(a.x) * b.y - double(b.x) * a.y;
  }
  return std::abs(twice) / 2;
}

Points round(int count, double radius, double dent = 0) {
  Points points;
  for (int i = 0; i < count; ++i) {
    const double angle = 2 * std::numbers::pi * i / count, r = radius * (i % 2 ? 1 - dent : 1);
    points.append(POINT{int(500 + r * std::cos(angle)), int(500 + r * std::sin(angle))});
  }
  return points;
}

Points comb(int teeth) {
  Points points = {{0, 0}};
  for (int i = 0; i < teeth; ++i)
    points.append(Points{{i * 10, 0}, {i * 10, 90}, {i * 10 + 5, 90}, {i * 10 + 5, 1}});
  return points.append(Points{{teeth * 10, 1}, {teeth * 10, 0}});
}

// Its hole is joined to the outside by a cut that both ways run along.
Points ring() {
  Points points = round(30, 400), hole = round(24, 200);
  points.append(points[0]);
  points.append(hole[0]);
  // The hole runs against the circle, so its area is taken off, and the edge from its end to the
  // first corner goes back along the cut.
  for (int i = hole.length() - 1; i >= 0; --i) points.append(hole[i]);
  return points;
}

Points reversed(Points points) {
  std::reverse(points.begin(), points.end());
  return points;
}

TEST(SlideFill, OfAnySizeReadsBackAsTheSameArea) {
  for (const Points& outline : {round(9, 300), round(10, 300), reversed(round(100, 400)), round(64, 450, 0.7),
                                comb(12), reversed(comb(3)), ring(), reversed(ring())}) {
    SCOPED_TRACE(testing::Message() << outline.length() << " points");
    // What follows the fill shows that the reader has kept its place.
    const SlideRecord after{SlideKind::Vector, 1, {{1, 2}, {3, 4}}};
    const ReadSlide slide = readSlide(slideBytes(1000, 1000, {{SlideKind::Fill, 5, outline}, after}));
    ASSERT_TRUE(slide.whole);
    double read = 0;
    for (const SlideRecord& record : slide.records) {
      if (record == after) continue;
      EXPECT_EQ(record.kind, SlideKind::Fill);
      EXPECT_EQ(record.colour, 5);
      read += area(record.points);
    }
    EXPECT_DOUBLE_EQ(read, area(outline));
    EXPECT_EQ(slide.records.last(), after);
  }
}

TEST(SlideFill, ThatCrossesItselfIsStillReadable) {
  Points star;
  // Steps of 5 among 11 corners visit 0, 5, 10, 4 and so on, each once, and their chords cross.
  for (int i = 0; i < 11; ++i) star.append(round(11, 400)[i * 5 % 11]);
  const ReadSlide slide = readSlide(slideBytes(1000, 1000, {{SlideKind::Fill, 5, star}}));
  EXPECT_TRUE(slide.whole);
  EXPECT_GT(slide.records.length(), 1);
}

TEST(SlideFill, WithoutHeightAtTheBottomIsLeftOut) {
  const ReadSlide slide = readSlide(slideBytes(9, 9, {{SlideKind::Fill, 5, {{0, 0}, {4, 0}, {8, 0}}}}));
  EXPECT_TRUE(slide.whole);
  EXPECT_TRUE(slide.records.isEmpty());
}

}  // namespace
