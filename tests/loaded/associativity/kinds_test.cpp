/*
 * Runs a table of dimension kinds against a table of changes, in several surroundings: plain
 * geometry, nested blocks, a tilted plane, attached drawings and paper. A test draws the geometry
 * of a kind, sets how the dimension sees it, measures it, changes the geometry and checks the
 * result. The matrix seen links these steps: measure() types its points through it, and the tests
 * combine it with the effect of the change to get the expected places. It must therefore be set
 * before measure(), which also remembers the new object for change() and the checks. The bits of a
 * mask tell which points follow something, in the order that pointsOf() returns them.
 */
#include <functional>
#include <numbers>

#include "host/kxcore/command_line.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/block_reference.h"
#include "kxdb/viewport.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/associativity/dimension_test.h"

// Every kind of dimension, wherever its geometry stands and whatever becomes of that.

namespace {

using Points = std::vector<KxGePoint3d>;

// As the object has them, in the order in which an association refers to them.
Points pointsOf(const KxDbEntity& entity) {
  // Compares the exact class, so a derived one doesn't match. The pointer argument is null and
  // serves only to deduce Class.
  const auto as = [&]<typename Class>(Class*) {
    return entity.isA() == Class::desc() ? static_cast<const Class*>(&entity) : nullptr;
  };
#define AS(Class) const auto* d = as(static_cast<Class*>(nullptr))
  if (AS(KxDbAlignedDimension)) return {d->xLine1Point(), d->xLine2Point()};
  if (AS(KxDbRotatedDimension)) return {d->xLine1Point(), d->xLine2Point()};
  if (AS(KxDbOrdinateDimension)) return {d->origin(), d->definingPoint()};
  if (AS(KxDbRadialDimension)) return {d->chordPoint(), d->center()};
  if (AS(KxDbDiametricDimension))
    return {d->chordPoint(), d->chordPoint() + (d->farChordPoint() - d->chordPoint()) * 0.5,
            d->farChordPoint()};
  if (AS(KxDbRadialDimensionLarge)) return {d->chordPoint(), d->center()};
  if (AS(KxDb3PointAngularDimension)) return {d->xLine1Point(), d->xLine2Point(), d->centerPoint()};
  if (AS(KxDbArcDimension)) return {d->xLine1Point(), d->xLine2Point(), d->centerPoint()};
  if (AS(KxDb2LineAngularDimension))
    return {d->xLine1Start(), d->xLine1End(), d->xLine2Start(), d->xLine2End()};
  if (AS(KxDbLeader)) return {d->firstVertex()};
#undef AS
  Points tips;
  // What matched none of the classes above is taken for a multileader without a test, so a new
  // kind needs its own line before this one.
  const auto& leader = static_cast<const KxDbMLeader&>(entity);
  for (const int line : leader.getLeaderLineIndexes(0)) leader.getFirstVertex(line, tips.emplace_back());
  return tips;
}

// A row of the table: what to draw, how to measure it, and what must come out. Bit i of follows
// belongs to points[i], so 2 means that only the second point is attached and 7 that three are.
// The points are those of the unchanged geometry.
struct Kind {
  const char* name;
  std::initializer_list<const wchar_t*> geometry;
  Points points;  // of the dimension; only those that follow something are compared
  int follows;
  // Builds the command that measures. It must write every place of the geometry through at, or the
  // dimension misses it in a block or on paper.
  std::wstring (*measure)(const std::function<std::wstring(double, double)>& at);
  // From the points where they belong now.
  double (*value)(const Points& points);
  bool isRound = false;  // can't be scaled unevenly
};

double span(const Points& p) { return p[0].distanceTo(p[1]); }
double angleAt(const KxGePoint3d& centre, const KxGePoint3d& a, const KxGePoint3d& b) {
  return (a - centre).angleTo(b - centre);
}
// A quarter of the circle around 40,40 with radius 20. The point between is at 45 degrees, 40 + 20
// * cos(45) = 54.142.
constexpr std::initializer_list<const wchar_t*> kArc = {
    L"arc 60,40 54.142135623730951,54.142135623730951 40,60"};
// Two lines that meet at 20,20. Their free ends are 60,20 and 20,60.
constexpr std::initializer_list<const wchar_t*> kCorner = {L"line 60,20 20,20", L"", L"line 20,20 20,60",
                                                           L""};

// The points stand in the order of pointsOf(). Those without a bit in the mask still matter,
// because value() computes with them: a radius follows its centre only, but its length needs the
// chord point as well. Leaders measure nothing and have no value function.
const Kind kKinds[] = {
    {"aligned",
     kCorner,
     {{60, 20, 0}, {20, 60, 0}},
     3,
     [](const auto& at) { return L"dimaligned " + at(60, 20) + L" " + at(20, 60) + L" " + at(50, 50); },
     span},
    {"rotated",
     kCorner,
     {{60, 20, 0}, {20, 60, 0}},
     3,
     [](const auto& at) { return L"dimlinear " + at(60, 20) + L" " + at(20, 60) + L" h " + at(40, 80); },
     [](const Points& p) { return std::abs(p[0].x - p[1].x); }},
    {"ordinate",
     kCorner,
     {{}, {60, 20, 0}},
     2,
     [](const auto& at) { return L"dimordinate " + at(60, 20) + L" " + at(60, 50); },
     [](const Points& p) { return std::abs(p[1].x); }},
    {"radial",
     {L"circle 40,40 20"},
     {{60, 40, 0}, {40, 40, 0}},
     2,
     [](const auto& at) { return L"dimradius " + at(40, 60) + L" " + at(70, 40); },
     span,
     true},
    {"diametric",
     {L"circle 40,40 20"},
     {{60, 40, 0}, {40, 40, 0}, {20, 40, 0}},
     2,
     [](const auto& at) { return L"dimdiameter " + at(40, 60) + L" " + at(70, 40); },
     [](const Points& p) { return 2 * span(p); },
     true},
    {"jogged",
     {L"circle 40,40 20"},
     {{60, 40, 0}, {40, 40, 0}},
     2,
     [](const auto& at) {
       return L"dimjogged " + at(40, 60) + L" " + at(45, 35) + L" " + at(70, 40) + L" " + at(50, 40);
     },
     span,
     true},
    {"angle of an arc",
     kArc,
     {{60, 40, 0}, {40, 60, 0}, {40, 40, 0}},
     7,
     [](const auto& at) {
       return L"dimangular " + at(54.142135623730951, 54.142135623730951) + L" " + at(60, 60);
     },
     [](const Points& p) { return angleAt(p[2], p[0], p[1]); },
     true},
    {"length of an arc",
     kArc,
     {{60, 40, 0}, {40, 60, 0}, {40, 40, 0}},
     7,
     [](const auto& at) {
       return L"dimarc " + at(54.142135623730951, 54.142135623730951) + L" " + at(60, 60);
     },
     [](const Points& p) { return angleAt(p[2], p[0], p[1]) * p[2].distanceTo(p[0]); },
     true},
    {"arc of a polyline",
     {L"polyline 20,20 40,20 b -0.41421356237309503 60,40", L""},
     {{60, 40, 0}, {40, 20, 0}, {60, 20, 0}},
     7,
     [](const auto& at) {
       // The middle of the arc around 60,20: 60 - 14.142 and 20 + 14.142. The polyline runs
       // through it clockwise, while the points of this row go counterclockwise, so its end comes
       // first.
       return L"dimarc " + at(45.857864376269049, 34.142135623730951) + L" " + at(40, 40);
     },
     [](const Points& p) { return angleAt(p[2], p[0], p[1]) * p[2].distanceTo(p[0]); },
     true},
    {"vertices",
     {L"polyline 2d 20,20 60,20 60,60", L"", L"polyline 3d 60,60 20,60 20,20", L""},
     {{60, 20, 0}, {20, 60, 0}},
     3,
     [](const auto& at) { return L"dimaligned " + at(60, 20) + L" " + at(20, 60) + L" " + at(50, 50); },
     span},
    {"angle of two lines",
     kCorner,
     {{60, 20, 0}, {20, 20, 0}, {20, 20, 0}, {20, 60, 0}},
     15,
     [](const auto& at) { return L"dimangular " + at(50, 20) + L" " + at(20, 50) + L" " + at(40, 40); },
     [](const Points& p) { return angleAt(p[1], p[0], p[3]); }},
    {"leader",
     kCorner,
     {{60, 20, 0}},
     1,
     [](const auto& at) { return L"leader " + at(60, 20) + L" " + at(70, 30); },
     nullptr},
    {"multileader",
     kCorner,
     {{60, 20, 0}, {20, 60, 0}},
     3,
     [](const auto& at) { return L"mleader " + at(60, 20) + L" " + at(20, 60); },
     nullptr},
};

struct Change {
  const char* name;
  // The place of the selection is marked by %s, followed by one blank; change() cuts the text
  // there.
  const wchar_t* steps;  // after all geometry was chosen
  KxGeMatrix3d effect;
};
// The matrix must do what the command does, so both are edited together. Mirroring at x = 50 takes
// x to 100 - x, and yes removes the source, so that the geometry itself is changed. Tests pick the
// first and the last row by index.
const Change kChanges[] = {
    {"moved", L"move %s 0,0 13,7", KxGeMatrix3d::translation({13, 7, 0})},
    {"turned", L"rotate %s 10,10 30", KxGeMatrix3d::rotation(std::numbers::pi / 6, {0, 0, 1}, {10, 10, 0})},
    {"scaled", L"scale %s 10,10 1.5", KxGeMatrix3d::scaling(1.5, {10, 10, 0})},
    {"mirrored", L"mirror %s 50,0 50,10 yes", {{{-1, 0, 0, 100}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}}},
};

// With the first end that it follows elsewhere. Arcs are quarters of a circle, and stay that.
constexpr KxGeVector3d kEndMove{7, 3, 0};
// Right for masks with bit 0 or bit 1 set, which holds for the whole table.
std::size_t firstEnd(const Kind& kind) { return kind.follows & 1 ? 0 : 1; }
Points withAnEndMoved(const Kind& kind) {
  Points points = kind.points;
  KxGePoint3d& end = points[firstEnd(kind)];
  end = end + kEndMove;
  if (!kind.isRound) return points;
  // The centre lies beside the middle of the chord, half a chord to the left. For the arc the
  // first end goes to 67,43 and the other stays at 40,60, half is -13.5,8.5, and the centre
  // becomes 53.5 - 8.5, 51.5 - 13.5 = 45,38. This needs three points in counterclockwise order, so
  // circles mustn't come here.
  const KxGeVector3d half = (points[1] - points[0]) * 0.5;
  points[2] = points[0] + half + KxGeVector3d{-half.y, half.x, 0};
  return points;
}

// Within a test the order is draw(), measure(), change(), check(). Members keep their values from
// one case to the next, so a test that alters seen must set it again for each case.
class KindsTest : public DimensionTest {
 protected:
  // Where a place of the geometry is seen by the dimension.
  KxGeMatrix3d seen;
  KxGeMatrix3d fromWorld;  // to the user's coordinates

