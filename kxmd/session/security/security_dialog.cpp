#include "session/security/security_dialog.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "kxcore/frame_services.h"
#include "kxcore/vba.h"
#include "session/security/security.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42720, kLevelTemplate = 42722, kPublishersTemplate = 42727;
constexpr int kTabs = 42721, kList = 42728, kView = 42729, kRemove = 42730;
constexpr UINT kHighestLevelButton = 42723, kLowestLevelButton = 42726;  // for 4 down to 1
constexpr const wchar_t *kLevel = L"SecurityLevel", *kLastTab = L"SecurityLastTab";

int levelOf(UINT button) { return static_cast<int>(kLowestLevelButton - button) + 1; }

KxString nameOf(PCCERT_CONTEXT certificate, DWORD options) {
  wchar_t name[256] = {};
  CertGetNameStringW(certificate, CERT_NAME_SIMPLE_DISPLAY_TYPE, options, nullptr, name, std::size(name));
  return name;
}

KxString friendlyName(PCCERT_CONTEXT certificate) {
  wchar_t name[128] = {};
  DWORD size = sizeof name;
  const bool hasOne = CertGetCertificateContextProperty(certificate, CERT_FRIENDLY_NAME_PROP_ID, name, &size);
  return hasOne ? KxString(name) : messageText(43336, L"<None>");
}

KxString expiryDay(PCCERT_CONTEXT certificate) {
  int year = 0, month = 0, day = 0;
  return CertGetLocalExpiry(certificate, year, month, day)
             ? KxString().format(L"%04d-%02d-%02d", year, month, day)
             : KxString();
}

}  // namespace

// --- the level

BEGIN_MESSAGE_MAP(CSecurityLevelPage, CKxUiTabChildDialog)
ON_COMMAND_RANGE(kHighestLevelButton, kLowestLevelButton, &CSecurityLevelPage::OnLevel)
END_MESSAGE_MAP()

BOOL CSecurityLevelPage::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  GetDlgItem(static_cast<int>(kLowestLevelButton) - owner_.level + 1)->SendMessage(BM_SETCHECK, BST_CHECKED);
  return TRUE;
}

BOOL CSecurityLevelPage::OnLevel(UINT button) {
  owner_.level = levelOf(button);
  return TRUE;
}

// --- the publishers

BEGIN_MESSAGE_MAP(CTrustedPublishersPage, CKxUiTabChildDialog)
ON_WM_DESTROY()
ON_BN_CLICKED(kView, &CTrustedPublishersPage::OnView)
ON_BN_CLICKED(kRemove, &CTrustedPublishersPage::OnRemove)
ON_NOTIFY(NM_CLICK, kList, &CTrustedPublishersPage::OnClick)
END_MESSAGE_MAP()

CTrustedPublishersPage::~CTrustedPublishersPage() {
  for (const PCCERT_CONTEXT certificate : removed_) CertFreeCertificateContext(certificate);
  CertCloseStore(store_, CERT_CLOSE_STORE_FORCE_FLAG);
}

void CTrustedPublishersPage::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabChildDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kList, list_);
  DDX_Control(exchange, kView, view_);
  DDX_Control(exchange, kRemove, remove_);
}

BOOL CTrustedPublishersPage::OnInitDialog() {
  CKxUiTabChildDialog::OnInitDialog();
  addColumns();
  fillList();
  enableButtons(false);
  return FALSE;
}

void CTrustedPublishersPage::addColumns() {
  constexpr int kScrollBar = 17;
  list_.SetExtendedStyle(list_.GetExtendedStyle() | LVS_EX_FULLROWSELECT);
  CRect client;
  list_.GetClientRect(&client);
  const KxString headers[] = {messageText(43332, L"Issued To"), messageText(43333, L"Issued By"),
                              messageText(43334, L"Expiration Date"), messageText(43335, L"Friendly Name")};
  const int count = static_cast<int>(std::size(headers));
  for (int i = 0; i < count; ++i)
    list_.InsertColumn(i, headers[i], LVCFMT_LEFT, std::max((client.Width() - kScrollBar) / count, 0));
}

void CTrustedPublishersPage::fillList() {
  store_ = CertOpenSystemStoreW(0, L"TrustedPublisher");
  if (!store_) return;
  for (PCCERT_CONTEXT next = CertEnumCertificatesInStore(store_, nullptr); next;
       next = CertEnumCertificatesInStore(store_, next))
    addRow(next);
}

