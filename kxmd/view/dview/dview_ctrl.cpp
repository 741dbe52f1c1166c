/*
 * Draws a ruler with a marker near the upper edge of a viewport and turns the cursor's place into
 * a factor. setPoint() stores the place as a value from -0.5 to 1.5; factor() and drawMarker()
 * both read that value, so the number and the picture agree. Ruler works out its measures afresh
 * for each drawing from the corners of the viewport.
 */
#include "view/dview/dview_ctrl.h"

#include <algorithm>
#include <numbers>
#include <vector>

#include "kxgi/draw.h"

namespace {

constexpr std::uint16_t kFrame = 2, kScale = 1, kMarker = 7;  // colours
constexpr double kLength = 0.8;                               // of the ruler to both sides of the middle

// In units of the ruler, relative to a point just below a mark; y is negative because the labels
// hang down from there.
struct Stroke {
  KxGePoint2d from;
  KxGePoint2d to;
};
// The x behind each number.
const std::vector<Stroke> kTimes{{{0.5, -2}, {1, -3}}, {{1, -2}, {0.5, -3}}};
// The labels 0, 1, 4, 9 and 16. They must keep the order of kMarks in factor(), as the two are
// matched by position alone.
const std::vector<Stroke> kNumbers[] = {
    {{{-1.3, -1}, {-0.5, -1}}, {{-0.5, -1}, {-0.5, -3}}, {{-0.5, -3}, {-1.3, -3}}, {{-1.3, -3}, {-1.3, -1}}},
    {{{-1.1, -1.25}, {-0.9, -1}}, {{-0.9, -1}, {-0.9, -3}}, {{-0.7, -3}, {-1.1, -3}}},
    {{{-0.9, -1}, {-0.9, -3}}, {{-1.3, -1}, {-1.3, -2}}, {{-0.5, -2}, {-1.3, -2}}},
    {{{-1.3, -1}, {-0.5, -1}}, {{-0.5, -1}, {-0.5, -3}}, {{-0.5, -2}, {-1.3, -2}}, {{-1.3, -2}, {-1.3, -1}}},
    {{{-2, -1.25}, {-1.8, -1}},
     {{-1.8, -1}, {-1.8, -3}},
     {{-1.6, -3}, {-2, -3}},
     {{-1.3, -1}, {-0.5, -1}},
     {{-1.3, -1}, {-1.3, -3}},
     {{-1.3, -2}, {-0.5, -2}},
     {{-1.3, -3}, {-0.5, -3}},
     {{-0.5, -2}, {-0.5, -3}}}};

// Draws the parts of the ruler in a viewport, in its eye coordinates.
class Ruler {
 public:
  explicit Ruler(KxGiViewportDraw& draw) : draw_(draw) {
    KxGePoint2d low, high;
    draw.getViewportCorners(low, high);
    // For corners (-8, -5) and (8, 5) half the height is 5 and the middle 0. That gives half_ 6.4,
    // unit_ 0.1, top_ 4.75 and bottom_ 4.15, so the ruler is 6 units high.
    const double halfHeight = (high.y - low.y) / 2, middle = low.y + halfHeight;
    centre_ = (low.x + high.x) / 2;
    half_ = kLength * (high.x - low.x) / 2;
    unit_ = 0.02 * halfHeight;
    top_ = middle + 0.95 * halfHeight;
    bottom_ = middle + 0.83 * halfHeight;
  }

  void drawFrame() const {
    // The short sides stand 2 units beyond the end marks, and quarter circles with that radius
    // join them to the long edges.
    const double left = centre_ - half_, right = centre_ + half_, corner = 2 * unit_;
    line({{left, top_}, {right, top_}});
    line({{left, bottom_}, {right, bottom_}});
    for (const double side : {left - corner, right + corner})
      line({{side, top_ - corner}, {side, bottom_ + corner}});
    drawArc({left, top_ - corner}, 1);
    drawArc({right, top_ - corner}, 0);
    drawArc({left, bottom_ + corner}, 2);
    drawArc({right, bottom_ + corner}, 3);
  }

