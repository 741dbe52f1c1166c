#include "options/options_dialog.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "kxcore/documents.h"
#include "kxcore/help.h"
#include "kxcore/profile_manager.h"
#include "kxcore/spaces.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "kxcore/variables.h"
#include "options/interface_of_profile.h"
#include "options/pages/display_page.h"
#include "options/pages/drafting_page.h"
#include "options/pages/files_page.h"
#include "options/pages/open_save_page.h"
#include "options/pages/plot_page.h"
#include "options/pages/profile_page.h"
#include "options/pages/selection_page.h"
#include "options/pages/user_page.h"

namespace {

constexpr UINT kTemplate = 42000;
constexpr int kTabs = 42005, kDrawingLabel = 42004, kProfileCaption = 42002, kDrawingCaption = 42003;
constexpr const wchar_t *kName = L"OptionsDialog", *kActiveTab = L"ActiveTab";

constexpr _dlgControlTag kFollows[] = {
    {kTabs, 32, 100},         {kTabs, 16, 100},       {kProfileLabel, 16, 50}, {kProfileCaption, 1, 50},
    {kDrawingCaption, 1, 50}, {kDrawingLabel, 1, 50}, {kDrawingLabel, 16, 50}, {IDOK, 1, 100},
    {IDCANCEL, 1, 100},       {IDHELP, 1, 100},       {kApplyOptions, 1, 100}, {IDOK, 2, 100},
    {IDCANCEL, 2, 100},       {IDHELP, 2, 100},       {kApplyOptions, 2, 100}};

// Back from a viewport that has the whole window.
void restoreViewport() {
  KxApDocument* document = vrDocumentServices()->currentDocument();
  KxResBuf state;
  if (!document || kxedGetVarEx(L"VPMAXIMIZEDSTATE", &state, document->documentDatabase()) != RTNORM ||
      state.integer != 1)
    return;
  kxedSetVarVpMax(false);
  kxedPspace();
}

}  // namespace

BEGIN_MESSAGE_MAP(COptionsDlg, CKxUiTabMainDialog)
ON_BN_CLICKED(kApplyOptions, &COptionsDlg::OnApply)
ON_BN_CLICKED(IDHELP, &COptionsDlg::OnHelp)
END_MESSAGE_MAP()

COptionsDlg::COptionsDlg(int tab, const wchar_t* filesNode)
    : CKxUiTabMainDialog(kTemplate), requestedTab_(tab), filesNode_(filesNode) {
  SetDialogName(kName);
  auto files = std::make_unique<COptionsPagePath>();
  files_ = files.get();
  pages_ = {std::move(files),
            std::make_unique<COptionsPageDisplay>(),
            std::make_unique<COptionsPageOpenSave>(),
            std::make_unique<COptionsPagePlotPublish>(),
            std::make_unique<COptionsPageUserSettings>(),
            std::make_unique<COptionsPageDrawing>(),
            std::make_unique<COptionsPageSSet>(),
            std::make_unique<COptionsPageProfile>(*this)};
}

COptionsDlg::~COptionsDlg() = default;

void COptionsDlg::addTabs() {
  const struct {
    KxString title;
    UINT page;
  } tabs[] = {{messageText(30901, L"文件"), 42030},         {messageText(30902, L"显示"), 42060},
              {messageText(30903, L"打开和保存"), 42140},   {messageText(30908, L"Plot and Publish"), 43040},
              {messageText(30904, L"用户系统配置"), 42200}, {messageText(30905, L"绘图"), 42250},
              {messageText(30906, L"选择集"), 42300},       {messageText(30907, L"配置"), 42350}};
  for (int i = 0; const auto& [title, page] : tabs) {
    AddTab(i, title, page, pages_[static_cast<std::size_t>(i)].get());
    ++i;
  }
}

int COptionsDlg::firstTab() const {
  DWORD stored = 0;
  if (requestedTab_ < 0) GetDialogData(kActiveTab, stored);
  const auto tab = requestedTab_ < 0 ? stored : static_cast<DWORD>(requestedTab_);
  return tab < pages_.size() ? static_cast<int>(tab) : 0;
}

BOOL COptionsDlg::OnInitDialog() {
  CKxUiTabMainDialog::OnInitDialog();
  SetControlProperty(kFollows, static_cast<int>(std::size(kFollows)));
  profileName_.SubclassDlgItem(kProfileLabel, this);
  drawingName_.SubclassDlgItem(kDrawingLabel, this);
  tabs_.SubclassDlgItem(kTabs, this);
  SetKstxTabPointer(&tabs_);
  addTabs();
  CVrUiManager* interface = CVrSystem::instance()->vrUiManager();
  interface->registerDialog(kName, this);
  tabs_.SetActiveTab(firstTab());
  const KxApDocument* document = vrDocumentServices()->currentDocument();
  drawingName_.SetWindowText(document ? document->documentName() : L" ");
  reloadPages(false);
  interface->refresh();
  if (!filesNode_.isEmpty()) files_->selectHeading(filesNode_);
  return TRUE;
}

void COptionsDlg::showProfileName() {
  profileName_.SetWindowText(CVrSystem::instance()->vrAppInfo()->currentProfileName());
}

void COptionsDlg::reloadPages(bool appliesProfile) {
  showProfileName();
  for (const auto& page : pages_) {
    page->loadSettings();
    page->ExchangeData(FALSE);
  }
  if (appliesProfile) applyInterfaceOfProfile();
  // Filling a control counts as a change like the user's.
  for (const auto& page : pages_) page->clearModified();
  GetDlgItem(kApplyOptions)->EnableWindow(FALSE);
}

void COptionsDlg::OnOK() {
  CKdUiTabChildDialog* active = tabs_.GetPage(tabs_.GetActiveTab());
  if (active && !active->OnTabChanging()) return;
  restoreViewport();
  SetDialogData(kActiveTab, static_cast<DWORD>(tabs_.GetActiveTab()));
  CKxUiTabMainDialog::OnOK();
  kxapSaveCurrentSettings();
}

void COptionsDlg::OnCancel() {
  files_->dropLabelEdit();
  CKxUiTabMainDialog::OnCancel();
}

BOOL COptionsDlg::OnApply() {
  GetDlgItem(kApplyOptions)->EnableWindow(FALSE);
  RaiseApplyEvent();
  return TRUE;
}

BOOL COptionsDlg::OnHelp() {
  kxedFunHelp(nullptr);
  return TRUE;
}
