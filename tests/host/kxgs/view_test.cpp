/*
 * Checks the matrices of a view with a thousand random cameras, in parallel and in perspective, by
 * going from pixels to the world and back. A second test uses a plain view from above, whose
 * numbers can be worked out by hand.
 */
#include "kxgs/view.h"
#include "tests/support/random_numbers.h"

#include <gtest/gtest.h>

#include <random>

namespace {

class Random {
 public:
  double number(double from, double to) { return std::uniform_real_distribution(from, to)(engine_); }
  KxGeVector3d vector(double size) { return {number(-size, size), number(-size, size), number(-size, size)}; }

 private:
  RandomNumbers engine_;
};

void expectNear(const KxGePoint3d& a, const KxGePoint3d& b, double tolerance) {
  EXPECT_LT(a.distanceTo(b), tolerance) << a.x << ' ' << a.y << ' ' << a.z;
}

TEST(GsView, LeadsFromPixelsToTheWorldAndBackForAnyCamera) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    KxGsView view;
    view.setViewport({{0, 800}, {1200, 0}});
    const KxGePoint3d target = KxGePoint3d() + random.vector(1e3);
    // The exponent is random, so heights from 0.1 to 100000 come up equally often by size. The
    // tolerance for depth below grows with them.
    const double height = std::pow(10, random.number(-1, 5));
    // The camera stands 1 to 5 heights away from its target. The field is 1.5 times as wide as
    // high, like the 1200 by 800 pixels, so the picture isn't distorted.
    view.setView(target + random.vector(1).normal() * (height * random.number(1, 5)), target,
                 random.vector(1), height * 1.5, height,
                 i % 2 ? KxGsView::kPerspective : KxGsView::kParallel);
    const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
    expectNear(toDevice * target, {600, 400, 0}, 1e-6);
    const KxGePoint3d pixel{random.number(0, 1200), random.number(0, 800), 0};
    const KxGePoint3d world = toDevice.inverse() * pixel;
    // A pixel with depth 0 belongs to the plane through the target that faces the camera.
    EXPECT_NEAR((view.viewingMatrix() * world).z, 0, height * 1e-9);
    expectNear(toDevice * world, pixel, 1e-6);
  }
}

TEST(GsView, ShowsThePlanWithUpUpAndTheFieldFromEdgeToEdge) {
  KxGsView view;
  view.setViewport({{0, 800}, {1200, 0}});
  view.setView({50, 50, 9}, {50, 50, 0}, KxGeVector3d::kYAxis, 300, 200);
  // The field of 300 by 200 around 50,50 begins 150 to the left and 100 above, at -100,150, which
  // has to be the first pixel.
  expectNear(view.worldToDeviceMatrix() * KxGePoint3d{-100, 150, 0}, {0, 0, 0}, 1e-9);
  // A dolly moves target and camera together, so the direction of the view stays the same.
  view.dolly(10, 20, 0);
  expectNear(view.target(), {60, 70, 0}, 1e-12);
  expectNear(view.position(), {60, 70, 9}, 1e-12);
}

}  // namespace
