#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "kxgs/view.h"
#include "tests/support/random_numbers.h"

struct Place {
  double x, y;

  double distanceTo(const Place& other) const { return std::hypot(x - other.x, y - other.y); }
  double distanceTo(const Place& from, const Place& to) const {
    const double across = to.x - from.x, down = to.y - from.y, square = across * across + down * down;
    const double part =
        square > 0 ? std::clamp(((x - from.x) * across + (y - from.y) * down) / square, 0.0, 1.0) : 0;
    return distanceTo({from.x + across * part, from.y + down * part});
  }
};

// A camera as a schoolbook has it, in a window of 1200 x 800 pixels.
struct PlainCamera {
  static constexpr double kNear = 0.001;  // what is nearer isn't seen

  KxGePoint3d position, target;
  KxGeVector3d right, up, back;
  double width, height;
  bool isPerspective;

  void showIn(KxGsView& view) const {
    view.setView(position, target, up, width, height,
                 isPerspective ? KxGsView::kPerspective : KxGsView::kParallel);
  }
  double distance() const { return (position - target).length(); }
  // In front of the camera, in proportion to the target.
  double depth(const KxGePoint3d& point) const {
    return isPerspective ? 1 - (point - target).dotProduct(back) / distance() : 1;
  }
  Place seen(const KxGePoint3d& point) const {
    const KxGeVector3d away = point - target;
    return {600 + 1200 * away.dotProduct(right) / width / depth(point),
            400 - 800 * away.dotProduct(up) / height / depth(point)};
  }
  // How far a pixel is from what is seen of a line.
  double distanceToLine(const Place& pixel, const KxGePoint3d (&ends)[2]) const {
    const double depths[] = {depth(ends[0]), depth(ends[1])};
    if (depths[0] <= kNear && depths[1] <= kNear) return std::numeric_limits<double>::infinity();
    KxGePoint3d before[] = {ends[0], ends[1]};
    for (const int end : {0, 1})
      if (depths[end] <= kNear)
        before[end] = ends[end] +
                      (ends[1 - end] - ends[end]) * ((kNear - depths[end]) / (depths[1 - end] - depths[end]));
    return pixel.distanceTo(seen(before[0]), seen(before[1]));
  }
  KxGePoint3d inTargetPlane(const Place& pixel) const {
    return target + right * ((pixel.x - 600) / 1200 * width) + up * ((400 - pixel.y) / 800 * height);
  }
  KxGeVector3d sight(const Place& pixel) const {
    return isPerspective ? inTargetPlane(pixel) - position : -back;
  }
};

// Points, directions and cameras around the origin.
struct RandomSpace {
  double any(double least, double most) { return least + (most - least) * (random() / 4294967296.0); }
  KxGePoint3d anyPoint(double reach) { return {any(-reach, reach), any(-reach, reach), any(-reach, reach)}; }
  KxGeVector3d anyDirection() { return anyPoint(1).asVector().normal(); }

  PlainCamera anyCamera() {
    PlainCamera camera;
    camera.isPerspective = random() % 2 == 0;
    camera.target = anyPoint(10);
    camera.back = anyDirection();
    camera.position = camera.target + camera.back * any(5, 40);
    camera.right = camera.back.crossProduct(anyDirection()).normal();
    camera.up = camera.back.crossProduct(camera.right);
    camera.height = any(5, 40);
    camera.width = camera.height * 1.5;
    return camera;
  }

  RandomNumbers random;
};