  void draw(const Kind& kind) { type(kind.geometry); }
  void measure(const Kind& kind) {
    const auto at = [&](double x, double y) { return written(seen * KxGePoint3d{x, y, 0}); };
    host.machine.user.does(kind.measure(at));
    const std::string_view name = kind.name;
    // Leaders ask further: an empty answer ends their points, and a multileader also wants a place
    // for its text.
    if (name == "leader") type({L"", L"note"});
    if (name == "multileader") type({L"", L"80,80", L"note"});
    host.commandLine.run();
    dimension_ = lastEntity().objectId();
    // A failure here leaves this function only; the calling test goes on with the remaining steps.
    ASSERT_EQ(following(lastEntity()), kind.follows) << kind.name << text::toUtf8(shown());
  }

  const KxDbEntity& lastEntity() const { return *liveObject<KxDbEntity>(entities().last()); }

  // All geometry of the space but what measures it.
  void change(const Change& done) {
    std::vector<KxDbObjectId> chosen;
    // Leaders are left out by class, dimensions by their id. Whatever is chosen here would be
    // moved by the command itself and prove nothing about following.
    for (const KxDbObjectId& id : entities())
      if (id != dimension_ && !liveObject<KxDbLeader>(id) && !liveObject<KxDbMLeader>(id))
        chosen.push_back(id);
    change(done, std::move(chosen));
  }
  // Hands over the choice as the previous selection. From "move %s 0,0 13,7" come the inputs "move
  // previous", an empty one that ends the selection, and "0,0 13,7"; the 3 skips the mark and its
  // blank.
  void change(const Change& done, std::vector<KxDbObjectId> chosen) {
    host.selection.previous = std::move(chosen);
    const std::wstring steps = done.steps;
    const std::size_t gap = steps.find(L"%s");
    host.machine.user.does(steps.substr(0, gap) + L"previous");
    host.machine.user.does(L"");
    host.machine.user.does(steps.substr(gap + 3));
    host.commandLine.run();
  }

