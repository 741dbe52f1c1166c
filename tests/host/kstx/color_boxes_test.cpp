#include "kstx/color_boxes.h"
#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"

namespace {

enum Id { kDialog = 580, kFill = 95 };

class ColorBoxes : public HostTest {
 protected:
  ColorBoxes() {
    host.machine.modules[L"resources"].dialogs[kDialog] = {L"", {{kFill, ControlKind::Choice}}};
    dialog.Create(kDialog);
  }

  void choose(const wchar_t* entry) {
    dialogAction(dialog.m_hWnd, {L"set", text::format(L"%d %s", int{kFill}, entry)})();
  }

  CDialog dialog;
};

TEST_F(ColorBoxes, OfferTheBasicColoursAndAnyOther) {
  CKxUiTrueColorComboBox box;
  box.SetUseByBlock(FALSE);
  box.SubclassDlgItem(kFill, &dialog);
  EXPECT_EQ(dialogLook(dialog.m_hWnd), L"  95: \"\" of [随层, 红, 黄, 绿, 青, 蓝, 洋红, 白, 选择颜色...]\n");
  KxCmColor color;
  EXPECT_FALSE(box.GetCurrentItemColor(color));
  choose(L"青");
  EXPECT_TRUE(box.GetCurrentItemColor(color));
  EXPECT_EQ(color.colorIndex(), 4);

  user({L"!set 100 300", L"", L"!set 100 10,20,30", L""});
  choose(L"选择颜色...");
  box.GetCurrentItemColor(color);
  EXPECT_EQ(color.getRGBM(), KxCmColor(KxCmColor::kByColor, 0x0A141E).getRGBM());
  EXPECT_EQ(box.AddColorToMRU(color), box.GetCurSel()) << "it was added before";

  user({L"!esc"});
  choose(L"选择颜色...");
  EXPECT_EQ(box.GetCurSel(), box.FindItemByColor(color)) << "the one before stays";
}

TEST_F(ColorBoxes, KnowColoursByTheirIndex) {
  CKxUiColorComboBox box;
  box.SubclassDlgItem(kFill, &dialog);
  EXPECT_EQ(box.GetCurrentItemColorIndex(), -2);
  EXPECT_EQ(box.FindItemByColorIndex(150), -1);
  box.SetCurSel(box.AddColorToMRU(150));
  EXPECT_EQ(box.GetCurrentItemColorIndex(), 150);
  user({L"!esc"});
  choose(L"选择颜色...");
  EXPECT_EQ(box.GetCurrentItemColorIndex(), 150) << "no other colour was taken";
  box.SetBlockColorIndex(-1);
  box.SetCurSel(box.FindItemByColorIndex(-1));
  EXPECT_EQ(box.GetCurrentItemColorIndex(), -1);
}

}  // namespace
