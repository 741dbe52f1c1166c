/*
 * Hangs twelve aligned dimensions on random pairs of snap points, then checks them against plain
 * matrix arithmetic after random moves, turns, scalings and mirrorings. One matrix gathers all
 * changes so far, so an expected end is that matrix times the end as first drawn. Undo, erasing,
 * saving and copying come in between and must not upset this. Dimensions are found again by their
 * place in drawing order, so they have to be drawn after the geometry and in the order of the
 * stored list.
 */
#include <cmath>
#include <numbers>

#include "host/kxcore/command_line.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawings.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/associativity/dimension_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Every kind of place that a point can hang on.
const struct {
  std::initializer_list<const wchar_t*> geometry;
  // Where a snap on this geometry must land. The circle around 300,140 with radius 20 meets the
  // line x = 312 at y = 140 + sqrt(400 - 144) = 156.
  KxGePoint3d at;
} kPlaces[] = {
    {{L"line 20,200 60,220", L""}, {60, 220, 0}},
    {{L"line 60,250 20,280", L""}, {60, 250, 0}},
    {{L"line 100,20 140,60", L""}, {120, 40, 0}},
    {{L"circle 40,40 20"}, {40, 40, 0}},
    {{L"circle 100,150 20"}, {100, 170, 0}},
    {{L"circle 40,120 10"}, {30, 120, 0}},
    {{L"ellipse 200,40 230,40 200,50"}, {200, 50, 0}},
    {{L"ellipse 270,40 300,60 260,55"}, {300, 60, 0}},
    {{L"arc 60,340 54.142135623730951,354.142135623730951 40,360"},
     {54.142135623730951, 354.142135623730951, 0}},
    {{L"arc 160,340 154.142135623730951,354.142135623730951 140,360"}, {140, 360, 0}},
    {{L"polyline 150,100 170,100 170,130", L""}, {170, 100, 0}},
    {{L"polyline 190,160 210,160 b -0.41421356237309503 230,180", L""}, {210, 160, 0}},
    {{L"line 200,100 240,140", L"", L"line 200,140 240,105", L""}, {200 + 800 / 37.5, 100 + 800 / 37.5, 0}},
    {{L"circle 300,140 20", L"line 312,100 312,180", L""}, {312, 156, 0}},
    {{L"circle 300,240 20", L"circle 324,240 20"}, {312, 256, 0}},
    {{L"point 300,200"}, {300, 200, 0}},
};

// The ends stay as first drawn, since check moves them by the matrix. The id is replaced when the
// drawing is opened again or copied.
struct Measured {
  KxDbObjectId id;
  KxGePoint3d from, to;
};

class DimensionsComeAlong : public DimensionTest {
 protected:
  double random(double from, double to) {
    return from + (to - from) * (static_cast<double>(numbers_() >> 8) / 0xFFFFFF);
  }
  KxGePoint3d place() { return {random(0, 400), random(0, 300), 0}; }
  const KxGePoint3d& anyPlace() { return kPlaces[numbers_() % std::size(kPlaces)].at; }

  void drawAll() {
    type({L"erase all", L""});
    for (const auto& place : kPlaces) type(place.geometry);
    dimensions_.clear();
    while (dimensions_.size() < 12) {
      Measured made{{}, anyPlace(), anyPlace()};
      // Both ends on one place would leave nothing to measure, so the pair is drawn again and the
      // count stays as it was.
      if (made.from == made.to) continue;
      type({(L"dimaligned " + written(made.from) + L" " + written(made.to) + L" " + written(place()))
                .c_str()});
      made.id = last<KxDbAlignedDimension>().objectId();
      dimensions_.push_back(made);
    }
  }