  // A layout with one viewport. Answers how the model is seen there.
  KxGeMatrix3d openPaper() {
    // Erasing comes first, so that the viewport and the dimension of the case before are gone and
    // last() finds the new viewport.
    type({L"layout", L"erase all", L"", L"mview 10,10 110,90"});
    const auto& viewport = last<KxDbViewport>();
    // Read from right to left: the view target goes to the origin, model lengths become paper
    // lengths, and the result is put at the middle of the viewport. The view's twist and its own
    // centre don't enter, so this fits only a plan view without them.
    return KxGeMatrix3d::translation(viewport.centerPoint().asVector()) *
           KxGeMatrix3d::scaling(viewport.height() / viewport.viewHeight()) *
           KxGeMatrix3d::translation(-viewport.viewTarget().asVector());
  }

  // A leader yields 0, so comparing its value before and after always holds; its points are what
  // counts.
  double measured() const {
    const auto* dimension = dynamic_cast<const KxDbDimension*>(liveObject<KxDbEntity>(dimension_));
    return dimension ? dimension->measurement() : 0;
  }

  // Leaves the value to the caller, since a dimension that was changed along with its geometry
  // can't be compared with Kind::value. A rotated one, for example, turns too and keeps its
  // length.
  void checkPoints(const Kind& kind, const KxGeMatrix3d& place) {
    const auto& entity = *liveObject<KxDbEntity>(dimension_);
    EXPECT_EQ(following(entity), kind.follows);
    const Points own = pointsOf(entity);
    for (std::size_t i = 0; i < own.size(); ++i)
      if (kind.follows >> i & 1) expectPoint(own[i], place * kind.points[i], kind.name);
  }

