/*
 * Types the magnifier command into the test host and checks which calls reach the drawing surface,
 * in their order. The fixture counts the message hooks before a test starts, so that a test can
 * tell whether the magnifier has added its own or taken it away. Mouse moves go through that hook
 * and show whether the magnifier still follows.
 */
#include "host/frame/host_window.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/loaded_module.h"
#include "host/view/drawing_view.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "tests/support/command_test.h"

namespace {

class Magnifier : public CommandTest {
 protected:
  bool isShown() const { return drawing.view.surface.magnifierShown(); }
  std::size_t hooks() const { return host.machine.pump.hooks.size(); }
  std::wstring moves(const wchar_t* step) { return callsOf({step}); }

  // Set while the fixture is built, before a command has run, so it holds just the hooks that were
  // there without the magnifier.
  const std::size_t hooksBefore = hooks();
};

TEST_F(Magnifier, FollowsTheMouseUntilItIsSwitchedOff) {
  host.variables.set(L"MAGMODE", short{4});
  type({L"!move 30 40"});
  EXPECT_EQ(callsOf({L"magnifier"}),
            L"refreshView(0, 0); startMagnifier(30, 40, 1, 1, 0, 0); setMagnifierView(30, 40, 2); "
            L"refreshView(0, 0); ");
  EXPECT_EQ(moves(L"!move 50 60"), L"moveMagnifier(50, 60); ");
  EXPECT_EQ(moves(L"!move -5 6"), L"") << "outside the view";
  PostMessageW(host.frame.handle(), WM_ACTIVATEAPP, 0, 0);
  PostMessageW(host.frame.handle(), WM_ACTIVATEAPP, 1, 0);
  // Losing the activation gives state 1 and getting it back gives state 2. Neither ends the
  // magnifier, so the next command still switches it off with state 0.
  EXPECT_EQ(callsOf({}), L"setMagnifierState(1); setMagnifierState(2); ");
  EXPECT_EQ(callsOf({L"magnifier"}), L"setMagnifierState(0); refreshView(0, 0); ");
  EXPECT_FALSE(isShown());
  EXPECT_EQ(moves(L"!move 70 80"), L"");
  EXPECT_NE(shown().find(L" ON"), std::wstring::npos);
  EXPECT_NE(shown().find(L" OFF"), std::wstring::npos);
}

TEST_F(Magnifier, EndsForGoodInAViewThatIsNotPlane) {
  type({L"magnifier", L"shade"});
  // The shaded view is noticed at the next mouse move, not when the mode changes.
  EXPECT_EQ(moves(L"!move 1 2"), L"setMagnifierState(0); ");
  EXPECT_NE(shown().find(L"\n'MAGNIFIER OFF"), std::wstring::npos);
  EXPECT_EQ(hooks(), hooksBefore);
  EXPECT_EQ(moves(L"!move 3 4"), L"");
  EXPECT_EQ(callsOf({L"magnifier"}), L"") << "nor does it start there";
  drawing.view.surface.views.current().setMode(0);
  type({L"magnifier"});
  EXPECT_EQ(hooks(), hooksBefore + 1);
}

TEST_F(Magnifier, LeavesNoHookWhenTheModuleGoes) {
  type({L"magnifier"});
  EXPECT_TRUE(isShown());
  module.reset();
  EXPECT_EQ(moves(L"!move 1 2"), L"");
}

}  // namespace