  void drawScale() const {
    for (int i = 0; i < 5; ++i) {
      // Five marks at distances of half_ / 2, from centre_ - half_ for i = 0 to centre_ + half_
      // for i = 4.
      const double x = centre_ + (i - 2) * half_ / 2;
      const KxGePoint2d anchor{x, top_ - unit_};
      // The end marks have labels but no ticks.
      if (i > 0 && i < 4) {
        line({{x, top_}, anchor});
        line({{x, bottom_}, {x, bottom_ + unit_}});
      }
      drawStrokes(anchor, kTimes);
      drawStrokes(anchor, kNumbers[i]);
    }
  }

  // A bracket from the 1x mark, with a needle at the value.
  void drawMarker(double value) const {
    // A value of -0.5 puts x on the first mark, 0 on the second, where the bracket has no width,
    // and 1.5 on the last. The limits in setPoint() are what keep the needle on the ruler.
    const double from = centre_ - half_ / 2, x = from + value * half_;
    const double high = top_ - unit_, low = bottom_ + unit_, side = 2 * unit_, tip = top_ - 3 * unit_;
    // One unbroken line: from the needle's upper end round the bracket to its lower end, up the
    // left side of the needle and down the right.
    line({{x, high},
          {from, high},
          {from, low},
          {x, low},
          {x - side, tip},
          {x, high},
          {x + side, tip},
          {x, low}});
  }

 private:
  void line(const std::vector<KxGePoint2d>& points) const {
    std::vector<KxGePoint3d> eye;
    for (const KxGePoint2d& point : points) eye.push_back({point.x, point.y, 0});
    draw_.geometry().polylineEye(static_cast<int>(eye.size()), eye.data());
  }

  void drawStrokes(const KxGePoint2d& anchor, const std::vector<Stroke>& strokes) const {
    const auto at = [&](const KxGePoint2d& p) {
      return KxGePoint2d{anchor.x + p.x * unit_, anchor.y + p.y * unit_};
    };
    for (const Stroke& stroke : strokes) line({at(stroke.from), at(stroke.to)});
  }

  // The quarters of a circle are counted from the upper right one, against the clock.
  void drawArc(const KxGePoint2d& centre, int quarter) const {
    constexpr int kSamples = 16;
    std::vector<KxGePoint2d> points;
    for (int i = 0; i < kSamples; ++i) {
      // Dividing by one less than the number of samples makes the last point fall on the end of
      // the quarter, so that the arc meets the straight edge.
      const double angle = (quarter + static_cast<double>(i) / (kSamples - 1)) * std::numbers::pi / 2;
      points.push_back({centre.x + 2 * unit_ * std::cos(angle), centre.y + 2 * unit_ * std::sin(angle)});
    }
    line(points);
  }

  KxGiViewportDraw& draw_;
  double centre_, half_, unit_, top_, bottom_;
};

}  // namespace

void CKxDviewCtrl::setPoint(const KxGePoint3d& point) {
  const KxGePoint3d inField = view_.projectionMatrix() * (view_.viewingMatrix() * point);
  // The ruler ends at -0.8 and 0.8 of the field: -0.8 gives -0.5, the middle gives 0.5 and 0.8
  // gives 1.5. A cursor further out stays at the end.
  value_ = std::clamp(0.5 + inField.x / kLength, -0.5, 1.5);
}

// Straight between the marks, which stand at equal distances.
double CKxDviewCtrl::factor() const {
  constexpr double kMarks[] = {0, 1, 4, 9, 16};
  // From 0 to 4, with a whole number on each mark. A value of 0.75 gives 2.5, halfway between 4
  // and 9, so the factor is 6.5.
  const double place = (value_ + 0.5) * 2;
  // At the right end the place is 4; held at 3, it still has a mark after it and yields 16.
  const int mark = std::min(static_cast<int>(place), 3);
  return kMarks[mark] + (kMarks[mark + 1] - kMarks[mark]) * (place - mark);
}

unsigned CKxDviewCtrl::subSetAttributes(KxGiSubEntityTraits*) { return 1; }
// False asks for subViewportDraw(), since the ruler depends on the size of each viewport.
bool CKxDviewCtrl::subWorldDraw(KxGiWorldDraw*) { return false; }

void CKxDviewCtrl::subViewportDraw(KxGiViewportDraw* draw) {
  KxGiSubEntityTraits& traits = draw->subEntityTraits();
  const Ruler ruler(*draw);
  traits.setFillType(kKxGiFillNever);
  traits.setColor(kFrame);
  ruler.drawFrame();
  traits.setColor(kScale);
  ruler.drawScale();
  traits.setColor(kMarker);
  ruler.drawMarker(value_);
}
