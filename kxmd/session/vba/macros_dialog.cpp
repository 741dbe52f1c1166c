#include "session/vba/macros_dialog.h"

#include <algorithm>

#include "access/complain.h"
#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "dialogs/control_text.h"
#include "kstx/message_box.h"
#include "kxcore/main_frame.h"
#include "session/vba/change_doc_dialog.h"
#include "session/vba/macros.h"
#include "session/vba/manager_dialog.h"
#include "session/vba/new_macro.h"
#include "session/vba/options_dialog.h"
#include "session/vba/text_measure.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 62002;
constexpr int kName = 62017, kRun = 62018, kStepInto = 62019, kEdit = 62020, kCreate = 62021, kDelete = 62022,
              kManager = 62023, kOptions = 62024, kScopes = 62025, kMacros = 62026, kDescription = 62027,
              kClose = 62028, kHelp = 62029;
constexpr int kDrawingsAndProjects = 0, kDrawings = 1, kProjects = 2, kFirstSingle = 3;

constexpr ControlTip kTips[] = {
    {kName, 61025, L"指定要运行、编辑、删除或创建的宏的名称。从可用宏列表中选择一个名称或输入一个名称"},
    {kMacros, 61026, L"列出在\"宏位置\"选定的图形或工程中找到的所有宏。双击列表中的宏名称可用运行改宏。"},
    {kScopes, 61027,
     L"指定其宏列出在宏列表中的工程或图形。用户可以选择列出所有图形和工程中的宏、所有图形中的宏、所有工程中的"
     L"宏、当前"
     L"打开的任意图形中的宏或当前加载的任意工程中的宏。如果未列出工程或图形，则单击“VBA 管理器”进行加载。"},
    {kDescription, 61028,
     L"描述选定的宏。可直接输入要添加或修改的说明。当用户移动到对话框的其他部分时，将会自动保存新说明。"},
    {kRun, 61029, L"运行选定的宏。"},
    {kStepInto, 61030, L"显示\"Visual Basic 编辑器\"并开始执行宏。执行操作将停留在第一行可执行的代码处。"},
    {kEdit, 61031, L"显示\"Visual Basic 编辑器\"和选定的宏。"},
    {kCreate, 61032,
     L"用\"宏名称\"中指定的名称来创建宏，然后显示\"Visual Basic 编辑器\"和新宏的空程序框架。"},
    {kDelete, 61033, L"删除选定的宏。"},
    {kManager, 61034, L"显示 VBA 管理器。"},
    {kOptions, 61035, L"显示 VBA \"选项\"对话框。"},
};

bool runsCode() {
  for (CVrVBAProject* project : loadedProjects()) {
    LONG mode = 0;
    if (const auto code = codeOf(*project); code && SUCCEEDED(code->mode(&mode)) && mode == 1) return true;
  }
  return false;
}

CodeObject<IVbaEditor> vbaEditor() {
  CVrApp* application = gVrApp();
  return application ? fetch(*application, &CVrApp::vbaEditor) : CodeObject<IVbaEditor>();
}

// While code runs, its editor has the macros.
bool showMacrosOfEditor() {
  const auto editor = vbaEditor();
  const auto controls = editor ? fetch(*editor, &IVbaEditor::controlSet, -1) : CodeObject<IVbaControlSet>();
  const auto control = controls ? fetch(*controls, &IVbaControlSet::firstControl) : CodeObject<IVbaControl>();
  if (!control) return false;
  control->setText(messageText(61145, L"Macros"));
  control->setState(1);
  return SUCCEEDED(control->execute());
}

}  // namespace

BEGIN_MESSAGE_MAP(CKxVBARunDlg, CExplainedDialog)
ON_CBN_SELCHANGE(kScopes, &CKxVBARunDlg::OnScopeChanged)
ON_EN_CHANGE(kName, &CKxVBARunDlg::OnNameChanged)
ON_LBN_SELCHANGE(kMacros, &CKxVBARunDlg::OnMacroChanged)
ON_LBN_DBLCLK(kMacros, &CKxVBARunDlg::OnRun)
ON_EN_CHANGE(kDescription, &CKxVBARunDlg::OnDescriptionChanged)
ON_BN_CLICKED(kRun, &CKxVBARunDlg::OnRun)
ON_BN_CLICKED(kStepInto, &CKxVBARunDlg::OnStepInto)
ON_BN_CLICKED(kEdit, &CKxVBARunDlg::OnEdit)
ON_BN_CLICKED(kCreate, &CKxVBARunDlg::OnCreateMacro)
ON_BN_CLICKED(kDelete, &CKxVBARunDlg::OnDelete)
ON_BN_CLICKED(kManager, &CKxVBARunDlg::OnManager)
ON_BN_CLICKED(kOptions, &CKxVBARunDlg::OnOptions)
ON_BN_CLICKED(kClose, &CKxVBARunDlg::OnCancel)
ON_BN_CLICKED(kHelp, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CKxVBARunDlg::CKxVBARunDlg(bool openedFromManager)
    : CExplainedDialog(kTemplate, kxedGetKstxDwgView()), openedFromManager_(openedFromManager) {}

void CKxVBARunDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kMacros, macros_);
  DDX_Control(exchange, kScopes, scopes_);
}

