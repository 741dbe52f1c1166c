#include "maintenance/references/refedit_dialog.h"

#include <algorithm>

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kxcore/main_frame.h"
#include "kxcore/regeneration.h"
#include "kxdb/dynamic_blocks.h"
#include "maintenance/references/refedit_dialog_ids.h"
#include "maintenance/references/reference_checks.h"
#include "maintenance/references/reference_contents.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42850;
constexpr int kHelpButton = 9;
constexpr const wchar_t* kAutoSelect = L"AutoSelect";

constexpr _dlgControlTag kAnchors[] = {{kRefEditTabs, 32, 100}, {kRefEditTabs, 16, 100}, {IDOK, 1, 100},
                                       {IDOK, 2, 100},          {IDCANCEL, 1, 100},      {IDCANCEL, 2, 100},
                                       {kHelpButton, 1, 100},   {kHelpButton, 2, 100}};

void refuse(const wchar_t* reason) {
  MessageBoxW(kdsw_kstxMainWnd(), reason, L"REFEDIT", MB_OK | MB_ICONEXCLAMATION);
}

}  // namespace

CRefEditDlg::CRefEditDlg(RefEditRequest& request)
    : CKxUiTabMainDialog(kTemplate, kxedGetKstxFrame()), request_(request), identifyPage_(request) {
  SetDialogName(L"RefEdit");
}

std::intptr_t CRefEditDlg::DoModal() {
  const std::intptr_t result = CKxUiTabMainDialog::DoModal();
  identifyPage_.releaseHighlighter();
  kxedFlushDisplay();
  return result;
}

void CRefEditDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabMainDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kRefEditTabs, tabs_);
}

BOOL CRefEditDlg::OnInitDialog() {
  CKxUiTabMainDialog::OnInitDialog();
  SetControlProperty(kAnchors, std::size(kAnchors));
  SetKstxTabPointer(&tabs_);
  AddTab(0, messageText(42907, L"标识参照"), kIdentifyTemplate, &identifyPage_);
  AddTab(1, messageText(42908, L"设置"), kSettingsTemplate, &settingsPage_);
  readOptions();
  identifyPage_.onNodeChosen = [this](bool hasAttributeDefinitions) {
    settingsPage_.GetDlgItem(kShowAttributeDefinitions)->EnableWindow(hasAttributeDefinitions);
  };
  if (const RefNestNode* node = nodeOfPath()) identifyPage_.select(*node);
  tabs_.SetActiveTab(0);
  return TRUE;
}

void CRefEditDlg::readOptions() {
  DWORD prompts = 0;
  GetDialogData(kAutoSelect, prompts);
  identifyPage_.CheckRadioButton(kSelectAutomatically, kPromptToSelect,
                                 prompts ? kPromptToSelect : kSelectAutomatically);
  for (const RefEditOption& option : kRefEditOptions) {
    DWORD stored = option.initially;
    GetDialogData(option.name, stored);
    const bool isOn = option.initially ? stored != 0 : stored == 1;
    settingsPage_.CheckDlgButton(option.control, isOn ? BST_CHECKED : BST_UNCHECKED);
  }
}

void CRefEditDlg::storeOptions() {
  const bool prompts = identifyPage_.IsDlgButtonChecked(kPromptToSelect) == BST_CHECKED;
  SetDialogData(kAutoSelect, prompts);
  request_.selectNestedAutomatically = !prompts;
  for (const RefEditOption& option : kRefEditOptions) {
    request_.*option.wish = settingsPage_.IsDlgButtonChecked(option.control) == BST_CHECKED;
    SetDialogData(option.name, request_.*option.wish);
  }
}

// Of the innermost reference that the user has picked.
const RefNestNode* CRefEditDlg::nodeOfPath() const {
  const ReferencePath& path = request_.path;
  const RefNestNode* node = request_.root.get();
  if (path.isEmpty() || path.last() != node->reference) return nullptr;
  for (int i = path.length() - 2; i >= 0; --i) {
    const auto child = std::find_if(node->children.begin(), node->children.end(),
                                    [&](const auto& one) { return one->reference == path[i]; });
    if (child == node->children.end()) return nullptr;
    node = child->get();
  }
  return node;
}

bool CRefEditDlg::isXrefEditable() const {
  KxString reason;
  const bool isFound = !contentsOfReference(request_.path[0]).isNull();
  if (isFound && checkXrefEditable(request_.path, reason)) return true;
  refuse(messageText(42930, L"选定的外部参照块不可编辑。"));
  return false;
}

bool CRefEditDlg::confirmDynamicBlock() const {
  return kxdbGetDynamicBlockTableRecordId(request_.path[0]).isNull() ||
         confirmOnMainWindow(
             messageText(42931,
                         L"块参照包含自定义块特性。\n\n-在位编辑块将打断指向原始定义的链接，并创"
                         L"建新的块定义。"));
}

void CRefEditDlg::OnOK() {
  if (!UpdateData()) return;
  identifyPage_.OnMainDialogOK();
  if (!isXrefEditable() || !confirmDynamicBlock()) return;
  storeOptions();
  CKdUiDialog::OnOK();
}
