#include "session/vba/manager_dialog.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kstx/message_box.h"
#include "kxcore/main_frame.h"
#include "session/vba/macros_dialog.h"
#include "session/vba/project_file.h"
#include "session/vba/vba_commands.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 62001;
constexpr int kEmbeddedName = 62004, kDrawings = 62005, kExtract = 62006, kProjects = 62007, kEmbed = 62008,
              kNew = 62009, kSave = 62010, kLoad = 62011, kUnload = 62012, kEditor = 62013, kMacros = 62014,
              kHelp = 62015, kClose = 62016;

constexpr ControlTip kTips[] = {
    {kDrawings, 61013, L"指定活动图形，列表包含当前工作任务中打开的所有图形。"},
    {kExtract, 61014,
     L"将图形中的嵌入工程移出并添加到全局工程文件中，如果尚未保存此工程，程序将提示用户保存此工程。"},
    {kEmbed, 61015,
     L"将选定的工程嵌入到指定的图形中，一个图形中只能包含一个嵌入工程，不能将工程嵌入到已包含嵌入工程的图形中"
     L"。"},
    {kNew, 61016,
     L"用默认名称\"全局 n\"创建新工程，其中 n 是一个与创建顺序相关的数字，每创建一个新工程 n 就会递增。"},
    {kSave, 61017, L"保存全局工程，仅当选择未保存的全局工程时此选项才可用。"},
    {kLoad, 61018,
     L"显示\"打开 VBA 工程\"对话框（请参见 VBALOAD），用户可以将现有工程加载到当前工作任务中。"},
    {kUnload, 61019, L"卸载选定的全局工程。"},
    {kEditor, 61021,
     L"显示\"Visual Basic 编辑器\"，从中可以编辑工程的代码、窗体和参考，这些工程可以是任何已加载的全局 VBA "
     L"工程或任何已打开图形中的嵌入 VBA 工程。也可以从 Visual Basic 编辑器中调试和运行工程。"},
    {kMacros, 61020, L"显示\"宏\"对话框，从中可以运行、编辑或删除 VBA 宏。"},
};

KxString nameOf(const CVrVBAProject& project) {
  KxString name;
  return SUCCEEDED(project.name(name)) ? name : KxString();
}

}  // namespace

BEGIN_MESSAGE_MAP(CKxVBAManDlg, CExplainedDialog)
ON_NOTIFY(LVN_ITEMCHANGED, kProjects, &CKxVBAManDlg::OnItemChanged)
ON_CBN_SELCHANGE(kDrawings, &CKxVBAManDlg::OnDrawingChanged)
ON_BN_CLICKED(kExtract, &CKxVBAManDlg::OnExtract)
ON_BN_CLICKED(kEmbed, &CKxVBAManDlg::OnEmbed)
ON_BN_CLICKED(kNew, &CKxVBAManDlg::OnNew)
ON_BN_CLICKED(kSave, &CKxVBAManDlg::OnSave)
ON_BN_CLICKED(kLoad, &CKxVBAManDlg::OnLoad)
ON_BN_CLICKED(kUnload, &CKxVBAManDlg::OnUnload)
ON_BN_CLICKED(kMacros, &CKxVBAManDlg::OnMacros)
ON_BN_CLICKED(kEditor, &CKxVBAManDlg::OnEditor)
ON_BN_CLICKED(kHelp, &CKdUiDialog::DoDialogHelp)
ON_BN_CLICKED(kClose, &CKxVBAManDlg::OnCancel)
END_MESSAGE_MAP()

CKxVBAManDlg::CKxVBAManDlg(bool openedFromMacros)
    : CExplainedDialog(kTemplate, kxedGetKstxDwgView()), openedFromMacros_(openedFromMacros) {}

void CKxVBAManDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kProjects, projects_);
  DDX_Control(exchange, kDrawings, drawings_);
  DDX_Control(exchange, kEmbeddedName, embedded_);
}

BOOL CKxVBAManDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  int current = 0;
  for (KxApDocument* document : openDocuments()) {
    const int at = drawings_.AddString(shownName(*document));
    drawings_.SetItemData(at, reinterpret_cast<std::uintptr_t>(document));
    if (document != kxDocManagerPtr()->currentDocument()) continue;
    current = at;
    document_ = document;
  }
  drawings_.SetCurSel(current);
  projects_.InsertColumn(0, messageText(61011, L"名称"), LVCFMT_LEFT, 100);
  projects_.InsertColumn(1, messageText(61012, L"位置"), LVCFMT_LEFT, 500);
  if (vbaAvailable())
    for (CVrVBAProject* project : loadedProjects()) addRow(*project);
  explainControls(kTips);
  showEmbedded();
  return TRUE;
}

CVrVBAProject* CKxVBAManDlg::projectAt(int row) const {
  return row < 0 ? nullptr : reinterpret_cast<CVrVBAProject*>(projects_.GetItemData(row));
}

