#include "session/applications/appload_dialog.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kxcore/applications.h"
#include "kxcore/frame_services.h"
#include "kxcore/path_parts.h"
#include "kxcore/print.h"
#include "kxcore/system.h"
#include "kxcore/vba.h"
#include "session/applications/appload.h"
#include "session/applications/file_choice.h"
#include "session/applications/path_lists.h"
#include "session/applications/startup_group_dialog.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42650, kLoadedTemplate = 42651, kHistoryTemplate = 42652;
constexpr int kTabs = 42656, kLoad = 42657, kUnload = 42658, kRemove = 42659, kSaveHistory = 42660,
              kContents = 42661, kLoadedList = 42662, kHistoryListId = 42663, kLabel = 42665,
              kPicture = 42666, kStatus = 42667, kClose = 42655;
constexpr const wchar_t *kLastTab = L"LastTab", *kSaves = L"SaveHistory";
constexpr const wchar_t *kLoadedWidths = L"AppList", *kHistoryWidths = L"HistoryList";

bool isLocked(const KxString& path) {
  const CVrApplications* applications = CVrSystem::instance()->vrApplications();
  const CVrApplication* application = applications ? applications->findApp(path, true) : nullptr;
  return application && application->isLocked();
}

// One message for several files and one for a single file; nothing for none.
KxString countMessage(const KxArray<KxString>& paths, const KxString& several, const KxString& single) {
  if (paths.isEmpty()) return {};
  return paths.length() > 1 ? KxString().format(several, paths.length())
                            : KxString().format(single, fileNameOf(paths[0]));
}

}  // namespace

// --- the page of loaded applications

BEGIN_MESSAGE_MAP(CAppLoadedPage, CKxUiTabChildDialog)
ON_NOTIFY(LVN_ITEMCHANGED, kLoadedList, &CAppLoadedPage::OnItemChanged)
END_MESSAGE_MAP()

BOOL CAppLoadedPage::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  constexpr _dlgControlTag kGrows[] = {{kLoadedList, 16, 100}, {kLoadedList, 32, 100}};
  SetControlProperty(kGrows, std::size(kGrows));
  list.SubclassDlgItem(kLoadedList, this);
  list.listsLoaded = true;
  list.setUp(owner_, kLoadedWidths);
  collectLoadedApplications();
  return TRUE;
}

void CAppLoadedPage::collectLoadedApplications() {
  CVrSystem* system = CVrSystem::instance();
  KxArray<KxString> names, others;
  if (const CVrApplications* applications = system->vrApplications()) {
    applications->loadedAppNames(names);
    for (const KxString& name : names)
      if (const CVrApplication* found = applications->findApp(name, true);
          found && found->isLoaded() && !found->isHidden()) {
        KxString path;
        found->path(path);
        list.addAppListItem(path, found->isLocked());
      }
    applications->otherLoadedNames(others);
  }
  if (const CVrLispEngine* lisp = system->vrLispEngine())
    for (int i = 0; i < lisp->loadedFileCount(); ++i) {
      KxString path;
      lisp->loadedFileName(i, path);
      list.addAppListItem(path, false);
    }
  listVbaProjects();
  for (const KxString& path : others) list.addAppListItem(path, true);
}

void CAppLoadedPage::listVbaProjects() {
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  LONG count = 0;
  if (!manager || manager->projectCount(&count) != S_OK) return;
  for (LONG i = 0; i < count; ++i) {
    CVrVBAProject* project = nullptr;
    KxString location;
    if (manager->projectAt(i, &project) == S_OK && project && project->location(location) == S_OK)
      list.addAppListItem(location, false);
  }
}

void CAppLoadedPage::OnItemChanged(NMHDR*, LRESULT*) { owner_.updateUnloadButton(); }

void CAppLoadedPage::OnTabActivation(BOOL becomesActive) {
  if (becomesActive) owner_.showHistoryTab(false);
}

void CAppLoadedPage::OnMainDialogOK() { list.storeColumnWidths(owner_, kLoadedWidths); }

// --- the page of earlier ones

BEGIN_MESSAGE_MAP(CAppHistoryPage, CKxUiTabChildDialog)
ON_NOTIFY(NM_DBLCLK, kHistoryListId, &CAppHistoryPage::OnDoubleClick)
END_MESSAGE_MAP()

BOOL CAppHistoryPage::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  constexpr _dlgControlTag kGrows[] = {{kHistoryListId, 16, 100}, {kHistoryListId, 32, 100}};
  SetControlProperty(kGrows, std::size(kGrows));
  list.SubclassDlgItem(kHistoryListId, this);
  list.setUp(owner_, kHistoryWidths);
  return TRUE;
}

void CAppHistoryPage::OnDoubleClick(NMHDR*, LRESULT*) { owner_.OnLoad(); }

void CAppHistoryPage::OnTabActivation(BOOL becomesActive) {
  if (becomesActive) owner_.showHistoryTab(true);
}

void CAppHistoryPage::OnMainDialogOK() { list.storeColumnWidths(owner_, kHistoryWidths); }

// --- the dialog

BEGIN_MESSAGE_MAP(CApploadDlg, CKxUiTabMainDialog)
ON_BN_CLICKED(kLoad, &CApploadDlg::OnLoad)
ON_BN_CLICKED(kUnload, &CApploadDlg::OnUnload)
ON_BN_CLICKED(kRemove, &CApploadDlg::OnRemove)
ON_BN_CLICKED(kContents, &CApploadDlg::OnStartupSuite)
ON_STN_CLICKED(kPicture, &CApploadDlg::OnStartupSuite)
ON_BN_CLICKED(kClose, &CApploadDlg::OnCloseButton)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
ON_MESSAGE(kDroppedMessage, &CApploadDlg::OnDropped)
END_MESSAGE_MAP()

