#include "utility/customisation/menu_load_dialog.h"

#include "access/local_message.h"
#include "dialogs/control_text.h"
#include "kxcore/menu_groups.h"
#include "kxcore/print.h"
#include "utility/customisation/customisation_files.h"

namespace {

constexpr UINT kTemplate = 40050;
constexpr int kUnload = 40052, kLoad = 40053, kBrowse = 40054, kGroups = 40055, kFile = 40056;

constexpr ControlTip kTips[] = {
    {kGroups, 32115, L"列出当前已加载的自定义文件。"},
    {kUnload, 32116, L"卸载\"自定义组\"列表中选择的自定义组。"},
    {kFile, 32117,
     L"指定选择\"加载\"时要加载的文件名。可以输入文件名，也可以选择\"浏览\"以显示\"选择自定义文件\"对话框("
     L"标准"
     L"文件选择对话框)。"},
    {kLoad, 32118, L"加载\"文件名\"下指定的文件。"},
    {kBrowse, 32119, L"显示\"选择菜单文件\"对话框(标准文件选择对话框)，从中可以选择要加载的菜单文件。"},
};

}  // namespace

BEGIN_MESSAGE_MAP(CMenuLoadDlg, CExplainedDialog)
ON_BN_CLICKED(kUnload, &CMenuLoadDlg::OnUnload)
ON_BN_CLICKED(kLoad, &CMenuLoadDlg::OnLoad)
ON_BN_CLICKED(kBrowse, &CMenuLoadDlg::OnBrowse)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
ON_EN_CHANGE(kFile, &CMenuLoadDlg::enableLoad)
END_MESSAGE_MAP()

CMenuLoadDlg::CMenuLoadDlg() : CExplainedDialog(kTemplate) {}

BOOL CMenuLoadDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  groups_.SubclassDlgItem(kGroups, this);
  explainControls(kTips);
  fillList();
  enableLoad();
  return TRUE;
}

void CMenuLoadDlg::enableLoad() { GetDlgItem(kLoad)->EnableWindow(!controlText(*this, kFile).isEmpty()); }

void CMenuLoadDlg::fillList(const KxString& selected) {
  groups_.ResetContent();
  for (int i = 0; i < kxedMenuGroupCount(); ++i)
    groups_.AddString(text::upper(kxedMenuGroupName(i).view()).c_str());
  const int at = selected.isEmpty() ? 0 : groups_.FindStringExact(-1, text::upper(selected.view()).c_str());
  groups_.SetCurSel(at);
  GetDlgItem(kUnload)->EnableWindow(groups_.GetCurSel() >= 0);
}

void CMenuLoadDlg::OnUnload() {
  CString chosen;
  if (groups_.GetCurSel() >= 0) groups_.GetText(groups_.GetCurSel(), chosen);
  const KxString group = static_cast<const wchar_t*>(chosen);
  if (group.isEmpty()) return;
  unloadGroup(group);
  fillList();
}

namespace {
void alertNotFound(const KxString& file) {
  kxedAlert(KxString().format(messageText(32101, L"\n加载自定义文件失败。 未找到文件 %s"), file));
}
}  // namespace

void CMenuLoadDlg::OnLoad() {
  const KxString typed = text::trim(controlText(*this, kFile).view());
  const auto file = resolveCustomizationFile(typed);
  if (!file) return alertNotFound(typed);
  const KxString group = kxedLoadMenuGroup(*file, true);
  if (group.isEmpty()) {
    if (!kxedIsMenuFileLoaded(*file)) alertNotFound(typed);
    return;
  }
  fillList(group);
  reportLoaded(group);
}

void CMenuLoadDlg::OnBrowse() {
  if (const auto file = browseCustomizationFile()) SetDlgItemText(kFile, *file);
}
