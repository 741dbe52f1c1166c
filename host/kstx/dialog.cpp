#include "kstx/dialog.h"

#include "kstx/registry_access.h"
#include "kxcore/help.h"
#include "kxcore/main_frame.h"
#include "kxcore/profile_names.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "win/dialog.h"

CKdUiBaseDialog::~CKdUiBaseDialog() = default;
CKdUiDialog::~CKdUiDialog() = default;
CKxUiDialog::~CKxUiDialog() = default;

void CKdUiBaseDialog::BeginEditorCommand() { stepAside(); }

void CKdUiBaseDialog::CompleteEditorCommand(BOOL showAgain) {
  if (showAgain) stepBack();
}

void CKdUiBaseDialog::CancelEditorCommand() {
  stepBack();  // with the dialogs that stay
  EndDialog(IDCANCEL);
}

CWnd* CKdUiBaseDialog::AppMainWindow() { return kxedGetKstxFrame(); }

KxString CKdUiDialog::GetDialogKey() const {
  return text::format(L"%s\\%s\\%s\\Dialogs\\%s", kxutProfileFileName(), kxutProfileRootName(),
                      kxutCurrentProfileName(), name_);
}

BOOL CKdUiDialog::GetDialogData(const wchar_t* name, DWORD& value) const {
  return CKdUiRegistryAccess(HKEY_CURRENT_USER, GetDialogKey()).GetDWord(name, value);
}

BOOL CKdUiDialog::SetDialogData(const wchar_t* name, DWORD value) const {
  return CKdUiRegistryWriteAccess(HKEY_CURRENT_USER, GetDialogKey()).SetDWord(name, value);
}

void CKdUiDialog::SetControlProperty(const _dlgControlTag* tags, int count) {
  CallLog& calls = Machine::current().calls;
  for (const _dlgControlTag* tag = tags; tag < tags + count; ++tag)
    calls.add(L"SetControlProperty", L"%d, %d, %d", tag->id, tag->kind, tag->percent);
}

void CKdUiDialog::StorePixelData() { Machine::current().calls.add(L"StorePixelData", L"%s", name_); }

void CKdUiDialog::DoDialogHelp() { kxedFunHelp(nullptr); }