  void check(const Kind& kind, const KxGeMatrix3d& place) { check(kind, kind.points, place); }
  void check(const Kind& kind, Points expected, const KxGeMatrix3d& place) {
    const auto& entity = *liveObject<KxDbEntity>(dimension_);
    EXPECT_EQ(following(entity), kind.follows);
    const Points own = pointsOf(entity);
    for (std::size_t i = 0; i < own.size(); ++i) {
      // Points that aren't followed are transformed as well, because the value is computed from
      // all of them. For a radius scaled by 1.5 about 10,10 the points become 85,55 and 55,55, and
      // value() gives 30. expected needs at least as many points as the object has.
      expected[i] = place * expected[i];
      if (kind.follows >> i & 1) expectPoint(fromWorld * own[i], expected[i], kind.name);
    }
    const auto* measured = dynamic_cast<const KxDbDimension*>(&entity);
    if (measured) {
      EXPECT_NEAR(measured->measurement(), kind.value(expected), 1e-7);
    }
  }

  KxDbObjectId dimension_;
};

TEST_F(KindsTest, FollowWhatIsDrawnBesideThem) {
  for (const Kind& kind : kKinds)
    for (const Change& done : kChanges) {
      SCOPED_TRACE(std::string(kind.name) + " " + done.name);
      type({L"erase all", L""});
      draw(kind);
      measure(kind);
      change(done);
      check(kind, done.effect);
      // One undo has to take back the change of the geometry and what the dimension did in answer
      // to it.
      type({L"u"});
      check(kind, {});
    }
}

// Chosen together with all that it follows, a dimension keeps its value but for the scale, and goes on
// following. The same for copies of both.
TEST_F(KindsTest, MeasureTheSameWhenTheyComeAlong) {
  for (const Kind& kind : kKinds)
    for (const Change& done : kChanges)
      for (const bool isCopy : {false, true}) {
        SCOPED_TRACE(std::string(kind.name) + " " + done.name + (isCopy ? " as a copy" : ""));
        type({L"erase all", L""});
        draw(kind);
        measure(kind);
        const double before = measured();
        KxGeMatrix3d place;
        KxArray<KxDbObjectId> all = entities();
        std::vector<KxDbObjectId> chosen(all.begin(), all.end());
        if (isCopy) {
          const int count = all.length();
          type({L"copy all", L"", L"0,0 100,50"});
          all = entities();
          ASSERT_EQ(all.length(), 2 * count);
          // Copies are appended in the order of their sources. The dimension was drawn last, so
          // its copy is the last one too.
          chosen.assign(all.begin() + count, all.end());
          place = KxGeMatrix3d::translation({100, 50, 0});
          dimension_ = all.last();
        }
        change(done, chosen);
        const bool isAngle = std::string_view(kind.name).starts_with("angle");
        // The effects scale evenly, so the length of the transformed x axis is the factor: 1.5 for
        // the scaled case, 1 for the others. Angles don't grow, but the length of an arc does.
        const double scale = isAngle ? 1 : (done.effect * KxGeVector3d::kXAxis).length();
        const KxGeMatrix3d now = done.effect * place;
        checkPoints(kind, now);
        EXPECT_NEAR(measured(), before * scale, 1e-7);
        type({L"u"});
        checkPoints(kind, place);
        EXPECT_NEAR(measured(), before, 1e-7);
        type({L"redo"});
        // Now the dimension itself isn't chosen, so it can reach the new place only by following,
        // even after undo and redo.
        std::erase(chosen, dimension_);
        change(kChanges[0], chosen);
        checkPoints(kind, kChanges[0].effect * now);
      }
}

// Each block stands where its contents were; the outer one may be scaled unevenly.
TEST_F(KindsTest, FollowWhatStandsInBlocks) {
  // Runs on through all cases, so that no block name is used twice.
  int count = 0;
  for (const Kind& kind : kKinds)
    for (const bool isUneven : {false, true})
      for (const Change& done : {kChanges[0], kChanges[3]}) {
        // Uneven scaling would make ellipses of the round kinds. For the others one change is
        // enough.
        if (isUneven && (kind.isRound || std::string_view(done.name) != "moved")) continue;
        SCOPED_TRACE(std::string(kind.name) + " " + done.name + (isUneven ? " uneven" : ""));
        type({L"erase all", L""});
        draw(kind);
        // The second round finds the block of the first one as the only object and wraps it once
        // more.
        for (int level = 0; level < 2; ++level) {
          const std::wstring name = text::format(L"part%d", count++);
          type({L"block", name.c_str(), L"10,10 all", L""});
        }
        seen = {};
        if (isUneven) {
          // Scales around the insertion point 10,10, which takes 60,20 to 85,15. The pointer ends
          // with these braces, before measure() runs further commands.
          const KxDbObjectPointer<KxDbBlockReference> outer(lastEntity().objectId(), KxDb::kForWrite);
          outer->setScaleFactors({1.5, 0.5, 1});
          seen = outer->blockTransform();
        }
        measure(kind);
        change(done);
        check(kind, done.effect * seen);
      }
}

TEST_F(KindsTest, FollowWhatIsDrawnInATiltedPlane) {
  // Points are typed in the user's coordinates but stored in the world's. Both the geometry and
  // the changes are typed there, so the tables stay valid, and only the stored points have to be
  // brought back through the inverse.
  const KxGeMatrix3d tilted = KxGeMatrix3d::rotation(1, {2, 1, 0}, {50, 50, 0});
  open().setUcsorg(tilted * KxGePoint3d());
  open().setUcsxdir(tilted * KxGeVector3d::kXAxis);
  open().setUcsydir(tilted * KxGeVector3d::kYAxis);
  fromWorld = tilted.inverse();
  for (const Kind& kind : kKinds)
    for (const Change& done : {kChanges[0], kChanges[3]}) {
      SCOPED_TRACE(std::string(kind.name) + " " + done.name);
      type({L"erase all", L""});
      draw(kind);
      measure(kind);
      change(done);
      check(kind, done.effect);
    }
}

TEST_F(KindsTest, FollowWhatStandsInOtherDrawings) {
  int count = 0;
  for (const Kind& kind : kKinds)
    for (const Change& done : {kChanges[0], kChanges[3]}) {
      SCOPED_TRACE(std::string(kind.name) + " " + done.name);
      type({L"erase all", L""});
      draw(kind);
      const std::wstring name = text::format(L"C:\\outside%d.dwg", count++);
      ASSERT_EQ(writeDrawing(open(), name), Kstx::eOk);
      // The geometry is erased after writing and comes back only through the attached file,
      // shifted by 5,7. The changes then act on that reference.
      type({L"erase all", L"", L"xattach", name.c_str(), L"", L"5,7"});
      seen = KxGeMatrix3d::translation({5, 7, 0});
      measure(kind);
      change(done);
      check(kind, done.effect * seen);
    }
}

TEST_F(KindsTest, FollowTheModelOnPaper) {
  for (const Kind& kind : kKinds)
    for (const Change& done : {kChanges[0], kChanges[3]}) {
      SCOPED_TRACE(std::string(kind.name) + " " + done.name);
      type({L"model", L"erase all", L""});
      draw(kind);
      seen = openPaper();
      measure(kind);
      type({L"model"});
      change(done);
      // The change happens in the model and is then seen through the viewport, so it stands on the
      // right. For blocks it is the other way round, as the block itself is changed.
      check(kind, seen * done.effect);
      // On paper measurement() is the length on the sheet. The negative dimlfac holds the factor
      // to the model length, hence the minus sign.
      if (const auto* measured = liveObject<KxDbAlignedDimension>(dimension_)) {
        const double inModel = (done.effect * kind.points[0]).distanceTo(done.effect * kind.points[1]);
        EXPECT_NEAR(measured->measurement() * -measured->dimlfac(), inModel, 1e-7);
      }
      type({L"layout"});
    }
}

TEST_F(KindsTest, FollowASingleEnd) {
  for (const Kind& kind : kKinds)
    for (const bool isOnPaper : {false, true}) {
      // A circle has no end that could be stretched.
      if (std::wstring_view(*kind.geometry.begin()).starts_with(L"circle")) continue;
      SCOPED_TRACE(std::string(kind.name) + (isOnPaper ? " on paper" : ""));
      type({L"model", L"erase all", L""});
      draw(kind);
      seen = isOnPaper ? openPaper() : KxGeMatrix3d();
      measure(kind);
      const KxGePoint3d end = kind.points[firstEnd(kind)];
      const KxGeVector3d around{1, 1, 0};
      host.machine.user.does(L"model");
      // The window reaches 1 around the end, far enough from the other points to catch this one
      // only. For the corner that is 59,19 to 61,21.
      host.machine.user.does(L"stretch " + written(end - around) + L" " + written(end + around) + L" 0,0 " +
                             written(KxGePoint3d() + kEndMove));
      host.commandLine.run();
      check(kind, withAnEndMoved(kind), seen);
    }
}

}  // namespace
