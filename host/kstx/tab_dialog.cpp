#include "kstx/tab_dialog.h"

#include <algorithm>

#include "platform/dialogs/template.h"

CKdUiTabChildDialog::~CKdUiTabChildDialog() = default;
CKdUiTab::~CKdUiTab() = default;
CKdUiTabMainDialog::~CKdUiTabMainDialog() = default;
CKxUiTabChildDialog::~CKxUiTabChildDialog() = default;
CKxUiTabMainDialog::~CKxUiTabMainDialog() = default;

void CKdUiTabChildDialog::OnTabActivation(BOOL) {}
BOOL CKdUiTabChildDialog::OnTabChanging() { return TRUE; }
void CKdUiTabChildDialog::OnMainDialogOK() {}
void CKdUiTabChildDialog::OnMainDialogCancel() {}
void CKdUiTabChildDialog::OnMainDialogApply() {}

BOOL CKdUiTab::SetActiveTab(int tab) {
  if (tab < 0 || tab >= GetItemCount()) return FALSE;
  SetCurSel(tab);
  if (dialog_) dialog_->show(tab);
  return TRUE;
}

CKdUiTabChildDialog* CKdUiTab::GetPage(int tab) const {
  const bool exists = dialog_ && tab >= 0 && tab < static_cast<int>(dialog_->pages_.size());
  return exists ? dialog_->pages_[static_cast<std::size_t>(tab)] : nullptr;
}

void CKdUiTabMainDialog::SetKstxTabPointer(CKdUiTab* tab) {
  tab_ = tab;
  tab->dialog_ = this;
}

int CKdUiTabMainDialog::AddTab(int at, const wchar_t* text, UINT templateId, CKdUiTabChildDialog* page) {
  at = tab_->InsertItem(at, text);
  pages_.insert(pages_.begin() + at, page);
  if (page->Create(templateId, this)) placeBehind(page->m_hWnd, tab_->m_hWnd);
  return at;
}

void CKdUiTabMainDialog::show(int tab) {
  CKdUiTabChildDialog* page = tab_->GetPage(tab);
  if (page == active_) return;
  if (active_) {
    active_->ShowWindow(SW_HIDE);
    active_->OnTabActivation(FALSE);
  }
  active_ = page;
  if (!page) return;
  page->ShowWindow(SW_SHOW);
  page->OnTabActivation(TRUE);
}

BOOL CKdUiTabMainDialog::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
  const auto notice = reinterpret_cast<const NMHDR*>(lParam);
  const bool isOfTab = tab_ && notice->hwndFrom == tab_->m_hWnd;
  if (isOfTab && notice->code == TCN_SELCHANGING && active_ && !active_->OnTabChanging()) {
    *result = TRUE;
    return TRUE;
  }
  if (isOfTab && notice->code == TCN_SELCHANGE) show(tab_->GetCurSel());
  return CKdUiDialog::OnNotify(wParam, lParam, result);
}

void CKdUiTabMainDialog::OnOK() {
  if (active_ && !active_->OnTabChanging()) return;
  for (CKdUiTabChildDialog* page : pages_) page->OnMainDialogOK();
  CKdUiDialog::OnOK();
}

void CKdUiTabMainDialog::OnCancel() {
  for (CKdUiTabChildDialog* page : pages_) page->OnMainDialogCancel();
  CKdUiDialog::OnCancel();
}

void CKdUiTabMainDialog::RaiseApplyEvent() {
  for (CKdUiTabChildDialog* page : pages_) page->OnMainDialogApply();
}