void CKxVBAManDlg::addRow(CVrVBAProject& project) {
  KxString name, location;
  if (FAILED(project.name(name)) || FAILED(project.location(location))) return;
  const int row = projects_.InsertItem(0, name);
  projects_.SetItemData(row, reinterpret_cast<std::uintptr_t>(&project));
  projects_.SetItemText(row, 1, location);
}

void CKxVBAManDlg::showEmbedded() {
  hasEmbedded_ = false;
  embedded_.SetWindowText(messageText(61010, L"无"));
  for (int row = 0; row < projects_.GetItemCount(); ++row)
    if (const CVrVBAProject* project = projectAt(row); project && isEmbeddedIn(*project, document_)) {
      hasEmbedded_ = true;
      embedded_.SetWindowText(nameOf(*project));
    }
  updateButtons();
}

void CKxVBAManDlg::updateButtons() {
  const UINT selected = projects_.GetSelectedCount();
  GetDlgItem(kEmbed)->EnableWindow(selected == 1 && !hasEmbedded_);
  GetDlgItem(kExtract)->EnableWindow(hasEmbedded_);
  GetDlgItem(kSave)->EnableWindow(selected == 1);
  GetDlgItem(kUnload)->EnableWindow(selected > 0);
}

// An embedded project is worked on through its drawing, and is never selected.
void CKxVBAManDlg::OnItemChanged(NMLISTVIEW* notice, LRESULT* result) {
  const bool gainsState = notice->iItem >= 0 && (notice->uChanged & LVIF_STATE) && notice->uNewState != 0;
  const CVrVBAProject* project = gainsState ? projectAt(notice->iItem) : nullptr;
  if (project && isEmbedded(*project)) projects_.SetItemState(notice->iItem, 0, LVIS_SELECTED | LVIS_FOCUSED);
  updateButtons();
  *result = 0;
}

void CKxVBAManDlg::OnDrawingChanged() {
  const int at = drawings_.GetCurSel();
  document_ = at < 0 ? nullptr : reinterpret_cast<KxApDocument*>(drawings_.GetItemData(at));
  showEmbedded();
}

void CKxVBAManDlg::OnExtract() {
  int row = 0;
  while (row < projects_.GetItemCount() && !(projectAt(row) && isEmbeddedIn(*projectAt(row), document_)))
    ++row;
  if (row == projects_.GetItemCount()) return;
  CVrVBAProject* project = projectAt(row);
  const int answer = KxUiMessageBox(messageText(61107, L"是否在删除工程之前输出 VBA 工程？"), nullptr,
                                    MB_YESNOCANCEL | MB_ICONINFORMATION);
  if (answer != IDYES && answer != IDNO) return;
  if (answer == IDYES && project->save(0) != S_OK) return;
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  if (!manager || FAILED(manager->extractProject(document_, project))) return;
  forget(row);
  projects_.DeleteItem(row);
  showEmbedded();
}

void CKxVBAManDlg::OnEmbed() {
  CVrVBAProject* project = projectAt(projects_.GetNextItem(-1, LVNI_SELECTED));
  CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
  CVrVBAProject* embedded = nullptr;
  if (!project || !document_ || !manager || FAILED(manager->embedProject(document_, project, &embedded)) ||
      !embedded)
    return;
  embedded->setLocation(shownName(*document_));
  addRow(*embedded);
  showEmbedded();
}

void CKxVBAManDlg::OnNew() {
  if (CVrVBAProject* project = makeVbaProject()) addRow(*project);
}

void CKxVBAManDlg::OnSave() {
  const int row = projects_.GetNextItem(-1, LVNI_SELECTED);
  CVrVBAProject* project = projectAt(row);
  if (project && project->save(1) == S_OK) projects_.SetItemText(row, 1, locationOf(*project));
}

void CKxVBAManDlg::OnLoad() {
  BeginEditorCommand();
  loadVbaProjectCommand(false);
  CompleteEditorCommand(TRUE);
  projects_.DeleteAllItems();
  if (vbaAvailable())
    for (CVrVBAProject* project : loadedProjects()) addRow(*project);
}

void CKxVBAManDlg::OnUnload() {
  CVrVBAPrjMgr* manager = availableProjectManager();
  if (!manager) return;
  KxArray<int> unloaded;
  for (int row = projects_.GetNextItem(-1, LVNI_SELECTED); row >= 0;
       row = projects_.GetNextItem(row, LVNI_SELECTED))
    if (projectAt(row) && SUCCEEDED(manager->unloadProject(projectAt(row)))) {
      forget(row);
      unloaded.append(row);
    }
  for (int i = unloaded.length(); i > 0; --i) projects_.DeleteItem(unloaded[i - 1]);
}

void CKxVBAManDlg::OnMacros() {
  if (openedFromMacros_) return EndDialog(0);
  BeginEditorCommand();
  if (showVbaMacrosDialog(true) < 1)
    CompleteEditorCommand(TRUE);
  else
    CancelEditorCommand();
}

void CKxVBAManDlg::OnEditor() {
  OnOK();
  showVbaIde();
}

std::intptr_t showVbaManagerDialog(bool openedFromMacros) {
  return vbaAvailable() ? CKxVBAManDlg(openedFromMacros).DoModal() : 0;
}
