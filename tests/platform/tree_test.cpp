#include "afx/dialog.h"
#include "afx/tree_ctrl.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"

namespace {

enum Id { kDialog = 560, kTree = 80 };

class Panel : public CDialog {
 public:
  using CDialog::CDialog;
  CTreeCtrl tree;
  std::wstring seen;

 protected:
  BOOL OnInitDialog() override { return tree.SubclassDlgItem(kTree, this); }
  void onChanged(NMTREEVIEW* notice, LRESULT*) {
    const HTREEITEM item = notice->itemNew.hItem;
    seen += std::wstring(item ? tree.GetItemText(item) : CString(L"none")) + L"|";
  }
  void onLabel(NMTVDISPINFOW* notice, LRESULT* result) { *result = notice->item.pszText != nullptr; }
  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Panel, CDialog)
ON_NOTIFY(TVN_SELCHANGED, kTree, &Panel::onChanged)
ON_NOTIFY(TVN_ENDLABELEDIT, kTree, &Panel::onLabel)
END_MESSAGE_MAP()

class Tree : public HostTest {
 protected:
  Tree() {
    host.machine.modules[L"resources"].dialogs[kDialog] = {
        L"", {{kTree, ControlKind::Tree, L"", TVS_EDITLABELS | TVS_CHECKBOXES}}};
    panel.Create(kDialog);
    CTreeCtrl& tree = panel.tree;
    blocks = tree.InsertItem(L"Blocks");
    layers = tree.InsertItem(L"Layers");
    for (const wchar_t* name : {L"Walls", L"Doors"}) tree.InsertItem(name, layers, TVI_SORT);
  }

  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    panel.seen.clear();
    for (const wchar_t* step : steps) {
      const auto action = dialogAction(panel.m_hWnd, Step::parse(step));
      if (action)
        action();
      else if (!host.machine.input.take(Step::parse(step)))
        panel.seen += L"refused|";
      host.machine.pump.run();
    }
    return panel.seen;
  }

  Panel panel{};
  HTREEITEM blocks = nullptr, layers = nullptr;
};

TEST_F(Tree, IsOpenedAndChosenFrom) {
  EXPECT_EQ(dialogLook(panel.m_hWnd), L"  80: 4 items\n    - [ ] Blocks\n    - (+) [ ] Layers\n");
  EXPECT_EQ(after({L"!set 80 Walls", L"!set 80 layers/walls", L"!check 80 layers/doors"}), L"refused|Walls|");
  EXPECT_EQ(dialogLook(panel.m_hWnd),
            L"  80: 4 items\n    - [ ] Blocks\n    - (-) [ ] Layers\n    -   [x] Doors\n    >   [ ] Walls\n");
  EXPECT_EQ(after({L"!collapse 80 layers", L"!dblclick 80 layers", L"!key up"}), L"Layers|Blocks|");
  EXPECT_TRUE(panel.tree.GetCheck(panel.tree.GetChildItem(layers)));
}

TEST_F(Tree, LosesAndRenamesItems) {
  CTreeCtrl& tree = panel.tree;
  tree.SelectItem(tree.GetChildItem(layers));
  EXPECT_EQ(tree.GetItemText(tree.GetSelectedItem()), L"Doors");
  tree.DeleteItem(tree.GetSelectedItem());
  EXPECT_EQ(tree.GetItemText(tree.GetSelectedItem()), L"Walls");
  tree.DeleteItem(tree.GetSelectedItem());
  EXPECT_EQ(tree.GetSelectedItem(), layers);
  tree.EditLabel(blocks);
  after({L"Furniture", L"!enter"});
  EXPECT_EQ(tree.GetItemText(blocks), L"Furniture");
  EXPECT_EQ(tree.GetCount(), 2u);
  after({});
  tree.DeleteAllItems();
  EXPECT_EQ(panel.seen, L"none|");
}

}  // namespace