BOOL CKxVBARunDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  fillScopes();
  explainControls(kTips);
  listScope();
  centre();
  setExtent();
  return TRUE;
}

BOOL CKxVBARunDlg::DestroyWindow() {
  if (macros_.m_hWnd) clearMacros();
  return CExplainedDialog::DestroyWindow();
}

// --- what the controls hold

int CKxVBARunDlg::namedEntry() const {
  const KxString name = controlText(*this, kName);
  return name.isEmpty() ? -1 : macros_.FindStringExact(-1, name);
}

int CKxVBARunDlg::wantedEntry() const {
  const int entry = namedEntry();
  if (entry < 0) {
    const KxString missing = text::trim(messageText(61109, L"\n未找到宏。").view());
    KxUiMessageBox(missing, nullptr, MB_ICONEXCLAMATION);
  }
  return entry;
}

IVbaProcedure* CKxVBARunDlg::macroAt(int entry) const {
  return entry < 0 ? nullptr : reinterpret_cast<IVbaProcedure*>(macros_.GetItemData(entry));
}

CodeObject<IVbaProcedure> CKxVBARunDlg::takeMacro(int entry) {
  CodeObject<IVbaProcedure> macro(macroAt(entry));
  if (macro) macros_.SetItemData(entry, 0);
  return macro;
}

CVrVBAProject* CKxVBARunDlg::scopeProject() const {
  const int scope = scopes_.GetCurSel();
  return scope < kFirstSingle ? nullptr : reinterpret_cast<CVrVBAProject*>(scopes_.GetItemData(scope));
}

// --- the lists

void CKxVBARunDlg::fillScopes() {
  scopes_.ResetContent();
  const auto add = [this](const KxString& text, std::uintptr_t data) {
    scopes_.SetItemData(scopes_.InsertString(scopes_.GetCount(), text), data);
  };
  add(messageText(61022, L"所有活动图形和工程"), static_cast<std::uintptr_t>(-1));
  add(messageText(61023, L"所有活动图形"), static_cast<std::uintptr_t>(-2));
  add(messageText(61024, L"所有活动工程"), static_cast<std::uintptr_t>(-3));
  for (const KxApDocument* document : openDocuments()) add(shownName(*document), 0);
  for (CVrVBAProject* project : loadedProjects()) {
    const KxString location = locationOf(*project);
    const auto data = reinterpret_cast<std::uintptr_t>(project);
    if (const int known = scopes_.FindStringExact(-1, location); known >= 0)
      scopes_.SetItemData(known, data);
    else
      add(location, data);
  }
  scopes_.SetCurSel(0);
}

void CKxVBARunDlg::listScope() {
  clearMacros();
  GetDlgItem(kName)->SetWindowText(L"");
  const int scope = scopes_.GetCurSel();
  if (scope == kDrawingsAndProjects || scope == kProjects) listAll(false);
  if (scope == kDrawingsAndProjects || scope == kDrawings) listAll(true);
  if (CVrVBAProject* project = scopeProject()) listMacros(*project, false);
  selectFirst();
}

void CKxVBARunDlg::listAll(bool embedded) {
  for (CVrVBAProject* project : loadedProjects())
    if (isEmbedded(*project) == embedded) listMacros(*project, true);
}

void CKxVBARunDlg::listMacros(CVrVBAProject& project, bool withLocation) {
  const auto code = codeOf(project);
  if (!code) return;
  const KxString prefix = withLocation ? locationOf(project) + L"!" : KxString();
  walkMacros(*code, [&](const KxString& shortName, IVbaProcedure& macro) {
    const int at = macros_.AddString(prefix + shortName.view());
    macro.AddRef();
    macros_.SetItemData(at, reinterpret_cast<std::uintptr_t>(&macro));
    return false;
  });
}

void CKxVBARunDlg::clearMacros() {
  for (int i = 0; i < macros_.GetCount(); ++i) takeMacro(i);
  macros_.ResetContent();
}

void CKxVBARunDlg::selectFirst() {
  if (macros_.GetCount() == 0) return;
  macros_.SetCurSel(0);
  OnMacroChanged();
}

void CKxVBARunDlg::setExtent() {
  const TextMeasure measure(macros_);
  LONG widest = 0;
  for (int i = 0; i < macros_.GetCount(); ++i) {
    CString text;
    macros_.GetText(i, text);
    widest = std::max(widest, measure.sizeOf(text).cx);
  }
  macros_.SendMessage(LB_SETHORIZONTALEXTENT, static_cast<WPARAM>(widest + measure.averageWidth()));
}

// --- what the user chooses and types

void CKxVBARunDlg::OnScopeChanged() { listScope(); }