  // The command, and what it does to all that is chosen.
  std::pair<std::wstring, KxGeMatrix3d> anyChange() {
    // The bar in the returned command stands where run ends the selection. Both points are drawn
    // even if the command needs one of them.
    const KxGePoint3d on = place(), to = place();
    const KxGeVector3d z = KxGeVector3d::kZAxis;
    switch (numbers_() % 4) {
      case 0:
        return {L"move all|" + written(on) + L" " + written(to), KxGeMatrix3d::translation(to - on)};
      case 1: {
        // Gives 15 to 345 degrees in steps of 15, as the remainder is at most 22.
        const int degrees = 15 + static_cast<int>(numbers_() % 23) * 15;  // no change is no step
        return {L"rotate all|" + written(on) + text::format(L" %d", degrees),
                KxGeMatrix3d::rotation(degrees * std::numbers::pi / 180, z, on)};
      }
      case 2: {
        const double factor = random(0.5, 2);
        return {L"scale all|" + written(on) + text::format(L" %.17g", factor),
                KxGeMatrix3d::scaling(factor, on)};
      }
      default: {
        const KxGeVector3d along = (to - on).normal();
        const KxGeMatrix3d turn = KxGeMatrix3d::rotation(std::atan2(along.y, along.x), z, on);
        // Mirrors at the horizontal line through the first point: with on.y = 50, a y of 70
        // becomes 100 - 70 = 30. The turn around it lays the real mirror line flat first and puts
        // it back afterwards.
        const KxGeMatrix3d flip{{{1, 0, 0, 0}, {0, -1, 0, 2 * on.y}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
        return {L"mirror all|" + written(on) + L" " + written(to) + L" yes", turn * flip * turn.inverse()};
      }
    }
  }

  // "move all|0,0 5,5" is typed as "move all", an empty answer that ends the selection, and "0,0
  // 5,5". Without a bar, as for "u", the whole text is one step.
  void run(const std::wstring& steps) {
    log_ += steps + L"\n";
    const std::size_t end = steps.find(L'|');
    host.machine.user.does(steps.substr(0, end));
    if (end != steps.npos) {
      host.machine.user.does(L"");
      host.machine.user.does(steps.substr(end + 1));
    }
    host.commandLine.run();
  }

  // The dimensions, or all, are erased for a while, or the drawing is closed. What moves meanwhile is
  // followed.
  void goAndComeBack(KxGeMatrix3d& effect) {
    switch (numbers_() % 3) {
      case 0:
        return run(L"erase all|oops");
      case 1: {
        host.selection.previous.clear();
        // Only the dimensions are erased, so the change that follows reaches just the geometry.
        // After oops they must have caught up with it, which is why the change goes into the
        // effect.
        for (const Measured& each : dimensions_) host.selection.previous.push_back(each.id);
        type({L"erase previous", L""});
        auto [steps, change] = anyChange();
        while (!steps.starts_with(L"move") && !steps.starts_with(L"scale"))  // a circle doesn't tell its turn
          std::tie(steps, change) = anyChange();
        run(steps);
        effect = change * effect;
        return run(L"oops");
      }
      default: {
        const std::wstring name = text::format(L"measured%d", ++files_);
        type({(L"saveas " + name).c_str(), L"", L"close", (L"open " + name).c_str(), L""});
        // The ids belong to the closed drawing, so they are taken anew from the opened one. This
        // relies on the dimensions keeping their order in the file.
        std::size_t next = 0;
        for (const KxDbObjectId& id : entities())
          if (liveObject<KxDbAlignedDimension>(id)) dimensions_.at(next++).id = id;
        ASSERT_EQ(next, dimensions_.size());
      }
    }
  }

  void check(const KxGeMatrix3d& effect) {
    for (const Measured& each : dimensions_) {
      const auto& dimension = *liveObject<KxDbAlignedDimension>(each.id);
      const KxGePoint3d from = effect * each.from, to = effect * each.to;
      EXPECT_EQ(following(dimension), 3) << text::toUtf8(written(each.from) + L" to " + written(each.to));
      expectPoint(dimension.xLine1Point(), from, "first");
      expectPoint(dimension.xLine2Point(), to, "second");
      EXPECT_NEAR(dimension.measurement(), from.distanceTo(to), 1e-7);
    }
  }

  RandomNumbers numbers_;
  std::vector<Measured> dimensions_;
  std::wstring log_;
  int files_ = 0;
};

TEST_F(DimensionsComeAlong, AndMeasureWhatAPlainCalculationSays) {
  drawAll();
  check({});
  KxGeMatrix3d effect;
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    const auto [steps, change] = anyChange();
    run(steps);
    // The effect is updated only further down, because the check after U still needs the old one.
    check(change * effect);
    if (numbers_() % 3 == 0) {
      run(L"u");
      check(effect);
      run(L"redo");
    }
    effect = change * effect;
    if (numbers_() % 3 == 0) {
      goAndComeBack(effect);
      check(effect);
    }
  }
  // Copies of all, which go on by themselves.
  const int count = static_cast<int>(dimensions_.size());
  const int before = entities().length();
  run(L"copy all|0,0 500,0");
  const KxArray<KxDbObjectId> ids = entities();
  ASSERT_EQ(ids.length(), 2 * before);
  host.selection.previous.assign(ids.begin(), ids.begin() + before);
  type({L"erase previous", L""});
  // The copies follow the originals in the same order, dimensions last. With 19 objects and 12
  // dimensions, before is 31 and the copied dimensions are ids 50 to 61.
  for (int i = 0; i < count; ++i) dimensions_[static_cast<std::size_t>(i)].id = ids[2 * before - count + i];
  effect = KxGeMatrix3d::translation({500, 0, 0}) * effect;
  check(effect);
  const auto [steps, change] = anyChange();
  run(steps);
  check(change * effect);
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
