/*
 * Plays up to 80 random edits through typed commands and, after each one, compares the live
 * entities with a model that has foretold the outcome. An edit picks its targets and places, types
 * the command, and gives change() an altered copy of the model unless the user gave up; undo and
 * redo only move at_ through states_. check() pairs things with entities by order, so the model
 * has to append things in the order in which the drawing does. The ids it reads are those by which
 * the next edit selects.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "host/view/pick_window.h"
#include "kxdb/block.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/associativity/dimension_test.h"
#include "tests/loaded/associativity/hung_points.h"
#include "tests/support/random_numbers.h"

namespace {

using namespace hung_points;

// A user who edits lines, blocks and dimensions, beside a model that knows which point hangs on what.
class RandomEditsTest : public DimensionTest {
 protected:
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  KxGePoint3d place() { return {below(400000) / 1000.0, below(290000) / 1000.0, 0}; }
  KxGeVector3d way() { return place() - place(); }

  // The reference dies once change() resizes or extends states_, so the edits alter a copy.
  Things& now() { return states_[at_]; }
  Chosen choose() {
    Chosen chosen;
    // Empty slots are passed over and about one in three of the rest is taken. The result may be
    // empty, and then the callers type nothing.
    for (int i = 0; i < static_cast<int>(now().size()); ++i)
      if (thing(now(), i) && below(3) == 0) chosen.insert(i);
    return chosen;
  }

  // Does the steps, sometimes with a zoom between them. True when the user gave up. "previous" are the chosen
  // ones.
  bool run(const std::wstring& command, const Chosen& chosen, std::vector<std::wstring> steps) {
    host.selection.previous.clear();
    for (const int i : chosen) host.selection.previous.push_back(ids_[static_cast<std::size_t>(i)]);
    const bool givesUp = below(8) == 0;
    const int waits = static_cast<int>(steps.size());
    const int first = command == L"block" ? 1 : 0;  // its name may be any text
    // Lies before some answer, never after the last, so a user who gives up leaves at least one
    // answer out and the command can't finish before the escape. Of the three answers to "block",
    // it is the second or third.
    const auto insertAt = steps.begin() + first + below(waits - first);
    if (givesUp)
      steps.erase(insertAt, steps.end());
    else if (below(4) == 0)
      steps.insert(insertAt, {L"'zoom", L"!esc"});
    else if (below(4) == 0 && command != L"stretch")  // which may change nothing else
      steps.insert(insertAt, L"'zoom e");
    if (givesUp) steps.push_back(L"!esc");
    steps.insert(steps.begin(), command);
    for (const std::wstring& step : steps) {
      log_ += step + L"|";
      host.machine.user.does(step);
      if (step == L"previous") host.machine.user.does(L"");
    }
    log_ += L"\n";
    host.commandLine.run();
    return givesUp;
  }

  // Drops what had been undone, as a new edit leaves nothing to redo. With three states and at_ at
  // 1, at_ becomes 2, the third state goes and the new one takes its place.
  void change(Things things) {
    states_.resize(++at_);
    states_.push_back(std::move(things));
  }

  void drawLine() {
    const KxGePoint3d from = place(), to = place();
    type({(L"line " + written(from) + L" " + written(to)).c_str(), L""});
    Things things = now();
    things.push_back(Thing{.segments = {{from, to}}});
    change(std::move(things));
  }

  void measure() {
    Thing made{.isDimension = true};
    std::vector<Thing::Hook> ends;
    for (int i = 0; i < static_cast<int>(now().size()); ++i)
      if (thing(now(), i))
        for (int s = 0; s < static_cast<int>(thing(now(), i)->segments.size()); ++s)
          ends.push_back({i, s, below(2)});
    // A point is left free one time in five, or when there is nothing to hang on. Otherwise hung()
    // gives the exact end, and typing that place is what attaches the dimension.
    for (int p = 0; p < 2; ++p) {
      made.points[p] = place();
      if (ends.empty() || below(5) == 0) continue;
      made.hooks[p] = ends[static_cast<std::size_t>(below(static_cast<int>(ends.size())))];
      made.points[p] = hung(now(), *made.hooks[p]);
    }
    if (run(L"dimaligned", {}, {written(made.points[0]), written(made.points[1]), written(place())})) return;
    Things things = now();
    things.push_back(std::move(made));
    change(std::move(things));
  }

  void moveOrCopy(bool copies) {
    const Chosen chosen = choose();
    const KxGePoint3d from = place(), to = place();
    if (chosen.empty() || run(copies ? L"copy" : L"move", chosen, {L"previous", written(from), written(to)}))
      return;
    Things things = now();
    // Only the copies are moved then, and the originals stay. follow() comes after, when what the
    // dimensions hang on has its new place.
    const Chosen changed = copies ? copy(things, chosen) : chosen;
    transform(things, changed, KxGeMatrix3d::translation(to - from));
    follow(things, changed);
    change(std::move(things));
  }

  void mirror() {
    const Chosen chosen = choose();
    const bool inPlace = below(2) == 0;
    // A second point straight above makes the mirror line upright, so x becomes 2 * on.x - x: with
    // on.x at 100, 130 goes to 70. Answering yes removes the originals, which the model shows by
    // changing them in place.
    const KxGePoint3d on = place(), above{on.x, on.y + 1, 0};
    if (chosen.empty() ||
        run(L"mirror", chosen, {L"previous", written(on), written(above), inPlace ? L"yes" : L"no"}))
      return;
    Things things = now();
    const Chosen changed = inPlace ? chosen : copy(things, chosen);
    transform(things, changed, {{{-1, 0, 0, 2 * on.x}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}});
    follow(things, changed);
    change(std::move(things));
  }

  void eraseSome() {
    const Chosen chosen = choose();
    if (chosen.empty() || run(L"erase", chosen, {L"previous"})) return;
    Things things = now();
    erase(things, chosen);
    change(std::move(things));
  }

  void makeBlock() {
    const Chosen chosen = choose();
    const KxGePoint3d base = place();
    if (chosen.empty() ||
        run(L"block", chosen, {text::format(L"part%d", ++blocks_), written(base), L"previous"}))
      return;
    Things things = now();
    // Takes the segments before erase() empties the slots they are in. The block goes to the end,
    // where the drawing puts its reference.
    Thing block{.insertion = base};
    for (const int i : chosen)
      block.segments.insert(block.segments.end(), thing(things, i)->segments.begin(),
                            thing(things, i)->segments.end());
    erase(things, chosen);
    things.push_back(std::move(block));
    change(std::move(things));
  }

  void stretch() {
    const KxGePoint3d a = place(), b = place();
    const KxGeVector3d by = way();
    const auto isInside = [&](const KxGePoint3d& p) {
      return p.x >= std::min(a.x, b.x) && p.x <= std::max(a.x, b.x) && p.y >= std::min(a.y, b.y) &&
             p.y <= std::max(a.y, b.y);
    };
    const PickWindow window(a, b);
    Things things = now();
    Chosen changed;
    for (int i = 0; i < static_cast<int>(things.size()); ++i) {
      if (!thing(things, i)) continue;
      Thing& stretched = *thing(things, i);
      std::vector<KxGePoint3d*> own;
      if (stretched.isDimension) own = {&stretched.points[0], &stretched.points[1]};
      if (!stretched.isDimension && !stretched.insertion)
        own = {&stretched.segments[0].from, &stretched.segments[0].to};
      // A block's base is any place and may lie far from its segments, so the window can hold the
      // insertion point without touching what is seen. Both are needed for it to move.
      const bool isSeenInside = window.containsSomeOf(ids_[static_cast<std::size_t>(i)]);
      if (stretched.insertion && isInside(*stretched.insertion) && isSeenInside) {
        transform(things, {i}, KxGeMatrix3d::translation(by));
        changed.insert(i);
      }
      // The model doesn't keep where the dimension line is, so it is asked of the drawing, before
      // the command moves it.
      const auto* dimension = liveObject<KxDbAlignedDimension>(ids_[static_cast<std::size_t>(i)]);
      if (dimension && isInside(dimension->dimLinePoint())) changed.insert(i);
      for (KxGePoint3d* point : own) {
        if (!isInside(*point)) continue;
        *point = *point + by;
        changed.insert(i);
      }
    }
    // The command is typed even if nothing should change, but then no state is added, since there
    // will be nothing to undo.
    if (run(L"stretch", {}, {written(a), written(b), written({}), written(KxGePoint3d() + by)}) ||
        changed.empty())
      return;
    // What a dimension follows and can't be stretched keeps it.
    for (const int i : changed)
      for (int p = 0; p < 2; ++p)
        if (thing(things, i)->hooks[p])
          thing(things, i)->points[p] = hung(things, *thing(things, i)->hooks[p]);
    follow(things, changed);
    change(std::move(things));
  }

  void act() {
    switch (below(14)) {
      case 0:
      case 1:
        return drawLine();
      case 2:
      case 3:
      case 4:
        return measure();
      case 5:
      case 6:
        return moveOrCopy(false);
      case 7:
        return now().size() < 40 ? moveOrCopy(true) : eraseSome();
      case 8:
        return now().size() < 40 ? mirror() : eraseSome();
      case 9:
        return eraseSome();
      case 10:
        return below(3) ? drawLine() : makeBlock();
      case 11:
        return stretch();
      case 12:
        type({L"u"});
        log_ += L"u\n";
        if (at_ > 0) --at_;
        return;
      default:
        type({L"redo"});
        log_ += L"redo\n";
        if (at_ + 1 < states_.size()) ++at_;
    }
  }

  // The entities of the space by their places in the model.
  void readIds() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    const KxArray<KxDbObjectId> live = space->entityIds();
    // An empty slot gets a null id and takes no entity, which keeps the later indices right.
    // Entities left over at the end fail.
    int next = 0;
    ids_.clear();
    for (const std::optional<Thing>& left : now())
      ids_.push_back(left && next < live.length() ? live[next++] : KxDbObjectId());
    ASSERT_EQ(next, live.length());
  }

  void check() {
    readIds();
    for (std::size_t i = 0; i < now().size(); ++i) {
      if (!now()[i]) continue;
      const Thing& wanted = *now()[i];
      if (const auto* line = liveObject<KxDbLine>(ids_[i])) {
        expectPoint(line->startPoint(), wanted.segments.at(0).from, "line");
        expectPoint(line->endPoint(), wanted.segments.at(0).to, "line");
      }
      const auto* dimension = liveObject<KxDbAlignedDimension>(ids_[i]);
      ASSERT_EQ(dimension != nullptr, wanted.isDimension);
      if (!dimension) continue;
      expectPoint(dimension->xLine1Point(), wanted.points[0], "first");
      expectPoint(dimension->xLine2Point(), wanted.points[1], "second");
      // 1 stands for the first point and 2 for the second, so a dimension attached at both gives
      // 3.
      EXPECT_EQ(following(*dimension), (wanted.hooks[0] ? 1 : 0) + (wanted.hooks[1] ? 2 : 0));
    }
    expectFiniteNumbers();
  }

  void expectFiniteNumbers() {
    for (const KxDbObjectId& id : ids_) {
      const auto* object = liveObject<KxDbObject>(id);
      if (!object) continue;
      // Goes through all that the record holds, and so finds a number gone wrong in a field that
      // check() doesn't read. Values of other types count as 0.
      for (const StoredValue& value : ObjectRecord(*object).values) {
        const auto* number = std::get_if<double>(&value);
        const auto* point = std::get_if<KxGePoint3d>(&value);
        EXPECT_TRUE(std::isfinite(number ? *number : point ? point->asVector().length() : 0));
      }
    }
  }

  RandomNumbers random_;
  // One empty state to begin with, so now() works before the first edit.
  std::vector<Things> states_{1};
  std::size_t at_ = 0;
  std::vector<KxDbObjectId> ids_;
  std::wstring log_;
  int blocks_ = 0;
};

TEST_F(RandomEditsTest, DimensionsHangOnWhatTheyWereAttachedTo) {
  for (int i = 0; i < 80 && !HasFailure(); ++i) {
    act();
    check();
  }
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
