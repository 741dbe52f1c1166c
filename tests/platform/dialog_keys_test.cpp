/*
 * Tests how keys and whole typed lines work a modal dialog. The steps are queued before DoModal,
 * which returns only when the dialog has ended, so they must include one that ends it. The panel's
 * handlers append the numbers of the buttons used to a shared string, while the transcript shows
 * what the fields held. Where Typist::File is set, a line is taken as a caption or as a final
 * answer and needs no empty line after it.
 */
#include "afx/check_list.h"
#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/transcript.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

// Counts from kName = 20 to kLayers = 26; the steps use these numbers as digits.
enum Id { kDialog = 590, kName = 20, kMask, kLeft, kMiddle, kRight, kApply, kLayers };

std::wstring seen;

class Panel : public CDialog {
 public:
  Panel() : CDialog(kDialog) {}

 protected:
  void onButton(UINT id) { seen += std::to_wstring(id) + L" "; }
  BOOL onHelp(HELPINFO* help) {
    seen += L"help on " + std::to_wstring(help->iCtrlId) + L" ";
    return TRUE;
  }
  void onClose() {
    seen += L"closed";
    // Ends with a result of its own, so a test can tell this handler from the plain CDialog, which
    // answers IDCANCEL.
    EndDialog(kApply);
  }
  DECLARE_MESSAGE_MAP()
};

// The range covers 21 to 25. IDOK lies outside it and is left to CDialog, which ends the dialog.
BEGIN_MESSAGE_MAP(Panel, CDialog)
ON_CONTROL_RANGE(BN_CLICKED, kMask, kApply, &Panel::onButton)
ON_MESSAGE(WM_HELP, &Panel::onHelp)
ON_MESSAGE(WM_CLOSE, &Panel::onClose)
END_MESSAGE_MAP()

class DialogKeys : public HostTest {
 protected:
  DialogKeys() {
    seen.clear();
    // The label stands right before the edit, so its marked letter leads there. WS_GROUP on kLeft
    // and kApply bounds the radio buttons between them.
    host.machine.modules[L"resources"].dialogs[kDialog] = {
        L"Panel",
        {{kNoId, ControlKind::Label, L"&Name"},
         {kName, ControlKind::Edit},
         {kMask, ControlKind::Check, L"&Mask"},
         {kLeft, ControlKind::Radio, L"Left", WS_GROUP},
         {kMiddle, ControlKind::Radio, L"Middle", WS_DISABLED},
         {kRight, ControlKind::Radio, L"Right"},
         {kApply, ControlKind::Push, L"Apply(&A)", WS_GROUP},
         {IDOK, ControlKind::DefaultPush, L"OK"}}};
  }
};

TEST_F(DialogKeys, AltAndTheMarkedLetterUseAControl) {
  // Alt+N moves to the edit, where x is typed. Alt+M then leaves it, so the later a and m press 25
  // and 21 without Alt; the empty line presses OK.
  user({L"!focus 21", L"!key alt+n", L"x", L"!key alt+m", L"!key alt+a", L"!key a", L"!key m", L""});
  EXPECT_EQ(Panel().DoModal(), IDOK);
  EXPECT_EQ(seen, L"21 25 25 21 ") << "outside an edit the letter alone is enough";
  EXPECT_NE(shown().find(L"20: \"x\""), std::wstring::npos);
}

TEST_F(DialogKeys, AWholeLineIsTheLastWordExceptInAListToChooseFrom) {
  host.machine.user.typist = Typist::File;
  user({L"!focus 20", L"x"});
  EXPECT_EQ(Panel().DoModal(), IDOK);
  for (const auto& [typed, answer] : {std::pair(L"y", IDYES), {L"N", IDNO}, {L"yes", IDYES}}) {
    user({typed});
    EXPECT_EQ(MessageBoxW(nullptr, L"Sure?", L"", MB_YESNO), answer) << typed;
  }
}

TEST_F(DialogKeys, AWholeLineWithTheCaptionOfAButtonPressesItAlsoFromAField) {
  host.machine.user.typist = Typist::File;
  // The caption matches without its marked letter, so "apply" presses 25 and the dialog stays
  // open. "mask" belongs to a check box and is taken as text, which ends the dialog.
  user({L"!set 20 plan", L"apply", L"!focus 20", L"mask"});
  EXPECT_EQ(Panel().DoModal(), IDOK);
  EXPECT_EQ(seen, L"25 ") << "a box to tick is none";
  EXPECT_NE(shown().find(L"20: \"plan\""), std::wstring::npos);
  seen.clear();
  host.machine.transcript.clear();
  // The explicit text step enters the caption as text, so no button of the panel is pressed.
  user({L"!focus 20", L"!text apply"});
  EXPECT_EQ(Panel().DoModal(), IDOK);
  EXPECT_EQ(seen, L"");
}

TEST_F(DialogKeys, AFieldTakesTheCaptionOfTheButtonThatEnterPresses) {
  host.machine.user.typist = Typist::File;
  host.machine.modules[L"resources"].dialogs[kDialog].controls = {
      {kName, ControlKind::Edit}, {kApply, ControlKind::DefaultPush, L"&Save"}};
  // The line goes into the field and then presses the default button, 25. That handler doesn't end
  // the dialog, hence the last step.
  user({L"!focus 20", L"save", L"!close"});
  EXPECT_EQ(Panel().DoModal(), kApply);
  EXPECT_EQ(seen, L"25 closed");
  EXPECT_NE(shown().find(L"20: \"save\""), std::wstring::npos) << shown();
}

TEST_F(DialogKeys, ArrowsChooseAmongRadioButtons) {
  // The disabled 23 is passed over and the ends of the group join: 22 to 24, on to 22, and back to
  // 24.
  user({L"!focus 22", L"!key down", L"!key down", L"!key left", L""});
  EXPECT_EQ(Panel().DoModal(), IDOK);
  EXPECT_EQ(seen, L"24 22 24 ");
}

TEST_F(DialogKeys, F1AsksForHelpAndTheWindowCanBeClosed) {
  user({L"!focus 21", L"!key f1", L"!close"});
  EXPECT_EQ(Panel().DoModal(), kApply);
  EXPECT_EQ(seen, L"help on 21 closed");
  user({L"!close"});
  EXPECT_EQ(CDialog(kDialog).DoModal(), IDCANCEL);
}

TEST_F(DialogKeys, EntriesAreTicked) {
  host.machine.modules[L"resources"].dialogs[kDialog].controls = {{kLayers, ControlKind::List}};
  CDialog dialog;
  dialog.Create(kDialog);
  CCheckListBox list;
  list.SubclassDlgItem(kLayers, &dialog);
  for (const wchar_t* name : {L"Walls", L"Doors"}) list.AddString(name);
  list.SetCheck(0, 1);
  // The step ticks the entry and also makes it the current one, marked by > below.
  dialogAction(dialog.m_hWnd, {L"check", L"26 doors"})();
  EXPECT_EQ(list.GetCheck(1), 1);
  EXPECT_EQ(dialogLook(dialog.m_hWnd), L"Panel\n  26: 2 entries\n    - [x] Walls\n    > [x] Doors\n");
}

}  // namespace
