#include "dialogs/explained_dialog.h"

#include "access/local_message.h"

BOOL CExplainedDialog::PreTranslateMessage(MSG* message) {
  if (tips_.m_hWnd) tips_.RelayEvent(message);
  return CKxUiDialog::PreTranslateMessage(message);
}

void CExplainedDialog::explainControls(std::span<const ControlTip> tips) {
  constexpr int kMaxWidth = 360;
  tips_.Create(this, TTS_ALWAYSTIP);
  tips_.SetMaxTipWidth(kMaxWidth);
  for (const ControlTip& tip : tips)
    tips_.AddTool(GetDlgItem(tip.control), messageText(tip.message, tip.text));
  tips_.Activate(TRUE);
}

void CExplainedDialog::centre() {
  const CWnd* parent = GetParent();
  if (!parent) return;
  RECT own, around;
  GetWindowRect(&own);
  parent->GetWindowRect(&around);
  const LONG width = own.right - own.left, height = own.bottom - own.top;
  const LONG left = (around.left + around.right - width) / 2, top = (around.top + around.bottom - height) / 2;
  MoveWindow({left, top, left + width, top + height});
}
