/*
 * Plays a user who takes random steps in two drawings, and compares the lines found after each
 * step with a reckoning kept beside them. act() picks a step, which types its command through
 * run() and works out by matrices where the lines must now lie; check() holds the current drawing
 * against that. The reckoning is filed by the state at which the drawing's own journal stands, so
 * undoing and redoing need no arithmetic: they lead back to a list filed before. What was copied
 * last is shared by both drawings. After a failure the log of the steps is printed.
 */
#include <algorithm>
#include <map>

#include "host/kxcore/selection.h"
#include "host/kxcore/system.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxcore/coordinates.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/random_numbers.h"
#include "win/files.h"

namespace {

// In a Thing the ends are in world coordinates, in copied_ they are in user coordinates.
struct Line {
  KxGePoint3d from, to;
};
using Lines = std::vector<Line>;

Line operator*(const KxGeMatrix3d& m, const Line& line) { return {m * line.from, m * line.to}; }

// What a drawing has and had, by where each object lies now or lay at its end.
struct Thing {
  int number;
  Line line;
  // Erased things stay in the list, so that oops brings them back at their old place in the order
  // on which check() relies.
  bool isErased = false;
};
using Things = std::vector<Thing>;
struct State {
  Things things;
  // The numbers of what was erased last, for oops. They belong to the state, so u also puts back
  // the earlier ones.
  std::vector<int> lastErased = {};
};

// A user who copies, cuts and pastes between two drawings, beside lists of what lies where.
class RandomCopiesTest : public ClipboardTest {
 protected:
  struct Model {
    Document* document = nullptr;
    std::map<unsigned, State> states;  // by the steps of the drawing's own history
  };

  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  // Tenths from 0 to 399.9 and from 0 to 289.9, in user coordinates. The braces make sure that x
  // is drawn before y.
  KxGePoint3d place() { return {below(4000) / 10.0, below(2900) / 10.0, 0}; }

  Model& model() { return models_[static_cast<std::size_t>(at_)]; }
  // Names the last step that is done, or 0 when none is. Commands move this, and with it what
  // state() and things() give, so callers copy the list before they run one.
  unsigned stateNow() {
    const Journal& journal = model().document->database->state().journal;
    return journal.done() ? journal.steps()[journal.done() - 1].state : 0;
  }
  State& state() { return model().states[stateNow()]; }
  Things& things() { return state().things; }

  static KxGeMatrix3d ucs() {
    KxGeMatrix3d ucsToWorld;
    kxdbUcsMatrix(ucsToWorld, &open());
    return ucsToWorld;
  }

  // Does the steps, or gives up at one of them; answers whether it did them all.
  bool run(std::vector<std::wstring> steps, bool mayGiveUp = true) {
    const State before = state();
    const bool givesUp = mayGiveUp && steps.size() > 1 && below(8) == 0;
    if (givesUp) {
      // Keeps at least the command and drops at least the last step: of four steps, one to three
      // are typed before the Esc.
      steps.resize(static_cast<std::size_t>(1 + below(static_cast<int>(steps.size()) - 1)));
      steps.push_back(L"!esc");
    }
    for (const std::wstring& step : steps) {
      log_ += step + L"|";
      host.machine.user.does(step);
    }
    log_ += L"\n";
    type({});
    // Files the old list under a state that has none yet. A list that is already there stays,
    // which keeps u and redo right. Where lines have changed, the caller then overwrites it with
    // becomes().
    model().states.try_emplace(stateNow(), before);  // a cancelled paste leaves its block
    return !givesUp;
  }

  // After a command that may have changed the drawing.
  void becomes(Things next) { things() = std::move(next); }

  void draw() {
    const Things before = things();
    const KxGePoint3d from = place(), to = place();
    run({L"line " + typed(from) + L" " + typed(to), L""}, false);
    Things next = before;
    next.push_back({++last_, ucs() * Line{from, to}});
    becomes(next);
  }

  static std::wstring typed(const KxGePoint3d& point) {
    // Seventeen digits bring a double back unchanged, so the typing adds no error of its own.
    return text::format(L"%.17g,%.17g", point.x, point.y);
  }