CApploadDlg::CApploadDlg() : CKxUiTabMainDialog(kTemplate) { SetDialogName(L"Appload"); }

void CApploadDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabMainDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kTabs, tabs_);
  DDX_Control(exchange, kSaveHistory, saveHistory_);
}

BOOL CApploadDlg::OnInitDialog() {
  CKxUiTabMainDialog::OnInitDialog();
  constexpr _dlgControlTag kAnchors[] = {
      {kTabs, 16, 100},  {kTabs, 32, 100},    {kStatus, 16, 100},     {kStatus, 2, 100},  {kLoad, 1, 100},
      {kUnload, 1, 100}, {kRemove, 1, 100},   {kSaveHistory, 1, 100}, {kClose, 1, 100},   {kClose, 2, 100},
      {IDHELP, 1, 100},  {IDHELP, 2, 100},    {kPicture, 1, 100},     {kPicture, 2, 100}, {kLabel, 1, 100},
      {kLabel, 2, 100},  {kContents, 1, 100}, {kContents, 2, 100}};
  SetControlProperty(kAnchors, std::size(kAnchors));
  SetKstxTabPointer(&tabs_);
  AddTab(0, messageText(42673, L"已加载的应用程序"), kLoadedTemplate, &loaded_);
  AddTab(1, messageText(42674, L"历史记录列表"), kHistoryTemplate, &history_);
  DWORD tab = 0, saves = 0;
  GetDialogData(kLastTab, tab);
  tabs_.SetActiveTab(tab == 1 ? 1 : 0);
  GetDialogData(kSaves, saves);
  saveHistory_.SetCheck(saves ? BST_CHECKED : BST_UNCHECKED);
  KxArray<KxString> earlier;
  readPathList(GetDialogKey(), kHistoryList, earlier);
  history_.list.addStored(earlier);
  return TRUE;
}

void CApploadDlg::showHistoryTab(bool history) {
  isHistoryTab_ = history;
  GetDlgItem(kUnload)->ShowWindow(history ? SW_HIDE : SW_SHOW);
  GetDlgItem(kRemove)->ShowWindow(history ? SW_SHOW : SW_HIDE);
}

void CApploadDlg::updateUnloadButton() {
  bool canUnload = true;
  const CAppListCtrl& list = loaded_.list;
  for (POSITION next = list.GetFirstSelectedItemPosition(); next;)
    if (list.isLocked(list.GetNextSelectedItem(next))) canUnload = false;
  GetDlgItem(kUnload)->EnableWindow(canUnload);
}

void CApploadDlg::showResult(const KxString& message) {
  GetDlgItem(kStatus)->SetWindowText(message);
  if (!message.isEmpty()) kxutPrintf(L"%s\n", message);
}

void CApploadDlg::listLoaded(const KxArray<KxString>& loaded, const KxString& requested) {
  const bool remembers = saveHistory_.GetCheck() == BST_CHECKED;
  for (const KxString& path : loaded) {
    loaded_.list.addAppListItem(path, isLocked(path));
    if (remembers) history_.list.addAppListItem(path, false);
  }
  if (loaded.isEmpty() && !requested.isEmpty())
    return showResult(KxString().format(messageText(42685, L"无法加载 %s 文件。"), fileNameOf(requested)));
  showResult(countMessage(loaded, messageText(42675, L"已成功加载 %d 文件。"),
                          messageText(42676, L"已成功加载 %s 。")));
}

void CApploadDlg::OnLoad() {
  KxArray<KxString> files;
  if (isHistoryTab_) files = history_.list.selectedPaths();
  if (files.isEmpty()) chooseApplicationFiles(files, ApplicationUse::LoadNow);
  if (files.isEmpty()) return;
  const KxString first = files[0];
  if (CVrFrameServices* frame = hostFrameServices()) frame->loadApplications(files);
  listLoaded(files, first);
}

void CApploadDlg::OnUnload() {
  if (isHistoryTab_) return;
  KxArray<KxString> files = loaded_.list.selectedPaths();
  if (CVrFrameServices* frame = hostFrameServices()) frame->unloadApplications(files);
  loaded_.list.deletePaths(files);
  showResult(countMessage(files, messageText(42677, L"已成功卸载 %d 文件。"),
                          messageText(42678, L"已成功卸载 %s 。")));
}

void CApploadDlg::OnRemove() {
  if (!isHistoryTab_) return;
  const KxArray<KxString> removed = history_.list.selectedPaths();
  history_.list.deleteSelected();
  if (!removed.isEmpty())
    showResult(countMessage(removed, messageText(42681, L"已成功的从历史记录列表中删除 %d 文件。"),
                            messageText(42682, L"已成功的从历史记录列表中删除 %s 。")));
}

void CApploadDlg::OnStartupSuite() { CStartupGroupDlg(*this).DoModal(); }

void CApploadDlg::OnCloseButton() {
  SetDialogData(kLastTab, static_cast<DWORD>(tabs_.GetActiveTab()));
  SetDialogData(kSaves, saveHistory_.GetCheck() == BST_CHECKED);
  writePathList(GetDialogKey(), kHistoryList, history_.list.paths());
  CKxUiTabMainDialog::OnOK();
}

LRESULT CApploadDlg::OnDropped(WPARAM loaded, LPARAM) {
  const std::unique_ptr<KxArray<KxString>> files(reinterpret_cast<KxArray<KxString>*>(loaded));
  listLoaded(*files, {});
  return 0;
}

void cmdAppload() { CApploadDlg().DoModal(); }
