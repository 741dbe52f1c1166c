#include "slide/slide_fill.h"

#include <algorithm>

#include "slide/slide_format.h"

namespace {

// Twice the area of the triangle, above 0 when it runs counter-clockwise.
double turn(const POINT& a, const POINT& b, const POINT& c) {
  const double abX = double(b.x) - a.x, abY = double(b.y) - a.y;
  return abX * (double(c.y) - a.y) - abY * (double(c.x) - a.x);
}

bool isCounterClockwise(const SlideOutline& outline) {
  double area = 0;
  for (std::size_t i = 2; i < outline.size(); ++i) area += turn(outline[0], outline[i - 1], outline[i]);
  return area > 0;
}

// A counter-clockwise outline that loses its corners one by one.
class EarCutter {
 public:
  explicit EarCutter(SlideOutline& outline) : outline_(outline) {}

  // Takes the next corner off that covers no other part of the outline; false when there is none.
  bool cut(std::vector<SlideOutline>& ears) {
    for (std::size_t tried = 0; tried < outline_.size(); ++tried, ++at_) {
      at_ %= outline_.size();
      const POINT before = outline_[(at_ + outline_.size() - 1) % outline_.size()];
      const POINT corner = outline_[at_];
      const POINT after = outline_[(at_ + 1) % outline_.size()];
      const double area = turn(before, corner, after);
      if (area < 0 || (area > 0 && !isFree(before, corner, after))) continue;
      if (area > 0) ears.push_back({before, corner, after});
      outline_.erase(outline_.begin() + static_cast<std::ptrdiff_t>(at_));
      return true;
    }
    return false;
  }

 private:
  bool isFree(const POINT& a, const POINT& b, const POINT& c) const {
    return std::none_of(outline_.begin(), outline_.end(), [&](const POINT& p) {
      return turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0 && p != a && p != b && p != c;
    });
  }

  SlideOutline& outline_;
  std::size_t at_ = 0;
};

void splitLarge(SlideOutline outline, std::vector<SlideOutline>& pieces) {
  outline.erase(std::unique(outline.begin(), outline.end()), outline.end());
  if (!isCounterClockwise(outline)) std::reverse(outline.begin(), outline.end());
  EarCutter cutter(outline);
  while (outline.size() > slide::kMostFillPoints) {
    if (cutter.cut(pieces)) continue;
    // The outline crosses itself.
    for (std::size_t i = 2; i < outline.size(); ++i)
      pieces.push_back({outline[0], outline[i - 1], outline[i]});
    return;
  }
  pieces.push_back(std::move(outline));
}

}  // namespace

std::vector<SlideOutline> splitFill(const KxArray<POINT>& points) {
  SlideOutline outline(points.begin(), points.end());
  std::vector<SlideOutline> pieces;
  if (outline.size() > slide::kMostFillPoints)
    splitLarge(std::move(outline), pieces);
  else
    pieces.push_back(std::move(outline));
  std::erase_if(pieces, [](SlideOutline& piece) {
    const auto above = std::find_if(piece.rbegin(), piece.rend(), [](const POINT& p) { return p.y > 0; });
    if (above == piece.rend()) return true;
    std::rotate(piece.begin(), above.base(), piece.end());
    return false;
  });
  return pieces;
}