void CKxVBARunDlg::OnNameChanged() {
  showDescription();
  const KxString name = controlText(*this, kName);
  for (const int button : {kRun, kStepInto, kEdit, kDelete, kCreate})
    GetDlgItem(button)->EnableWindow(!name.isEmpty());
  const int selected = macros_.GetCurSel();
  if (selected < 0 || name.isEmpty()) return;
  CString text;
  macros_.GetText(selected, text);
  if (name == KxString(text)) GetDlgItem(kCreate)->EnableWindow(FALSE);
}

void CKxVBARunDlg::OnMacroChanged() {
  const int selected = macros_.GetCurSel();
  if (selected >= 0) {
    CString text;
    macros_.GetText(selected, text);
    GetDlgItem(kName)->SetWindowText(text);
  }
  OnNameChanged();
}

void CKxVBARunDlg::showDescription() {
  IVbaProcedure* macro = macroAt(namedEntry());
  const KxString description = macro ? ownText(*macro, &IVbaProcedure::description) : newDescription_;
  if (!(controlText(*this, kDescription) == description))
    GetDlgItem(kDescription)->SetWindowText(description);
}

void CKxVBARunDlg::OnDescriptionChanged() {
  IVbaProcedure* macro = macroAt(namedEntry());
  const KxString description = controlText(*this, kDescription);
  if (!macro)
    newDescription_ = description;
  else if (!(ownText(*macro, &IVbaProcedure::description) == description))
    macro->setDescription(BorrowedText(description));
}

// --- what is done with a macro

void CKxVBARunDlg::OnRun() {
  const bool isListed = namedEntry() >= 0;
  OnOK();
  KxString name = controlText(*this, kName);
  const CVrVBAProject* project = scopeProject();
  // Other projects may have a macro of this name too.
  if (project && name.find(L"!") < 0) name = locationOf(*project) + L"!" + name.view();
  CVrApp* application = vbaAvailable() ? gVrApp() : nullptr;
  if (application && FAILED(application->runMacro(name)) && !isListed)
    complain(messageText(61109, L"\n未找到宏。"));
}

void CKxVBARunDlg::OnStepInto() {
  const int wanted = wantedEntry();
  if (wanted < 0) return;
  OnOK();
  const auto editor = vbaEditor();
  const auto macro = editor ? takeMacro(wanted) : CodeObject<IVbaProcedure>();
  if (!macro) return;
  LONG before = 0;
  editor->stepMode(&before);
  editor->setStepMode(1);
  try {
    VARIANT result;
    macro->run(0, &result);
    VariantClear(&result);
  } catch (...) {  // of the macro's own, which the editor has shown
  }
  editor->setStepMode(before);
}

void CKxVBARunDlg::OnEdit() {
  const int wanted = wantedEntry();
  if (wanted < 0) return;
  OnOK();
  if (const auto macro = takeMacro(wanted)) macro->show();
}

void CKxVBARunDlg::OnCreateMacro() {
  const KxString name = newMacroName(controlText(*this, kName).view());
  if (name.isEmpty()) {
    GetDlgItem(kName)->SetFocus();
    return;
  }
  const KxString description = controlText(*this, kDescription);
  CVrVBAProject* project = scopeProject();
  const bool asksDrawing = !project;
  if (asksDrawing) {
    CKxVbaChangeDocDlg chooser(this, name);
    if (chooser.DoModal() != IDOK || !chooser.chosen()) return;
    OnOK();
    CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
    if (!manager || FAILED(manager->documentProject(chooser.chosen(), &project)) || !project) return;
  }
  if (!makeMacro(*project, name, description, m_hWnd)) return;
  setExtent();
  if (!asksDrawing) OnOK();
}

void CKxVBARunDlg::OnDelete() {
  const int wanted = wantedEntry();
  if (wanted < 0) return;
  if (IVbaProcedure* macro = macroAt(wanted)) {
    const KxString question =
        KxString().format(messageText(61036, L"是否删除宏 %s?"), ownText(*macro, &IVbaProcedure::name));
    if (KxUiMessageBox(question, nullptr, MB_YESNO | MB_ICONEXCLAMATION) == IDYES &&
        SUCCEEDED(macro->remove())) {
      takeMacro(wanted);
      macros_.DeleteString(wanted);
      if (macros_.GetCount() == 0) GetDlgItem(kName)->SetWindowText(L"");
      selectFirst();
    }
  }
  setExtent();
}

// --- other dialogs

void CKxVBARunDlg::OnManager() {
  if (openedFromManager_) return EndDialog(0);
  BeginEditorCommand();
  const std::intptr_t result = showVbaManagerDialog(true);
  CompleteEditorCommand(TRUE);
  if (result >= 1) return OnOK();
  // Projects may have come and gone there.
  fillScopes();
  listScope();
  setExtent();
}

void CKxVBARunDlg::OnOptions() {
  if (vbaAvailable()) CKxVBARunOptDlg(this).DoModal();
}

std::intptr_t showVbaMacrosDialog(bool openedFromManager) {
  if (!vbaAvailable()) return 0;
  if (runsCode()) return showMacrosOfEditor() ? 1 : 2;
  return CKxVBARunDlg(openedFromManager).DoModal();
}
