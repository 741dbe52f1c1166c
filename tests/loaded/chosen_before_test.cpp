/*
 * Plays 1500 random actions in two drawings and compares the host with a simple model after each
 * one. The model, Expected, is kept for each drawing and holds its circles, the chosen ones and
 * the states that U returns to. Commands named PROBE with different flags report which circles
 * they were given and add new ones; act chooses what to do and updates the model along with the
 * host, and check compares both.
 */
#include <map>
#include <set>

#include "host/kxcore/choice.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "kxcore/menu_macro.h"
#include "kxcore/modeless_operation.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/services.h"
#include "strings/format.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

using namespace KxCommandFlags;

using Numbers = std::set<int>;  // of circles, which stand in a row by them

int numberOf(KxDbObjectId id) {
  return static_cast<int>(std::lround(KxDbObjectPointer<KxDbCircle>(id)->center().x / 10));
}

Numbers numbersOf(const std::vector<KxDbObjectId>& ids) {
  Numbers numbers;
  for (const KxDbObjectId id : ids) numbers.insert(numberOf(id));
  return numbers;
}

// Circle 4 stands at 40,0 with radius 1, so numberOf gets 4 back from its center, and click hits
// its edge at 41,0. Neighbours are too far apart to be picked by mistake.
void addCircle(int number) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(
      kxdbHostApplicationServices()->workingDatabase()->modelSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
  circle->setCenter({number * 10.0, 0, 0});
  circle->setRadius(1);
  space->appendKxDbEntity(circle.get());
}

// What a command is to do when it runs next, and what it was given.
struct {
  std::vector<int> adds;
  Numbers given;
} probe;

// Asks before it adds, so the new circles can't be among those it was given. The command takes no
// arguments, hence the global probe: adds is filled before the run and given is read after it.
void runProbe() {
  probe.given = numbersOf(Host::current().selection.ask());
  for (const int number : probe.adds) addCircle(number);
}

// What the user expects of one drawing.
struct Expected {
  Numbers circles, chosen;
  std::vector<Numbers> past;  // before each step that U takes back
  // Tells whether the next change may join the last step: Empty after a bracket without changes so
  // far, Filled once the bracket has its entry in past.
  enum class Bracket { None, Empty, Filled } last = Bracket::None;

  // From no circles, bracket({0}) stores the empty set and becomes Filled. A joining change to {0,
  // 1} then stores nothing, so one undo leads back to no circles. Without a bracket, even a
  // joining change gets a step of its own.
  void change(const Numbers& now, bool joins) {
    // Must come first: a command that changes nothing makes no step and doesn't close the bracket
    // either.
    if (now == circles) return;
    if (!joins) last = Bracket::None;
    if (last != Bracket::Filled) past.push_back(circles);
    if (last == Bracket::Empty) last = Bracket::Filled;
    circles = now;
  }
  void bracket(const Numbers& now) {
    last = Bracket::Empty;
    change(now, true);
  }
  void undo() {
    if (past.empty()) return;
    circles = past.back();
    past.pop_back();
    last = Bracket::None;
  }
  Numbers living() const {
    Numbers all;
    std::set_intersection(chosen.begin(), chosen.end(), circles.begin(), circles.end(),
                          std::inserter(all, all.end()));
    return all;
  }
};

class ChosenBefore : public CommandTest {
 protected:
  ChosenBefore() {
    for (const int flags : kFlags)
      host.commands.addCommand(L"TEST", probeName(flags).c_str(), probeName(flags).c_str(), flags, runProbe,
                               nullptr);
  }
  // The commands are removed while the host of the test is still there, before the base class
  // tears down.
  void TearDown() override {
    for (const int flags : kFlags) host.commands.removeCommand(L"TEST", probeName(flags).c_str());
    CommandTest::TearDown();
  }

  static std::wstring probeName(int flags) { return text::format(L"PROBE%d", flags); }

  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  // A drawing seen for the first time gets an empty model, so it has to start without circles.
  Expected& expected() { return expected_[host.documents.current()]; }
  bool picksFirst() const { return host.variables.integer(L"PICKFIRST") != 0; }

  // Numbers go on across both drawings and aren't used again after an erase or undo, so an old
  // circle can't be mistaken for a new one.
  std::vector<int> newNumbers(int count) {
    std::vector<int> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(next_++);
    return numbers;
  }

