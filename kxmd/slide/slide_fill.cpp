/*
 * Splits a filled outline into pieces of at most kMostFillPoints points. splitFill passes small
 * outlines through and sends larger ones to splitLarge, which makes them counter-clockwise and
 * lets an EarCutter take triangles off until the rest is small enough. At the end each piece is
 * turned so that it closes on a point above y = 0, and pieces without such a point are dropped.
 */
#include "slide/slide_fill.h"

#include <algorithm>
#include <map>

#include "slide/slide_format.h"

namespace {

// Twice the area of the triangle, above 0 when it runs counter-clockwise.
double turn(const POINT& a, const POINT& b, const POINT& c) {
  // The subtraction is done in doubles, so coordinates far apart can't overflow a LONG.
  const double abX = double(b.x) - a.x, abY = double(b.y) - a.y;
  return abX * (double(c.y) - a.y) - abY * (double(c.x) - a.x);
}

// Adds the signed triangles of a fan around the first point; in a concave outline the surplus
// parts cancel out. No area counts as clockwise.
bool isCounterClockwise(const SlideOutline& outline) {
  double area = 0;
  for (std::size_t i = 2; i < outline.size(); ++i) area += turn(outline[0], outline[i - 1], outline[i]);
  return area > 0;
}

// A counter-clockwise outline that loses its corners one by one.
class EarCutter {
 public:
  explicit EarCutter(const SlideOutline& outline) : size_(outline.size()) {
    for (std::size_t i = 0; i < size_; ++i)
      corners_.push_back({outline[i], (i + size_ - 1) % size_, (i + 1) % size_});
    // This needs a second loop, because turnAt reads both neighbours. Straight corners count as
    // dents too.
    for (std::size_t i = 0; i < size_; ++i)
      if (turnAt(i) <= 0) dents_.emplace(outline[i].x, i);
  }

  std::size_t size() const { return size_; }
  SlideOutline rest() const {
    SlideOutline outline;
    for (std::size_t i = at_; outline.size() < size_; i = corners_[i].after)
      outline.push_back(corners_[i].at);
    return outline;
  }

  // Takes the next corner off that covers no other part of the outline; false when there is none.
  bool cut(std::vector<SlideOutline>& ears) {
    // The search goes on from where the last cut ended and gives up after one full round.
    for (std::size_t tried = 0; tried < size_; ++tried, at_ = corners_[at_].after) {
      const double area = turnAt(at_);
      const auto [corner, before, after] = corners_[at_];
      const SlideOutline ear{corners_[before].at, corner, corners_[after].at};
      // A dent is passed over. A corner of no area is removed without a piece, as nothing of the
      // fill is lost with it.
      if (area < 0 || (area > 0 && !isFree(ear))) continue;
      if (area > 0) ears.push_back(ear);
      remove(at_);
      at_ = after;
      return true;
    }
    return false;
  }

 private:
  struct Corner {
    POINT at;
    std::size_t before;
    std::size_t after;
  };
  using Dents = std::multimap<LONG, std::size_t>;

  double turnAt(std::size_t i) const {
    const Corner& corner = corners_[i];
    return turn(corners_[corner.before].at, corner.at, corners_[corner.after].at);
  }

  // Only the links change, so the indexes held in dents_ stay valid. The two neighbours are the
  // only corners whose angle changes, and they may stop being dents.
  void remove(std::size_t i) {
    const Corner corner = corners_[i];
    forgetDent(i);
    corners_[corner.before].after = corner.after;
    corners_[corner.after].before = corner.before;
    --size_;
    for (const std::size_t beside : {corner.before, corner.after})
      if (turnAt(beside) > 0) forgetDent(beside);
  }

  // Several dents can share one x, so the index decides; a corner that is no dent is left alone.
  void forgetDent(std::size_t i) {
    const auto [first, last] = dents_.equal_range(corners_[i].at.x);
    const auto dent = std::find_if(first, last, [&](const auto& other) { return other.second == i; });
    if (dent != last) dents_.erase(dent);
  }

  // Whatever reaches into a corner has a dent in it.
  bool isFree(const SlideOutline& ear) const {
    const POINT &a = ear[0], &b = ear[1], &c = ear[2];
    const auto [left, right] = std::minmax({a.x, b.x, c.x});
    return std::none_of(dents_.lower_bound(left), dents_.upper_bound(right), [&](const auto& dent) {
      const POINT& p = corners_[dent.second].at;
      // Points on an edge count as inside, but not those equal to a corner, since the ear's own
      // neighbours may be dents.
      return turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0 && p != a && p != b && p != c;
    });
  }

  std::vector<Corner> corners_;
  Dents dents_;  // by their x, the corners that don't stand out
  std::size_t size_;
  std::size_t at_ = 0;
};

void splitLarge(SlideOutline outline, std::vector<SlideOutline>& pieces) {
  outline.erase(std::unique(outline.begin(), outline.end()), outline.end());
  if (!isCounterClockwise(outline)) std::reverse(outline.begin(), outline.end());
  EarCutter cutter(outline);
  while (cutter.size() > slide::kMostFillPoints) {
    if (cutter.cut(pieces)) continue;
    // The outline crosses itself.
    outline = cutter.rest();
    // No corner could be cut, so the rest is fanned out from its first point: 12 points give 10
    // triangles.
    for (std::size_t i = 2; i < outline.size(); ++i)
      pieces.push_back({outline[0], outline[i - 1], outline[i]});
    return;
  }
  pieces.push_back(cutter.rest());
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
    // With y values 0, 5, 0 the third point moves to the front, and the one with 5 ends up last.
    std::rotate(piece.begin(), above.base(), piece.end());
    return false;
  });
  return pieces;
}
