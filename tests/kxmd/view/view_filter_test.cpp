#include "view/view_filter.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/journal.h"
#include "host/view/drawing_view.h"
#include "kxbase/error.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_wait.h"
#include "win/keys.h"
#include "win/window.h"

namespace {

std::wstring seen;

// Spins on after a release; writes down what is asked of it.
class Spinner : public CGsCmdPointTracker {
 public:
  using CGsCmdPointTracker::CGsCmdPointTracker;

  int onStart(KxGsView*) override { return 0; }
  void onEnd() override {}
  void beginDrag(KxGsView*, const KxGePoint3d&) override { seen += L"begin "; }
  void track(const KxGePoint3d&) override {
    seen += L"track ";
    if (fails) throw KxError(KstxEx::eIntegerOverflow);
  }
  void endDrag() override { seen += L"end "; }
  void onRelease(const KxGePoint3d&) override { seen += L"release "; }
  void onTick() override { seen += L"tick "; }
  bool isContinuous() const override { return continuous; }

  bool continuous = true;
  bool fails = false;
};

class ViewFilter : public DocumentTest {
 protected:
  ViewFilter() {
    seen.clear();
    auto owned = std::make_unique<Spinner>(&drawing.view);
    spinner = owned.get();
    drawing.view.setMessageFilter(new CGsCmdMsgFilter(&drawing.view, std::move(owned)));
  }

  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    seen.clear();
    user(steps);
    user({L""});
    drawing.view.modalLoop()->run();
    return seen;
  }

  Spinner* spinner;
};

TEST_F(ViewFilter, AContinuousTrackerGoesOnAfterARelease) {
  for (const bool display : {false, true}) {
    drawing.view.surface.displayMode = display;
    EXPECT_EQ(after({L"!press 10 10", L"!move 20 20", L"!release 20 20", L"!wait 100"}),
              L"begin track release tick tick end ");
    EXPECT_EQ(after({L"!press 10 10", L"!release 20 20", L"!press 30 30", L"!wait 100", L"!release 30 30"}),
              L"begin track release end begin track end ");
  }
  spinner->continuous = false;
  EXPECT_EQ(after({L"!press 10 10", L"!release 20 20", L"!wait 100"}), L"begin track track end ");
  EXPECT_EQ(host.machine.ledger.count(L"timer"), 0);
}

TEST_F(ViewFilter, ATimerGoesWithItsFilter) {
  user({L"!press 10 10", L"!release 20 20", L"!wait 50"});
  user({L"stop"});
  awaitTypedLine();
  drawing.view.setMessageFilter(nullptr);
  EXPECT_EQ(host.machine.ledger.heldSince({}), L"");
}

TEST_F(ViewFilter, AStepBeyondTheRangeOfPixelsIsDropped) {
  spinner->fails = true;
  spinner->continuous = false;
  EXPECT_EQ(after({L"!press 10 10", L"!move 20 20", L"!release 20 20"}), L"begin track track end ");
  EXPECT_EQ(host.machine.ledger.count(L"interactive display"), 0);
}

TEST_F(ViewFilter, ManyUpdateRequestsMakeOneUpdateAndKeepTheQuit) {
  const HWND window = drawing.view.viewWindow();
  for (int i = 0; i < 20; ++i) PostMessageW(window, drawing.view.updateRequestMessage(), 3, 0);
  PostQuitMessage(5);
  after({});
  EXPECT_EQ(host.machine.calls.count(L"paintNow"), 1u);
  EXPECT_EQ(host.machine.pump.quit, 5);
}

TEST_F(ViewFilter, OnlyItsThreeKeysEndTheLoop) {
  EXPECT_EQ(after({L"!key a", L"!key home", L"!press 1 1", L"!release 1 1"}), L"begin track end ");
  for (const wchar_t* key : {L"!key enter", L"!key esc", L"!key space"}) {
    user({key});
    drawing.view.modalLoop()->run();
  }
  EXPECT_EQ(host.machine.user.next(), std::nullopt);
}

// As when the user goes on in a menu of the command that he has ended by a key.
TEST_F(ViewFilter, OneThatHasEndedTakesNoMouse) {
  after({});
  user({L"!mpress 5 5", L"!press 5 5", L"stop"});
  awaitTypedLine();
  EXPECT_EQ(seen, L"");
  EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ViewFilter, TheFilterBelowComesBackWithItsTracker) {
  drawing.view.setMessageFilter(new CGsCmdMsgFilter(&drawing.view, nullptr));
  EXPECT_EQ(after({L"!press 1 1", L"!release 9 9"}), L"");
  drawing.view.setMessageFilter(nullptr);
  EXPECT_EQ(after({L"!press 1 1", L"!release 1 1"}), L"begin track end ");
}

}  // namespace