void CTrustedPublishersPage::addRow(PCCERT_CONTEXT certificate) {
  const int row = list_.InsertItem(list_.GetItemCount(), nameOf(certificate, 0));
  list_.SetItemText(row, 1, nameOf(certificate, CERT_NAME_ISSUER_FLAG));
  list_.SetItemText(row, 2, expiryDay(certificate));
  list_.SetItemText(row, 3, friendlyName(certificate));
  list_.SetItemData(row, reinterpret_cast<std::uintptr_t>(CertDuplicateCertificateContext(certificate)));
}

PCCERT_CONTEXT CTrustedPublishersPage::certificateAt(int row) const {
  return reinterpret_cast<PCCERT_CONTEXT>(list_.GetItemData(row));
}

void CTrustedPublishersPage::OnDestroy() {
  for (int row = 0; row < list_.GetItemCount(); ++row) CertFreeCertificateContext(certificateAt(row));
  list_.DeleteAllItems();
  CKxUiTabChildDialog::OnDestroy();
}

void CTrustedPublishersPage::enableButtons(bool enabled) {
  view_.EnableWindow(enabled);
  remove_.EnableWindow(enabled);
}

void CTrustedPublishersPage::OnClick(NMHDR*, LRESULT*) {
  const int row = list_.GetNextItem(-1, LVNI_SELECTED);
  enableButtons(row >= 0 && (list_.GetItemState(row, LVIS_FOCUSED) & LVIS_FOCUSED));
}

void CTrustedPublishersPage::OnView() {
  const int row = list_.GetNextItem(-1, LVNI_SELECTED);
  if (row >= 0 && view_.IsWindowEnabled())
    CryptUIDlgViewContext(CERT_STORE_CERTIFICATE_CONTEXT, certificateAt(row), nullptr, nullptr, 0, nullptr);
}

void CTrustedPublishersPage::OnRemove() {
  const int row = list_.GetNextItem(-1, LVNI_SELECTED);
  if (row < 0 || !remove_.IsWindowEnabled()) return;
  if (const PCCERT_CONTEXT certificate = certificateAt(row)) removed_.push_back(certificate);
  list_.DeleteItem(row);
}

DWORD CTrustedPublishersPage::removeFromStore() {
  DWORD firstError = 0;
  for (; !removed_.empty(); removed_.pop_back())
    if (!CertDeleteCertificateFromStore(removed_.back()) && firstError == 0) firstError = GetLastError();
  return firstError;
}

// --- the dialog

CSecurityDlg::CSecurityDlg() : CKxUiTabMainDialog(kTemplate) {
  SetDialogName(L"dialog_security");
  DWORD stored = 0;
  if (GetDialogData(kLevel, stored) && stored >= 1 && stored <= 4) level = static_cast<int>(stored);
}

void CSecurityDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabMainDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kTabs, tabs_);
}

BOOL CSecurityDlg::OnInitDialog() {
  CKxUiTabMainDialog::OnInitDialog();
  SetKstxTabPointer(&tabs_);
  AddTab(0, messageText(43330, L"&SecurityLevel"), kLevelTemplate, &levels_);
  AddTab(1, messageText(43331, L"&TrustedPublishers"), kPublishersTemplate, &publishers_);
  DWORD tab = 0;
  GetDialogData(kLastTab, tab);
  tabs_.SetActiveTab(tab == 1 ? 1 : 0);
  return TRUE;
}

void CSecurityDlg::OnOK() {
  SetDialogData(kLastTab, static_cast<DWORD>(tabs_.GetActiveTab()));
  SetDialogData(kLevel, static_cast<DWORD>(level));
  if (const DWORD error = publishers_.removeFromStore()) {
    wchar_t reason[256] = {};
    FormatSystemMessage(error, reason, std::size(reason));
    if (CVrFrameServices* frame = hostFrameServices()) frame->messageBox(L"", reason, MB_OK);
  }
  CKxUiTabMainDialog::OnOK();
}

void cmdSecurity() {
  if (CSecurityDlg().DoModal() != IDOK) return;
  if (CVrApp* application = gVrApp()) application->enableMacroProtection();
}