  // As the user or as a menu does it. It asks only where nothing was chosen for it.
  void run(const std::wstring& name, bool asks) {
    if (below(2))
      kxedMenuMacro((L"^C^C_" + name).c_str(), false, true);
    else
      user({name.c_str()});
    // The empty line answers the question for objects with none. It is given only where the model
    // expects that question.
    if (asks) user({L""});
    type({});
  }

  void click() {
    Expected& now = expected();
    if (now.circles.empty()) return;
    const int number = *std::next(now.circles.begin(), below(static_cast<int>(now.circles.size())));
    type({text::format(L"!pick %d,0", number * 10 + 1).c_str()});
    if (picksFirst()) now.chosen.insert(number);
  }

  void runAny() {
    Expected& now = expected();
    const int flags = kFlags[below(static_cast<int>(std::size(kFlags)))];
    // A command is offered the choice only if its flags take it and PICKFIRST is on; otherwise it
    // must ask, and gets nothing.
    const Numbers offered = flags & kTakesChoice && picksFirst() ? now.living() : Numbers();
    probe.adds = newNumbers(below(3));
    run(probeName(flags), offered.empty());
    EXPECT_EQ(probe.given, offered);
    Numbers after = now.circles;
    after.insert(probe.adds.begin(), probe.adds.end());
    now.change(after, flags & kNoOwnStep);
    if (!(flags & kKeepsChoice)) now.chosen.clear();
  }

  // With nothing offered, ERASE asks, gets the empty line and leaves the circles alone, but the
  // choice is cleared all the same.
  void erase() {
    Expected& now = expected();
    const Numbers offered = picksFirst() ? now.living() : Numbers();
    run(L"ERASE", offered.empty());
    Numbers after = now.circles;
    for (const int number : offered) after.erase(number);
    now.change(after, false);
    now.chosen.clear();
  }

  // However many inner operations there are, from none to two, the outer one makes them a single
  // step. Without any circle the bracket stays Empty, and a following command with kNoOwnStep may
  // fill it.
  void changeOutsideOfCommands() {
    Expected& now = expected();
    Numbers after = now.circles;
    kxedSendModelessOperationStart(L"outer");
    for (const int number : newNumbers(below(3))) {
      kxedSendModelessOperationStart(L"inner");
      addCircle(number);
      kxedSendModelessOperationEnded(L"inner");
      after.insert(number);
    }
    kxedSendModelessOperationEnded(L"outer");
    now.bracket(after);
  }

  void act() {
    switch (below(12)) {
      case 0:
        type({L"!esc"});
        expected().chosen.clear();
        return;
      case 1:
        run(L"U", false);
        expected().undo();
        expected().chosen.clear();
        return;
      case 2:
        // Relies on there being two drawings, which the test sees to before its first step.
        host.documents.activate(host.documents.all()[static_cast<std::size_t>(below(2))].get());
        return;
      case 3:
        // On in two of three cases, so that choosing first is tried more often than not.
        host.variables.set(L"PICKFIRST", static_cast<short>(below(3) > 0));
        return;
      case 4:
        return erase();
      case 5:
      case 6:
        return changeOutsideOfCommands();
      case 7:
      case 8:
      case 9:
        return click();
      default:
        return runAny();
    }
  }

  void check() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
    const KxArray<KxDbObjectId> ids = space->entityIds();
    EXPECT_EQ(numbersOf({ids.begin(), ids.end()}), expected().circles);
    EXPECT_EQ(numbersOf(host.selection.choice().gripped()), expected().living());
  }

 private:
  static constexpr int kFlags[] = {0,
                                   kTakesChoice,
                                   kKeepsChoice,
                                   kTakesChoice | kKeepsChoice,
                                   kNoOwnStep,
                                   kNoOwnStep | kTakesChoice | kKeepsChoice};

  RandomNumbers random_;
  std::map<const Document*, Expected> expected_;
  int next_ = 0;
};

TEST_F(ChosenBefore, IsAsTheUserExpectsItWhateverHeDoes) {
  host.documents.create();
  // Stops at the first failure, since the model and the host would differ from then on and each
  // later step would fail too.
  for (int i = 0; i < 1500 && !HasFailure(); ++i) {
    act();
    check();
    if (HasFailure()) ADD_FAILURE() << "in step " << i;
  }
}

}  // namespace
