#include "dialogs/explained_dialog.h"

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
