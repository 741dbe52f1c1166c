#include "kstx/task_dialog.h"

#include "tests/support/host_test.h"

namespace {

// Leaves only Yes while the user wants never to be asked again.
class AlwaysDialog : public CKxUiTaskDialog {
 protected:
  void OnVerificationCheckboxClicked(BOOL checked) override { SetCommonButtonOptions(checked ? kTaskNo : 0); }
};

using TaskDialog = HostTest;

TEST_F(TaskDialog, SwitchesItsButtonsAsTheBoxIsTicked) {
  AlwaysDialog dialog;
  dialog.SetWindowTitle(L"Style");
  dialog.SetMainInstruction(L"Change all texts?");
  dialog.SetVerificationCheckboxText(L"Always");
  dialog.SetCommonButtons(kTaskYes | kTaskNo);
  dialog.SetOptions(kTaskMayCancel);
  user({L"!click 1000", L"!click yes", L"!click 1000", L"!click no", L"!esc"});
  EXPECT_EQ(dialog.DoModal(), 6);
  EXPECT_TRUE(dialog.GetVerificationCheckboxState());
  EXPECT_EQ(shown(),
            L"Style\n  Change all texts?\n  yes: 是\n  no: 否\n  1000: [ ] Always\n"
            L"Style\n  Change all texts?\n  yes: 是\n  no: 否 (disabled)\n  1000: [x] Always\n");
  EXPECT_EQ(dialog.DoModal(), 7);
  EXPECT_EQ(dialog.DoModal(), 2);
}

TEST_F(TaskDialog, OffersItsAnswersAsLinks) {
  CKxUiTaskDialog dialog;
  dialog.SetMainIcon(kTaskWarningIcon);
  dialog.SetContent(L"Layer WALLS");
  dialog.AddCommandLink(1, L"Purge this item");
  dialog.AddCommandLink(4, L"Purge all items");
  dialog.SetOptions(kTaskUsesLinks);
  dialog.SetCommonButtons(kTaskCancel);
  user({L"!click 4", L"", L"!click cancel"});
  EXPECT_EQ(dialog.DoModal(), 4);
  EXPECT_EQ(shown(), L"  (!)\n  Layer WALLS\n  1: Purge this item\n  4: Purge all items\n  cancel: 取消\n");
  EXPECT_EQ(dialog.DoModal(), 1);
  EXPECT_EQ(dialog.DoModal(), 2);
}

}  // namespace
