/*
 * Connects lists of formats with the pages that show them. A page fills its list from the last
 * setting, lets an existing field's format override it, and builds its format from the selected
 * row, to which the text pages add tokens for the kind of value.
 */
#include "fields/pages/list_format_pages.h"

#include "access/local_message.h"
#include "fields/pages/format_tokens.h"

BOOL ListFormatPage::OnInitDialog() {
  CVrFdUiFieldFrmBaseWnd::OnInitDialog();
  // The list needs its window before it can be filled.
  list_.SubclassDlgItem(listControl(), this);
  if (kind_.choices.empty())
    list_.fillWithDates(kind_.setting);
  else
    list_.fill(kind_.choices, kind_.setting);
  // Without a match the remembered row stays selected.
  if (const KxString* format = existingFormat()) list_.select(*format, kind_.token);
  return TRUE;
}

void ListFormatPage::saveSettings() const {
  if (IsWindowVisible()) list_.saveSelection(kind_.setting);
}

KxString CVrFdUiFieldFrmStringWnd::buildFormat() const {
  return ListFormatPage::buildFormat() + (isBooleanSysvar(expression) ? L"%bl3" : L"");
}

KxString CVrFdUiFieldFrmStringWndEx::buildFormat() const {
  // Calls the list's version directly, since that of CVrFdUiFieldFrmStringWnd would add %bl3 a
  // second time.
  return ListFormatPage::buildFormat() + valueToken_.view() + (isBooleanSysvar(expression) ? L"%bl3" : L"");
}

void CVrFdUiFieldFrmStringWndEx::setValueKind(int kind, bool reselect) {
  constexpr int kFirstBoolean = 1, kFirstName = 6, kLast = 12;
  if (kind == valueKind_) return;
  // Kinds 1 to 5 become %bl0 to %bl4, and 6 to 12 become %en0 to %en6.
  valueKind_ = kind;
  if (kind < kFirstBoolean)
    valueToken_.setEmpty();
  else if (kind < kFirstName)
    valueToken_.format(L"%%bl%d", kind - kFirstBoolean);
  else if (kind <= kLast)
    valueToken_.format(L"%%en%d", kind - kFirstName);
  if (reselect) selectFirst();
}

BOOL CVrFdUiFieldFrmDateWnd::OnInitDialog() {
  SetDlgItemText(40091, messageText(31648, L"日期格式(&D):"));
  SetDlgItemText(40093, messageText(31649, L"样例(&X):"));
  return ListFormatPage::OnInitDialog();
}

void CVrFdUiFieldFrmDateWnd::setPageTexts(const KxString&, const KxString&) {
  SetDlgItemText(valueControl(), buildFormat());
}
