#include "afx/rich_edit.h"

CRichEditCtrl::~CRichEditCtrl() = default;

void CRichEditCtrl::SetSel(int from, int end) {
  CHARRANGE selection{from, end};
  send(EM_EXSETSEL, 0, &selection);
}

DWORD CRichEditCtrl::GetSelectionCharFormat(CHARFORMAT2W& format) const {
  return static_cast<DWORD>(send(EM_GETCHARFORMAT, SCF_SELECTION, &format));
}
DWORD CRichEditCtrl::GetDefaultCharFormat(CHARFORMAT2W& format) const {
  return static_cast<DWORD>(send(EM_GETCHARFORMAT, SCF_DEFAULT, &format));
}
