/*
 * Draws lines and a circle, dimensions them in the model and again on a sheet through a twisted
 * viewport, and then plays random edits against them. drawAll fills lengths_ in the order in which
 * the dimensions are made, and check walks both spaces in that order to compare the shown numbers.
 * act scales lengths_ along with the model, so the expected values stay in step with the edits.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawings.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/associativity/dimension_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Lines, measured in the model and on the paper that shows them, whatever happens to both.
class RandomSheet : public DimensionTest {
 protected:
  // limit must not be zero, as it divides.
  int below(int limit) { return static_cast<int>(numbers_() >> 8) % limit; }
  // Multiplying first keeps this in floating point; below(1000000) / 1000000 alone would be an
  // integer division that gives 0.
  double random(double from, double to) { return from + (to - from) * below(1000000) / 1000000; }
  std::wstring place(double size) { return text::format(L"%.3f,%.3f", random(0, size), random(0, size)); }

  void run(const std::wstring& steps) {
    log_ += steps + L"\n";
    last_ = steps;
    typeSteps(steps);
  }

  // As LIST shows it.
  static std::wstring digits(const KxGePoint3d& point) {
    return text::format(L"%.4f,%.4f", point.x, point.y);
  }

  void measure(const KxGePoint3d& from, const KxGePoint3d& to) {
    // Four decimals leave an end up to 0.00005 off in x and y, and it must still be followed.
    run(L"dimaligned " + digits(from) + L" " + digits(to) + L" " + place(200));
    ASSERT_EQ(following(last<KxDbAlignedDimension>()), 3);
  }

  // Where nothing else lies over it.
  template <typename Dimension, typename Place>
  void measureCircle(const wchar_t* command, Place onCircle) {
    // Where a pick yields no such dimension, the next angle is tried, up to just short of a full
    // turn. If none succeeds, nothing fails here, but check then counts one dimension too few.
    for (double angle = 0; angle < 6 && !liveObject<Dimension>(newest()); angle += 0.1) {
      host.machine.user.does(command + digits(onCircle(angle)));
      type({place(200).c_str()});
    }
  }

  void drawAll() {
    run(text::format(L"dimlfac %g", factor_));
    for (int i = 0; i < 4; ++i)
      run(L"line " + written({random(0, 300), random(0, 300), 0}) + L" " +
          written({random(0, 300), random(0, 300), 0}) + L"|");
    // Taken before anything is measured, and used again for the sheet below.
    std::vector<std::pair<KxGePoint3d, KxGePoint3d>> ends;
    for (const KxDbObjectId& id : entities())
      if (const auto* line = liveObject<KxDbLine>(id))
        ends.emplace_back(line->startPoint(), line->endPoint());
    for (const auto& [from, to] : ends) measure(from, to);
    const KxGePoint3d center{random(0, 300), random(0, 300), 0};
    const double radius = random(50, 100);
    const auto onCircle = [&](double angle) {
      return center + KxGeVector3d{std::cos(angle), std::sin(angle), 0} * radius;
    };
    run(L"circle " + written(center) + text::format(L" %.17g", radius));
    run(L"zoom e");
    measureCircle<KxDbRadialDimension>(L"dimradius ", onCircle);
    run(L"layout|mview 10,10 210,160|mspace|zoom e|zoom 0.3x|pspace");
    KxDbObjectPointer<KxDbViewport>(last<KxDbViewport>().objectId(), KxDb::kForWrite)
        ->setTwistAngle(random(0, 3));
    // Asked for after the zoom and the twist, as both change where a point is shown.
    KxGeMatrix3d toPaper;
    KxGsBaseVectorizeView(last<KxDbViewport>()).getModelToPaper(toPaper);
    for (const auto& [from, to] : ends) {
      lengths_.push_back(from.distanceTo(to));
      measure(toPaper * from, toPaper * to);
    }
    lengths_.push_back(radius);
    measureCircle<KxDbDiametricDimension>(L"dimdiameter ",
                                          [&](double angle) { return toPaper * onCircle(angle); });
  }

  std::wstring viewport() {
    // Handed over as the previous selection, so that the commands need no pick on the frame.
    host.selection.previous = {last<KxDbViewport>().objectId()};
    return L"previous||";
  }

  void act() {
    const std::wstring inModel = below(2) ? L"mspace|" : L"model|",
                       back = inModel == L"mspace|" ? L"|pspace" : L"|layout";
    switch (below(14)) {
      case 0:
        return run(inModel + L"move all||" + place(100) + L" " + place(100) + back);
      case 1:
        return run(inModel + L"rotate all||" + place(100) + text::format(L" %d", 1 + below(300)) + back);
      case 2: {
        // From 0.5 to 2.0 in tenths, so the two decimals typed below lose nothing of what lengths_
        // gets.
        const double factor = 0.5 + below(16) / 10.0;
        for (double& length : lengths_) length *= factor;
        return run(inModel + L"scale all||" + place(100) + text::format(L" %.2f", factor) + back);
      }
      case 3:
        return run(L"mspace|zoom " + text::format(L"%.1fx", 0.5 + below(15) / 10.0) + L"|pspace");
      case 4:
        return run(L"move " + viewport() + place(50) + L" " + place(50));
      case 5:
        return run(L"scale " + viewport() + place(50) + text::format(L" %.1f", 0.7 + below(6) / 10.0));
      case 6:
        return run(L"rotate " + viewport() + place(50) + text::format(L" %d", 90 * (1 + below(3))));
      case 7:
        return run(L"erase all||oops");
      case 8:
        return run(inModel + L"mirror all||" + place(100) + L" " + place(100) + L" y" + back);
      case 9:
        return run(inModel + L"stretch -9999,-9999 9999,9999 " + place(100) + L" " + place(100) + back);
      case 10:
        return run(L"audit y");
      case 11:
        return run(inModel + L"erase all||oops" + back);
      case 12:
        return run(inModel + text::format(L"block|all%d|", ++blocks_) + place(100) +
                   L"|all||oops|erase last|" + back);
      default:
        const std::wstring name = text::format(L"sheet%d", ++files_);
        return run(L"saveas " + name + L"||close|open " + name + L"|");
    }
  }

  void check() {
    for (const KxDbObjectId& space : {open().modelSpaceId(), open().paperSpaceId()}) {
      std::size_t next = 0;
      for (const KxDbObjectId& id : KxDbObjectPointer<KxDbBlockTableRecord>(space)->entityIds()) {
        const auto* dimension = liveObject<KxDbDimension>(id);
        if (!dimension) continue;
        // wcstod would stop at the sign of a radius or diameter and return 0.
        const std::wstring value(text::trim(dimension->shownText().view(), L"R\u00D8"));
        const double whole = liveObject<KxDbDiametricDimension>(id) ? 2 : 1;
        // Two decimals may be off by 0.005; the rest is slack. With factor_ 0.1 and a radius of
        // 62.5, the model has to show 6.25 and the sheet 0.1 * 2 * 62.5 = 12.5.
        EXPECT_NEAR(std::wcstod(value.c_str(), nullptr), factor_ * whole * lengths_.at(next++), 0.00501)
            << (space == open().paperSpaceId() ? "paper" : "model");
        EXPECT_EQ(following(*dimension), liveObject<KxDbAlignedDimension>(id) ? 3 : 2);
      }
      // A dimension too many makes at() throw above; this finds a missing one.
      EXPECT_EQ(next, lengths_.size());
    }
  }

  RandomNumbers numbers_;
  // Draws from numbers_, which therefore has to be declared before it.
  const double factor_ = below(2) ? 1 : 0.1;
  std::vector<double> lengths_;
  std::wstring log_, last_;
  int files_ = 0, blocks_ = 0;
};

TEST_F(RandomSheet, SaysHowLongItsLinesAre) {
  drawAll();
  check();
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    const std::vector<double> before = lengths_;
    act();
    check();
    if (lengths_ == before || last_.starts_with(L"model")) continue;  // the layout itself would go first
    // The old lengths hold for the check after the undo, the new ones again after the redo.
    const std::vector<double> after = std::exchange(lengths_, before);
    run(L"u");
    check();
    lengths_ = after;
    run(L"redo");
    check();
  }
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
