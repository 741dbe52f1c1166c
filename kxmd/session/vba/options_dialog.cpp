#include "session/vba/options_dialog.h"

#include "afx/data_exchange.h"
#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"
#include "session/vba/projects.h"

namespace {

constexpr UINT kTemplate = 62003;
constexpr int kEmbeds = 62030, kWarns = 62031, kBreaks = 62032, kOk = 62033, kCancel = 62034, kHelp = 62035;
constexpr const wchar_t *kAutoEmbedding = L"AutoEmbedding", *kShowSecurityDlg = L"ShowSecurityDlg",
                        *kAllowBreakOnErrors = L"AllowBreakOnErrors";

constexpr ControlTip kTips[] = {
    {kEmbeds, 63015,
     L"Automatically creates an embedded VBA project for all drawings when you open the drawing."},
    {kBreaks, 63016,
     L"Allows VBA to enter Break mode when an error is encountered,Break mode is a temporary suspension of "
     L"program "
     L"execution in the development environment.In Break mode, you can examine,debug,reset,step through,or "
     L"continue "
     L"program execution."},
    {kWarns, 63017,
     L"Enables the virus protection mechanism for VBA macros.the virus protection meshanism displays a "
     L"built-in "
     L"warning message whenever you open a drawing that might contain macro viruses."},
};

KxString settingsKey() { return dialogSettingsPath(L"kstxvba"); }

bool hasProject(const KxApDocument* document) {
  for (const CVrVBAProject* project : loadedProjects())
    if (isEmbeddedIn(*project, document)) return true;
  return false;
}

// Drawings that have macros keep them.
void embedInOpenDrawings() {
  for (KxApDocument* document : openDocuments()) {
    if (hasProject(document)) continue;
    CVrVBAProject* project = makeVbaProject();
    if (!project) continue;
    CVrVBAPrjMgr* manager = kxedGetVBAProjMngImpl();
    if (FAILED(manager->attachProject(document, project))) {
      manager->unloadProject(project);
      continue;
    }
    project->setDocument(document);
    project->setLocation(shownName(*document));
  }
}

bool isChecked(const CButton& box) { return box.GetCheck() == BST_CHECKED; }

}  // namespace

BEGIN_MESSAGE_MAP(CKxVBARunOptDlg, CExplainedDialog)
ON_BN_CLICKED(kOk, &CKxVBARunOptDlg::OnOkButton)
ON_BN_CLICKED(kCancel, &CKxVBARunOptDlg::OnCancel)
ON_BN_CLICKED(kHelp, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CKxVBARunOptDlg::CKxVBARunOptDlg(CWnd* parent) : CExplainedDialog(kTemplate, parent) {}

void CKxVBARunOptDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kEmbeds, embeds_);
  DDX_Control(exchange, kWarns, warns_);
  DDX_Control(exchange, kBreaks, breaks_);
}

BOOL CKxVBARunOptDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  explainControls(kTips);
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, settingsKey());
  if (key.IsOpen()) {
    key.GetDWord(kAutoEmbedding, autoEmbedding_);
    key.GetDWord(kShowSecurityDlg, showSecurityDlg_);
    key.GetDWord(kAllowBreakOnErrors, allowBreakOnErrors_);
  }
  if (autoEmbedding_) embeds_.SetCheck(BST_CHECKED);
  if (showSecurityDlg_) warns_.SetCheck(BST_CHECKED);
  if (allowBreakOnErrors_) breaks_.SetCheck(BST_CHECKED);
  return TRUE;
}

void CKxVBARunOptDlg::OnOkButton() {
  const bool embedded = autoEmbedding_ != 0;
  autoEmbedding_ = isChecked(embeds_);
  if (autoEmbedding_ && !embedded) embedInOpenDrawings();
  allowBreakOnErrors_ = isChecked(breaks_);
  showSecurityDlg_ = isChecked(warns_);
  if (const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, settingsKey()); key.IsOpen()) {
    key.SetDWord(kAutoEmbedding, autoEmbedding_);
    key.SetDWord(kShowSecurityDlg, showSecurityDlg_);
    key.SetDWord(kAllowBreakOnErrors, allowBreakOnErrors_);
  }
  if (CVrApp* application = gVrApp())
    showSecurityDlg_ ? application->enableMacroProtection() : application->disableMacroProtection();
  OnOK();
}
