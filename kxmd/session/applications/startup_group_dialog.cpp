#include "session/applications/startup_group_dialog.h"

#include "access/local_message.h"
#include "kxcore/path_parts.h"
#include "session/applications/appload_dialog.h"
#include "session/applications/file_choice.h"
#include "session/applications/path_lists.h"
#include "win/dialog.h"

namespace {
constexpr UINT kTemplate = 42653;
constexpr int kList = 42668, kAdd = 42669, kRemove = 42670, kCloseButton = 42671;
constexpr const wchar_t* kWidths = L"StartUpGroupList";
}  // namespace

BEGIN_MESSAGE_MAP(CStartupGroupDlg, CKxUiDialog)
ON_BN_CLICKED(kAdd, &CStartupGroupDlg::OnAdd)
ON_BN_CLICKED(kRemove, &CStartupGroupDlg::OnRemove)
ON_BN_CLICKED(kCloseButton, &CStartupGroupDlg::OnClose)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
ON_WM_CLOSE()
END_MESSAGE_MAP()

CStartupGroupDlg::CStartupGroupDlg(CApploadDlg& owner) : CKxUiDialog(kTemplate, &owner), owner_(owner) {}

BOOL CStartupGroupDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  constexpr _dlgControlTag kAnchors[] = {
      {kList, 16, 100},  {kList, 32, 100},       {kAdd, 1, 100},         {kAdd, 2, 100},   {kRemove, 1, 100},
      {kRemove, 2, 100}, {kCloseButton, 1, 100}, {kCloseButton, 2, 100}, {IDHELP, 1, 100}, {IDHELP, 2, 100}};
  SetControlProperty(kAnchors, std::size(kAnchors));
  list_.SubclassDlgItem(kList, this);
  list_.setUp(owner_, kWidths);
  readPathList(owner_.GetDialogKey(), kStartupList, before_);
  list_.addStored(before_);
  return TRUE;
}

void CStartupGroupDlg::OnAdd() {
  KxArray<KxString> files;
  chooseApplicationFiles(files, ApplicationUse::LoadAtStart);
  for (const KxString& path : files) list_.addAppListItem(path, false);
}

void CStartupGroupDlg::OnClose() {
  const KxArray<KxString> suite = list_.paths();
  writePathList(owner_.GetDialogKey(), kStartupList, suite);
  list_.storeColumnWidths(owner_, kWidths);
  tellAdded(suite);
  EndDialog(IDOK);
}

void CStartupGroupDlg::tellAdded(const KxArray<KxString>& suite) {
  KxArray<KxString> added;
  for (const KxString& path : suite)
    if (!containsPath(before_, path)) added.append(path);
  KxString message;
  if (added.length() > 1)
    message.format(messageText(42683, L"已将 %d 文件添加到\"启动\"组。"), added.length());
  else if (added.length() == 1)
    message.format(messageText(42684, L"已将 %s 添加到\"启动\"组。"), fileNameOf(added[0]));
  owner_.showResult(message);
}
