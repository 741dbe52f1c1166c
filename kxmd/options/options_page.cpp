#include "options/options_page.h"

#include <vector>

BOOL COptionsPageBase::OnInitDialog() {
  Explained<CKxUiTabChildDialog>::OnInitDialog();
  initHelpTexts();
  return TRUE;
}

BOOL COptionsPageBase::OnTabChanging() { return ExchangeData(TRUE); }

void COptionsPageBase::OnMainDialogOK() { OnMainDialogApply(); }

void COptionsPageBase::OnMainDialogApply() {
  if (!modified_) return;
  if (!ExchangeData(TRUE)) {
    setModified();
    return;
  }
  modified_ = FALSE;
  saveSettings();
}

void COptionsPageBase::setModified() {
  modified_ = TRUE;
  GetParent()->GetDlgItem(kApplyOptions)->EnableWindow(TRUE);
}

void COptionsPageBase::letFollow(int kind, int percent, std::initializer_list<int> controls) {
  std::vector<_dlgControlTag> tags;
  for (const int control : controls) tags.push_back({control, kind, percent});
  SetControlProperty(tags.data(), static_cast<int>(tags.size()));
}
