/*
 * Cuts the elements of a picture down to what lies inside an outline, and merges pictures. The
 * outline is turned once into slightly widened grid paths; then each element goes from world to
 * device coordinates, onto the same integer grid, through Clipper's intersection and back into the
 * world. An element can vanish or fall into several parts, which keep the order of their elements.
 */
#include <polyclipping/clipper.hpp>

#include <algorithm>
#include <cmath>

#include "host/kxgi/entity_boxes.h"
#include "host/kxgi/picture.h"

namespace {

// Far more than any screen has, and little enough for exact arithmetic.
constexpr double kPerPixel = 1 << 16, kMost = 1e15;

ClipperLib::IntPoint toGrid(const KxGePoint3d& pixel) {
  const auto number = [](double value) {
    // Ahead of the clamp, since std::clamp hands NaN through and casting that to an integer is
    // undefined.
    if (std::isnan(value)) return ClipperLib::cInt{0};
    // Pixel 1.5 becomes 98304. Infinities end at the limit, so the cast stays in range.
    return static_cast<ClipperLib::cInt>(std::clamp(value * kPerPixel, -kMost, kMost));
  };
  return {number(pixel.x), number(pixel.y)};
}

class Cutter {
 public:
  Cutter(const std::vector<KxGePoint3d>& outline, const KxGeMatrix3d& toDevice)
      : toDevice_(toDevice), toWorld_(toDevice.inverse()) {
    ClipperLib::Path path;
    std::transform(outline.begin(), outline.end(), std::back_inserter(path), toGrid);
    outline_ = withBorder(path);
    bounds_ = boundsOf(outline_);
  }

  void cut(const Picture::Element& element, std::vector<Picture::Element>& parts) const {
    using Shape = Picture::Element;
    ClipperLib::Path path;
    for (const KxGePoint3d& point : element.points) path.push_back(toGrid(toDevice_ * point));
    // Also ends it for an element without points, whose box is empty; path.front() below needs at
    // least one point.
    if (!bounds_.touches(boundsOf({path}))) return;
    // Clipper drops paths without length, so an element that falls on one grid spot is tested by
    // itself and kept whole.
    const bool isDot =
        std::all_of(path.begin(), path.end(), [&](const auto& point) { return point == path.front(); });
    if (isDot && isIn(path.front())) parts.push_back(element);
    if (isDot) return;
    const bool isArea =
        (element.shape == Shape::Area || element.shape == Shape::Character) && !isSeenFromEdge(path);
    // Outlines and flat areas are clipped as open paths, so their last side must be spelled out.
    // The pieces need not close again and leave as Line.
    if (element.shape != Shape::Line && !isArea) path.push_back(path.front());
    for (const ClipperLib::Path& part : within(path, isArea))
      parts.push_back({element.color, isArea ? element.shape : Shape::Line, inWorld(part)});
  }

 private:
  // Nowhere wider than the grid.
  static bool isSeenFromEdge(const ClipperLib::Path& area) {
    const auto way = [&](const ClipperLib::IntPoint& to) {
      return KxGeVector3d{static_cast<double>(to.X - area.front().X),
                          static_cast<double>(to.Y - area.front().Y), 0};
    };
    KxGeVector3d farthest;
    for (const ClipperLib::IntPoint& point : area)
      if (way(point).length() > farthest.length()) farthest = way(point);
    // The cross product is a point's distance from the line to the farthest point, times that
    // line's length, so one grid unit is allowed. With the farthest at (100, 0), (50, 1) gives 100
    // and passes, (50, 2) gives 200 and fails.
    return std::all_of(area.begin(), area.end(), [&](const ClipperLib::IntPoint& point) {
      return farthest.crossProduct(way(point)).length() <= farthest.length();
    });
  }
  // What lies on the outline is inside, although rounding may have put it beside it.
  static ClipperLib::Paths withBorder(const ClipperLib::Path& outline) {
    constexpr double kBorder = 2;  // of the grid
    ClipperLib::Paths simple, wider;
    ClipperLib::SimplifyPolygon(outline, simple);
    ClipperLib::ClipperOffset offset;
    offset.AddPaths(simple, ClipperLib::jtMiter, ClipperLib::etClosedPolygon);
    offset.Execute(wider, kBorder);
    return wider;
  }
  static Box boundsOf(const ClipperLib::Paths& paths) {
    Box bounds;
    for (const ClipperLib::Path& path : paths)
      for (const ClipperLib::IntPoint& point : path)
        bounds.add(KxGePoint3d{static_cast<double>(point.X), static_cast<double>(point.Y), 0});
    return bounds;
  }
  // An outline that crosses itself has holes.
  bool isIn(const ClipperLib::IntPoint& point) const {
    // Every path around the point flips the answer: inside the outer path alone it is in, in a
    // hole it flips twice and is out. A point on a path counts as within it.
    bool isInside = false;
    for (const ClipperLib::Path& path : outline_)
      if (ClipperLib::PointInPolygon(point, path) != 0) isInside = !isInside;
    return isInside;
  }

  ClipperLib::Paths within(const ClipperLib::Path& path, bool isArea) const {
    ClipperLib::Clipper clipper;
    clipper.AddPath(path, ClipperLib::ptSubject, isArea);
    clipper.AddPaths(outline_, ClipperLib::ptClip, true);
    // Clipper refuses open subject paths when the result is a plain path list, so a tree takes it
    // for both kinds.
    ClipperLib::PolyTree tree;
    clipper.Execute(ClipperLib::ctIntersection, tree);
    ClipperLib::Paths parts;
    if (isArea)
      ClipperLib::ClosedPathsFromPolyTree(tree, parts);
    else
      ClipperLib::OpenPathsFromPolyTree(tree, parts);
    return parts;
  }

  std::vector<KxGePoint3d> inWorld(const ClipperLib::Path& part) const {
    std::vector<KxGePoint3d> points;
    for (const ClipperLib::IntPoint& point : part)
      points.push_back(toWorld_ * KxGePoint3d{static_cast<double>(point.X) / kPerPixel,
                                              static_cast<double>(point.Y) / kPerPixel, 0});
    return points;
  }

  const KxGeMatrix3d toDevice_, toWorld_;
  ClipperLib::Paths outline_;
  Box bounds_;
};

}  // namespace

void Picture::cutAlong(const std::vector<KxGePoint3d>& outline, const KxGeMatrix3d& worldToOutline) {
  const Cutter cutter(outline, worldToOutline);
  std::vector<Element> left;
  for (const Element& element : elements_) cutter.cut(element, left);
  elements_ = std::move(left);
}

void Picture::add(const Picture& other, const KxGeMatrix3d& toWorld) {
  for (Element element : other.elements_) {
    for (KxGePoint3d& point : element.points) point = toWorld * point;
    elements_.push_back(std::move(element));
  }
  for (Text text : other.texts_) {
    // Right and up are directions, so their end points are moved and the new start taken off,
    // which cancels any shift. The old start is needed until both are done.
    const KxGePoint3d start = toWorld * text.start;
    text.right = toWorld * (text.start + text.right) - start;
    text.up = toWorld * (text.start + text.up) - start;
    text.start = start;
    texts_.push_back(std::move(text));
  }
}

void Picture::add(const Picture& other) {
  elements_.insert(elements_.end(), other.elements_.begin(), other.elements_.end());
  texts_.insert(texts_.end(), other.texts_.begin(), other.texts_.end());
}
