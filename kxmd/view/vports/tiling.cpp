#include "view/vports/tiling.h"

namespace {

constexpr double kSmallestHalf = 0.12;

// The lines along which one direction is divided.
struct Lines {
  double low, high, gap;

  double beforeMiddle() const { return low + (high - low) / 2 - gap / 2; }
  double afterMiddle() const { return low + (high - low) / 2 + gap / 2; }
  // Of three equal bands, from 0 to 2.
  double band() const { return (high - low - 2 * gap) / 3; }
  double bandStart(int i) const { return low + i * (band() + gap); }
  double bandEnd(int i) const { return i == 2 ? high : bandStart(i) + band(); }
};

struct Division {
  Division(const VportsRectangle& area, double wantedGap)
      : width(area.upperRight.x - area.lowerLeft.x),
        height(area.upperRight.y - area.lowerLeft.y),
        gap(width > 2 * wantedGap && height > 2 * wantedGap ? wantedGap : 0),
        x{area.lowerLeft.x, area.upperRight.x, gap},
        y{area.lowerLeft.y, area.upperRight.y, gap} {}

  bool isTooSmall() const { return width / 2 < kSmallestHalf || height / 2 < kSmallestHalf; }

  VportsRectangle left() const { return {{x.low, y.low}, {x.beforeMiddle(), y.high}}; }
  VportsRectangle right() const { return {{x.afterMiddle(), y.low}, {x.high, y.high}}; }
  VportsRectangle lower() const { return {{x.low, y.low}, {x.high, y.beforeMiddle()}}; }
  VportsRectangle upper() const { return {{x.low, y.afterMiddle()}, {x.high, y.high}}; }
  VportsRectangle lowerLeft() const { return {{x.low, y.low}, {x.beforeMiddle(), y.beforeMiddle()}}; }
  VportsRectangle lowerRight() const { return {{x.afterMiddle(), y.low}, {x.high, y.beforeMiddle()}}; }
  VportsRectangle upperLeft() const { return {{x.low, y.afterMiddle()}, {x.beforeMiddle(), y.high}}; }
  VportsRectangle upperRight() const { return {{x.afterMiddle(), y.afterMiddle()}, {x.high, y.high}}; }
  VportsRectangle row(int i) const { return {{x.low, y.bandStart(i)}, {x.high, y.bandEnd(i)}}; }
  VportsRectangle column(int i) const { return {{x.bandStart(i), y.low}, {x.bandEnd(i), y.high}}; }

  double width, height, gap;
  Lines x, y;
};

template <std::size_t Count>
void set(VportsRectangle (&tiles)[Count], const VportsRectangle (&values)[Count]) {
  std::copy(values, values + Count, tiles);
}

}  // namespace

bool splitTwo(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[2]) {
  const Division d(area, gap);
  if (d.isTooSmall()) return false;
  if (arrangement == 0) set(tiles, {d.lower(), d.upper()});
  if (arrangement == 1) set(tiles, {d.left(), d.right()});
  return true;
}

bool tileThree(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[3]) {
  const Division d(area, gap);
  if (d.isTooSmall()) return false;
  if (arrangement == 0) set(tiles, {d.row(0), d.row(1), d.row(2)});
  if (arrangement == 1) set(tiles, {d.column(0), d.column(1), d.column(2)});
  if (arrangement == 2) set(tiles, {d.lowerLeft(), d.lowerRight(), d.upper()});
  if (arrangement == 3) set(tiles, {d.upperRight(), d.upperLeft(), d.lower()});
  if (arrangement == 4) set(tiles, {d.upperRight(), d.lowerRight(), d.left()});
  if (arrangement == 5) set(tiles, {d.upperLeft(), d.lowerLeft(), d.right()});
  return true;
}

bool tileFour(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[4]) {
  const Division d(area, gap);
  if (d.isTooSmall()) return false;
  if (arrangement == 0) set(tiles, {d.upperRight(), d.upperLeft(), d.lowerLeft(), d.lowerRight()});
  if (arrangement != 1 && arrangement != 2) return true;
  // One large viewport beside three small ones that have no gap.
  const bool isLargeLeft = arrangement == 1;
  const Division touching(area, 0);
  const double border = area.lowerLeft.x + d.width * (isLargeLeft ? 0.75 : 0.25);
  VportsRectangle large = area, small[3] = {touching.row(0), touching.row(1), touching.row(2)};
  (isLargeLeft ? large.upperRight : large.lowerLeft).x = border;
  for (VportsRectangle& tile : small) (isLargeLeft ? tile.lowerLeft : tile.upperRight).x = border;
  if (isLargeLeft)
    set(tiles, {small[0], large, small[1], small[2]});
  else
    set(tiles, {small[1], large, small[0], small[2]});
  return true;
}

KxArray<VportsRectangle> divideArea(const VportsRectangle& area, int tileCount, int arrangement, double gap) {
  VportsRectangle two[2], three[3], four[4];
  if (tileCount == 1) return {area};
  if (tileCount == 2 && splitTwo(area, arrangement, gap, two)) return {two[0], two[1]};
  if (tileCount == 3 && tileThree(area, arrangement, gap, three)) return {three[0], three[1], three[2]};
  if (tileCount == 4 && tileFour(area, arrangement, gap, four)) return {four[0], four[1], four[2], four[3]};
  return KxArray<VportsRectangle>();
}

std::optional<VportsRectangle> joinedRectangle(const VportsRectangle& dominant, const VportsRectangle& other,
                                               double tolerance) {
  const auto isSame = [&](double ax, double ay, double bx, double by) {
    return std::hypot(ax - bx, ay - by) < tolerance;
  };
  const auto& [low1, high1] = dominant;
  const auto& [low2, high2] = other;
  if (isSame(low1.x, low1.y, high2.x, low2.y) && isSame(low1.x, high1.y, high2.x, high2.y))
    return VportsRectangle{low2, high1};
  if (isSame(low1.x, high1.y, low2.x, low2.y) && isSame(high1.x, high1.y, high2.x, low2.y))
    return VportsRectangle{low1, high2};
  if (isSame(high1.x, high1.y, low2.x, high2.y) && isSame(high1.x, low1.y, low2.x, low2.y))
    return VportsRectangle{low1, high2};
  if (isSame(high1.x, low1.y, high2.x, high2.y) && isSame(low1.x, low1.y, low2.x, high2.y))
    return VportsRectangle{low2, high1};
  return std::nullopt;
}
