#include <polyclipping/clipper.hpp>

#include <algorithm>
#include <cmath>

#include "host/kxgi/picture.h"

namespace {

// Far more than any screen has, and little enough for exact arithmetic.
constexpr double kPerPixel = 1 << 16, kMost = 1e15;

ClipperLib::IntPoint toGrid(const KxGePoint3d& pixel) {
  const auto number = [](double value) {
    if (std::isnan(value)) return ClipperLib::cInt{0};
    return static_cast<ClipperLib::cInt>(std::clamp(value * kPerPixel, -kMost, kMost));
  };
  return {number(pixel.x), number(pixel.y)};
}

class Cutter {
 public:
  Cutter(const std::vector<KxGePoint3d>& outline, const KxGeMatrix3d& toDevice)
      : toDevice_(toDevice), toWorld_(toDevice.inverse()) {
    std::transform(outline.begin(), outline.end(), std::back_inserter(outline_), toGrid);
  }

  void cut(const Picture::Element& element, std::vector<Picture::Element>& parts) const {
    using Shape = Picture::Element;
    ClipperLib::Path path;
    for (const KxGePoint3d& point : element.points) path.push_back(toGrid(toDevice_ * point));
    const bool isWhole =
        std::all_of(path.begin(), path.end(), [&](const auto& point) { return isIn(point); });
    if (path.size() == 1 && isWhole) parts.push_back(element);
    if (path.size() == 1) return;
    const bool isArea = element.shape == Shape::Area || element.shape == Shape::Character;
    if (element.shape == Shape::Outline) path.push_back(path.front());
    for (const ClipperLib::Path& part : within(path, isArea))
      parts.push_back({element.color, isArea ? element.shape : Shape::Line, inWorld(part)});
  }

 private:
  bool isIn(const ClipperLib::IntPoint& point) const {
    return ClipperLib::PointInPolygon(point, outline_) != 0;
  }

  ClipperLib::Paths within(const ClipperLib::Path& path, bool isArea) const {
    ClipperLib::Clipper clipper;
    clipper.AddPath(path, ClipperLib::ptSubject, isArea);
    clipper.AddPath(outline_, ClipperLib::ptClip, true);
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
  ClipperLib::Path outline_;
};

}  // namespace

void Picture::cutAlong(const std::vector<KxGePoint3d>& outline) {
  const Cutter cutter(outline, worldToDevice_);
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