  // Some of the live ones, by their places in the list.
  std::vector<std::size_t> choose() {
    std::vector<std::size_t> chosen;
    const std::vector<KxDbObjectId> ids = liveIds();
    host.selection.previous.clear();
    std::size_t live = 0;
    for (std::size_t i = 0; i < things().size(); ++i) {
      if (things()[i].isErased) continue;
      // Taken before the dice decide, so that ids stay in step with the live things. This rests on
      // the drawing giving its objects in the order of the list; at() throws if it has too few.
      const KxDbObjectId id = ids.at(live++);
      if (below(3)) continue;
      chosen.push_back(i);
      host.selection.previous.push_back(id);
    }
    return chosen;
  }
  static std::vector<KxDbObjectId> liveIds() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open().currentSpaceId());
    const auto ids = space->entityIds();
    return {ids.begin(), ids.end()};
  }

  void eraseThings(const std::vector<std::size_t>& chosen, const Things& before) {
    Things next = before;
    // This is already the state after the command, where run() has put a copy of the old numbers.
    state().lastErased.clear();
    for (const std::size_t i : chosen) {
      next[i].isErased = true;
      state().lastErased.push_back(next[i].number);
    }
    becomes(next);
  }

  void erase() {
    const Things before = things();
    const auto chosen = choose();
    if (!chosen.empty() && run({L"erase", L"previous", L""})) eraseThings(chosen, before);
  }

  // The lower left corner as the view shows the lines, in user coordinates.
  KxGePoint3d cornerOf(const Lines& world) {
    const KxGeMatrix3d view = model().document->view.surface.gsView()->viewingMatrix();
    KxGePoint3d least{1e300, 1e300, 1e300};
    for (const Line& line : world)
      for (const KxGePoint3d& end : {line.from, line.to}) {
        const KxGePoint3d seen = view * end;
        least = {std::min(least.x, seen.x), std::min(least.y, seen.y), std::min(least.z, seen.z)};
      }
    KxGePoint3d corner = ucs().inverse() * (view.inverse() * least);
    corner.z = 0;
    return corner;
  }

  void copy() {
    const Things before = things();
    const auto chosen = choose();
    if (chosen.empty()) return;
    const int kind = below(3);
    Lines world;
    for (const std::size_t i : chosen) world.push_back(before[i].line);
    KxGePoint3d base = place();
    std::vector<std::wstring> steps{kind == 0 ? L"copyclip" : kind == 1 ? L"cutclip" : L"copybase"};
    if (kind == 2) steps.push_back(typed(base));
    if (kind != 2) base = cornerOf(world);
    steps.insert(steps.end(), {L"previous", L""});
    // One copy in twelve finds the clipboard taken, and one in twelve of the others fails at its
    // first write. The reckoning then keeps the earlier copy, and a cut erases nothing.
    const bool isTaken = below(12) == 0, isFull = !isTaken && below(12) == 0;
    host.machine.clipboard.isTaken = isTaken;
    if (isFull) host.machine.files.failNth(Files::Operation::Write, 1);
    if (isTaken || isFull) log_ += L"(fails) ";
    // run() stands first because the steps must be typed even when they are bound to fail.
    const bool isDone = run(steps) && !isTaken && !isFull;
    host.machine.clipboard.isTaken = false;
    host.machine.files.failNth(Files::Operation::Write, 0);
    if (!isDone) return;
    copied_.clear();
    // Kept in user coordinates, since a paste puts them into whatever user coordinates are set by
    // then.
    for (const Line& line : world) copied_.push_back(ucs().inverse() * line);
    copiedFrom_ = ucs();
    base_ = base;
    source_ = model().document;
    if (kind == 1) eraseThings(chosen, before);
  }

  void addPasted(const Things& before, const KxGeMatrix3d& copiedToWorld) {
    Things next = before;
    for (const Line& line : copied_) next.push_back({++last_, copiedToWorld * line});
    becomes(next);
  }

  void paste() {
    const Things before = things();
    // Counts erased things too, and so bounds a list that pasting its own copies would keep
    // multiplying.
    if (copied_.empty() || before.size() > 60) return;
    KxGeVector3d scale{1, 1, 1}, onObjects;
    double angle = 0;
    // Scales along the axes first, then turns. It reads the variables when it is called, so it
    // gives the options as typed so far.
    const auto linear = [&] {
      return KxGeMatrix3d::rotation(angle, KxGeVector3d::kZAxis) *
             KxGeMatrix3d::alignment({}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z});
    };
    std::vector<std::wstring> steps{L"pasteclip"};
    for (int i = below(4); i > 0; --i) {
      constexpr const wchar_t* kScales[] = {L"Scale",  L"PScale",  L"Xscale", L"PXscale",
                                            L"Yscale", L"PYscale", L"Zscale", L"PZscale"};
      const int keyword = below(11);
      if (keyword < 8) {
        // From 0.25 to 2 and never 0, so linear() has an inverse. A later option replaces an
        // earlier factor instead of multiplying it.
        const double factor = (1 + below(8)) / 4.0;
        steps.insert(steps.end(), {kScales[keyword], text::format(L"%g", factor)});
        if (keyword < 4) scale.x = factor;
        if (keyword < 2 || keyword / 2 == 2) scale.y = factor;
        if (keyword < 2 || keyword / 2 == 3) scale.z = factor;
      } else if (keyword < 10) {
        const int degrees = below(360);
        steps.insert(steps.end(), {keyword == 8 ? L"Rotate" : L"PRotate", text::format(L"%d", degrees)});
        angle = degrees * 3.14159265358979323846 / 180;
      } else {
        const KxGePoint3d picked = place();
        steps.insert(steps.end(), {L"Basepoint", typed(picked)});
        // Kept as a place on the unscaled, unturned objects, because later options may still
        // change linear(). At scale 2 a pick of 100,40 is 50,20 on the objects; if the scale then
        // becomes 0.5, a paste at 200,200 puts their base at 175,190.
        onObjects = linear().inverse() * picked.asVector();
      }
    }
    const KxGePoint3d at = place();
    steps.push_back(typed(at));
    if (!run(steps)) return;
    // Read from the right: the base goes to the origin, the objects are scaled and turned there,
    // moved so that the picked place lies at the typed point, and taken from today's user
    // coordinates to the world.
    addPasted(before, ucs() * KxGeMatrix3d::translation(at.asVector() - linear() * onObjects) * linear() *
                          KxGeMatrix3d::translation(-base_.asVector()));
  }

  void pasteAtOldPlace() {
    const Things before = things();
    if (copied_.empty() || before.size() > 60) return;
    run({L"pasteorig"});
    // In the drawing it came from, nothing is expected to be added. Elsewhere the user coordinates
    // of the copying count, not those of now.
    if (source_ != model().document) addPasted(before, copiedFrom_);
  }

  void oops() {
    Things next = things();
    const std::vector<int> lastErased = state().lastErased;
    run({L"oops"});
    for (Thing& thing : next)
      if (std::count(lastErased.begin(), lastErased.end(), thing.number)) thing.isErased = false;
    becomes(next);
  }

  void turn() {
    if (open().state().journal.canRedo()) return;  // what is redone after it makes states of its own
    if (below(3) == 0) {
      run({L"ucs world"}, false);
      return;
    }
    const Things before = things();
    run({below(2) ? L"ucs " + typed(place())
                  : text::format(L"ucs %s %d", below(3) ? L"z" : L"x", below(360))},
        false);
    becomes(before);
  }

  void look() {
    KxGsView& view = *model().document->view.surface.gsView();
    // Moves no line, but changes the corner that cornerOf() finds for the next copy.
    view.roll(below(360));
    log_ += L"(rolls)\n";
  }

  void saveAndReopen() {
    Things kept = things();
    std::erase_if(kept, [](const Thing& thing) { return thing.isErased; });
    const std::wstring name = text::format(L"C:\\copies%d.dwg", at_);
    DeleteFileW(name.c_str());
    run({L"saveas", name, L""}, false);
    // The document is about to go, so the pointer must not be compared any more. The reopened
    // drawing then counts as another one for pasteorig.
    if (source_ == model().document) source_ = nullptr;
    host.documents.close(*model().document);
    ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
    // The new history starts at state 0, with the erased things gone and nothing left for oops.
    model() = {host.documents.current(), {{0, {kept}}}};
  }

  void act() {
    switch (below(18)) {
      case 0:
      case 1:
        return draw();
      case 2:
        return erase();
      case 3:
      case 4:
      case 5:
        return copy();
      case 6:
      case 7:
      case 8:
        return paste();
      case 9:
        return pasteAtOldPlace();
      case 10:
        return oops();
      case 11:
        return turn();
      case 12:
        return look();
      case 13:
        at_ = 1 - at_;
        log_ += L"(other drawing)\n";
        return host.documents.activate(model().document);
      case 14:
        return saveAndReopen();
      default:
        // A single step, which run() never gives up. The list for the state it reaches is on file
        // already.
        run({below(2) ? L"u" : L"redo"});
    }
  }

  void check() {
    std::vector<const KxDbLine*> drawn = all<KxDbLine>();
    // Walks both lists in step, so the order counts as well as the place.
    std::size_t next = 0;
    for (const Thing& thing : things()) {
      if (thing.isErased) continue;
      ASSERT_LT(next, drawn.size());
      const KxDbLine& line = *drawn[next++];
      EXPECT_LE(line.startPoint().distanceTo(thing.line.from), 1e-6);
      EXPECT_LE(line.endPoint().distanceTo(thing.line.to), 1e-6);
    }
    ASSERT_EQ(next, drawn.size());
    // Nothing but lines may be there, so a paste that left some other object in the space is
    // noticed.
    EXPECT_EQ(liveIds().size(), drawn.size());
  }

  RandomNumbers random_;
  std::vector<Model> models_;
  int at_ = 0;
  // Counts through both drawings, so a number never stands for two things.
  int last_ = 0;
  Lines copied_;  // in the coordinates in which they were copied
  KxGeMatrix3d copiedFrom_;
  KxGePoint3d base_;
  const Document* source_ = nullptr;
  std::wstring log_;
};

TEST_F(RandomCopiesTest, LieWhereTheUserPutsThem) {
  // model() reads this from the first step on, so it is filled before anything else is done.
  models_ = {{&drawing, {}}, {&host.documents.create(), {}}};
  host.documents.activate(models_[0].document);
  host.system.ui.exchange.pictures = 0;  // they take most of the time
  for (int i = 0; i < 100 && !HasFailure(); ++i) {
    act();
    check();
  }
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
