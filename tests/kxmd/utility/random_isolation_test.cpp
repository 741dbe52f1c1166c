/*
 * Performs random commands on a drawing of circles and keeps a plain list of what should have
 * become of each circle. Every action changes the drawing and the list alike, then check()
 * compares the two. The list is kept as a history of states, in which an undo goes one step back,
 * so an action must add a state exactly when the drawing gets something to undo.
 */
#include <iostream>
#include <set>

#include "access/modeless_operation.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxgi/replay.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Stands for one circle; its number is also its radius, which is how the two are matched. isSaved
// is set only together with isHidden.
struct Round {
  int number;
  int layer;
  bool isHidden = false;
  bool isSaved = false;  // that it is hidden
  friend bool operator==(const Round&, const Round&) = default;
};
struct State {
  std::vector<Round> all;
  // Indexed by layer number; the actions use 1 and 2, so entry 0 stays false.
  bool isFrozen[3] = {}, isLocked[3] = {};
  friend bool operator==(const State&, const State&) = default;
};

// Circles of different sizes on three layers.
class RandomIsolation : public CommandTest {
 protected:
  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  State& now() { return states[at]; }
  void change(const State& next) {
    // An action without effect must not add a step, or later undos would be off by one.
    if (next == now()) return;
    // Drops the states that were undone, then appends. With four states and at 1, two are kept,
    // the new one becomes the third and at is 2. Pass a copy, not an element of states.
    states.resize(++at);
    states.push_back(next);
  }
  KxDbDatabase& open() { return *host.documents.current()->database; }

  static int numberOf(KxDbObjectId id) {
    return static_cast<int>(std::lround(liveObject<KxDbCircle>(id)->radius()));
  }
  template <typename Ids>
  static std::set<int> numbers(const Ids& ids) {
    std::set<int> found;
    for (const KxDbObjectId& id : ids) found.insert(numberOf(id));
    return found;
  }
  template <typename Wanted>
  std::set<int> those(Wanted wanted) {
    std::set<int> found;
    for (const Round& round : now().all)
      if (wanted(round)) found.insert(round.number);
    return found;
  }

  void check() {
    const State& state = now();
    // Shown means neither hidden nor on a frozen layer, whereas the selection below is expected to
    // include circles on frozen layers.
    EXPECT_EQ(numbers(shownEntities(open())),
              those([&](const Round& round) { return !round.isHidden && !state.isFrozen[round.layer]; }));
    type({L"ai_selall"});
    EXPECT_EQ(numbers(host.documents.current()->context.choice.forCommand()),
              those([](const Round& round) { return !round.isHidden; }));
  }

  // Chooses some of what isn't hidden.
  std::set<int> choose() {
    std::vector<KxDbObjectId> chosen;
    std::set<int> found;
    for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(open().modelSpaceId())->entityIds())
      for (const Round& round : now().all)
        if (round.number == numberOf(id) && !round.isHidden && below(3) == 0) {
          chosen.push_back(id);
          found.insert(round.number);
        }
    host.documents.current()->context.choice.set(chosen);
    return found;
  }

  void hide(bool isolates) {
    const bool isSaved = below(2);
    host.variables.set(L"OBJECTISOLATIONMODE", static_cast<short>(isSaved));
    const std::set<int> chosen = choose();
    type({isolates ? L"isolateobjects" : L"hideobjects", chosen.empty() ? L"" : L"!esc"});
    State next = now();
    for (Round& round : next.all)
      if (!chosen.empty() && chosen.contains(round.number) != isolates && !round.isHidden &&
          !next.isFrozen[round.layer])
        round.isHidden = true, round.isSaved = isSaved;
    change(next);
  }

  void drawOn(int layer) {
    KxDbObjectId id;
    KxDbObjectPointer<KxDbLayerTable>(open().symbolTableId(KxDbLayerTable::desc()))
        ->getIdAt(std::to_wstring(layer), id);
    // Declared first, so it ends last, after the circle and the block are closed.
    const ModelessOperation step(L"draw");
    const KxDbObjectPointer<KxDbBlockTableRecord> space(open().modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
    space->appendKxDbEntity(circle.get());
    // The counter never goes back, even after an undo, so no number is used twice.
    circle->setRadius(++last);
    circle->setLayer(id);
  }

  void act() {
    State next = now();
    const int layer = 1 + below(2);
    const std::wstring name = std::to_wstring(layer);
    switch (below(10)) {
      case 0:
      case 1:
        drawOn(layer);
        // drawOn() has to run first, since it sets last.
        next.all.push_back({last, layer});
        return change(next);
      case 2:
        return hide(true);
      case 3:
      case 4:
        return hide(false);
      case 5:
        type({L"unisolateobjects"});
        for (Round& round : next.all) round.isHidden = round.isSaved = false;
        return change(next);
      case 6: {
        const std::set<int> chosen = choose();
        type({L"erase", chosen.empty() ? L"" : L"!esc"});
        std::erase_if(next.all, [&](const Round& round) {
          // Chosen circles on a locked layer survive the erase command.
          return chosen.contains(round.number) && !next.isLocked[round.layer];
        });
        return change(next);
      }
      case 7:
        type({L"u"});
        // At 0 there is nothing left to undo. The later states remain until change() drops them.
        if (at > 0) --at;
        return;
      case 8:
        if (below(2)) {
          // Flipped first, so the new value decides which command is typed.
          next.isFrozen[layer] = !next.isFrozen[layer];
          type({(std::wstring(next.isFrozen[layer] ? L"-layer freeze " : L"-layer thaw ") + name).c_str(),
                L""});
          return change(next);
        }
        next.isLocked[layer] = !next.isLocked[layer];
        type(
            {(std::wstring(next.isLocked[layer] ? L"-layer lock " : L"-layer unlock ") + name).c_str(), L""});
        return change(next);
      default:
        type({L"qsave", L"close", L"open", L"plan", L""});
        // What was hidden for the session alone is visible again after opening, and undo can't go
        // back beyond that, so the history starts anew.
        for (Round& round : next.all) round.isHidden = round.isSaved;
        states = {next};
        at = 0;
    }
  }

  RandomNumbers random;
  // One empty state, so that now() is valid from the start.
  std::vector<State> states{1};
  std::size_t at = 0;
  int last = 0;
};

TEST_F(RandomIsolation, ShowsWhatAPlainListSays) {
  // Opening the drawing again leaves the creation of the layers out of reach of the undos to come.
  type(
      {L"-layer new 1", L"", L"-layer new 2", L"", L"saveas", L"plan", L"", L"close", L"open", L"plan", L""});
  // Ends at the first failure, so the last 4000 characters printed below show what led to it.
  for (int i = 0; i < 120 && !HasFailure(); ++i) {
    act();
    check();
  }
  if (HasFailure()) {
    const std::wstring all = shown();
    std::cerr << text::toUtf8(all.substr(all.size() - std::min<std::size_t>(all.size(), 4000)));
  }
}

}  // namespace
