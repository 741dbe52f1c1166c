#include "maintenance/references/refedit_settings_page.h"

namespace {

constexpr ControlTip kTips[] = {
    {kUniqueNames, 42904, L"控制从参照中提取的图层和其他命名对象是否是唯一可修改的。"},
    {kShowAttributeDefinitions, 42905, L"控制参照编辑期间是否提取和显示块参照中所有可变的属性定义。"},
    {kLockOthers, 42906,
     L"锁定所有不在工作集中的对象。从而避免用户在参照编辑状态时意外的选择和编辑宿主图形中的对象。"},
};

constexpr _dlgControlTag kAnchors[] = {
    {kUniqueNames, 16, 100}, {kShowAttributeDefinitions, 16, 100}, {kLockOthers, 16, 100}};

}  // namespace

CSettingsPage::CSettingsPage() : Explained<CKxUiTabChildDialog>(kSettingsTemplate) {}

BOOL CSettingsPage::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  SetControlProperty(kAnchors, std::size(kAnchors));
  explainControls(kTips);
  return TRUE;
}
