/*
 * Tests dialogs that hold other dialogs as pages, run first modally and then beside a drawing
 * command. The main dialog creates both pages as its children and shows one at a time; turn()
 * swaps them. Steps address a control by its number alone, so which page is visible decides what
 * they reach. The checks read the printed looks of the dialog in the order they appeared.
 */
#include "afx/dialog.h"
#include "host/frame/host_window.h"
#include "host/kxcore/documents.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

// The dialogs are 510 to 512 and the controls 20 to 22, as written in the steps.
enum Id { kMain = 510, kFirstPage, kSecondPage, kName = 20, kMask, kScale };

// A dialog whose two pages stand between its own controls, the second one hidden.
class PagedDialog : public CDialog {
 public:
  using CDialog::CDialog;

  void turn() {
    first.ShowWindow(SW_HIDE);
    second.ShowWindow(SW_SHOW);
  }

  CDialog first, second;

 protected:
  BOOL OnInitDialog() override {
    // A page needs the window of the main dialog as its parent, which exists by now. The second
    // page isn't shown until turn().
    first.Create(kFirstPage, this);
    second.Create(kSecondPage, this);
    first.ShowWindow(SW_SHOW);
    return CDialog::OnInitDialog();
  }
};

class DialogPages : public HostTest {
 protected:
  DialogPages() {
    auto& dialogs = host.machine.modules[L"resources"].dialogs;
    dialogs[kMain] = {L"Main",
                      {{kName, ControlKind::Edit},
                       {IDOK, ControlKind::DefaultPush, L"OK"},
                       {IDCANCEL, ControlKind::Push, L"Cancel"}}};
    dialogs[kFirstPage] = {.controls = {{kMask, ControlKind::Check, L"Mask"}}, .style = WS_CHILD};
    // Both pages use kMask, so step 21 means Mask or Other depending on the page shown.
    dialogs[kSecondPage] = {.controls = {{kMask, ControlKind::Check, L"Other"}, {kScale, ControlKind::Edit}},
                            .style = WS_CHILD};
  }
};

TEST_F(DialogPages, AreSeenAndReachedByStepsAndByTab) {
  PagedDialog dialog(kMain);
  // From the name over both buttons to the page's check box, and from there to the name again.
  user({L"!click 21", L"!focus 20", L"!tab", L"!tab", L"!tab", L"!key space", L"!tab", L"name", L""});
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // Searching from position 1 finds the second look, so this compares the first one only.
  EXPECT_EQ(shown().substr(0, shown().find(L"Main\n", 1)),
            L"Main\n  20: \"\"\n  ok: OK\n  cancel: Cancel\n  21: [ ] Mask\n");
  // The click ticked the box and the space key cleared it again.
  EXPECT_NE(shown().find(L"20: \"name\"\n  ok: OK\n  cancel: Cancel\n  21: [ ] Mask\n"), std::wstring::npos);
}

TEST_F(DialogPages, OfAModelessDialogWorkBesideOtherThings) {
  PagedDialog dialog;
  ASSERT_TRUE(dialog.Create(kMain));
  EXPECT_TRUE(IsWindowEnabled(host.frame.handle()));
  dialog.turn();
  host.documents.create();
  // The steps for the dialog come between the points of the line and don't answer its prompts.
  type({L"line", L"!set 22 7", L"1,1", L"!click 21", L"2,2", L""});
  const std::wstring all = shown();
  EXPECT_LT(all.find(L"Main\n"), all.find(L"first point"));
  EXPECT_GT(all.find(L"Main\n  20: \"\"\n  ok: OK\n  cancel: Cancel\n  21: [x] Other\n  22: \"7\"\n"),
            all.find(L"next point"));
  // OK hides the modeless dialog while the circle still waits for its points.
  type({L"circle", L"!click ok", L"1,1", L"2"});
  EXPECT_FALSE(dialog.IsWindowVisible());
}

}  // namespace
