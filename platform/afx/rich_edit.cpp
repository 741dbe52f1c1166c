/*
 * Turns calls on a rich edit control into its EM_ messages, with ranges and formats passed as
 * structures that the control reads or fills.
 */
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

int CRichEditCtrl::GetTextRange(int from, int end, CString& text) const {
  // EM_GETTEXTRANGE is given no buffer size, so the buffer is made to hold the whole text and a
  // terminator.
  std::wstring buffer(static_cast<std::size_t>(GetWindowTextLengthW(m_hWnd)) + 1, L'\0');
  TEXTRANGEW range{{from, end}, buffer.data()};
  const int length = send(EM_GETTEXTRANGE, 0, &range);
  text = std::wstring_view(buffer).substr(0, static_cast<std::size_t>(length));
  return length;
}
