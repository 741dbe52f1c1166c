#include "afx/controls.h"

CStatic::~CStatic() = default;
CEdit::~CEdit() = default;
CButton::~CButton() = default;
CListBox::~CListBox() = default;
CComboBox::~CComboBox() = default;

namespace {

CString entryText(const CWnd& list, UINT getLength, UINT getText, int at) {
  const LRESULT length = list.SendMessage(getLength, static_cast<WPARAM>(at));
  if (length < 0) return {};
  std::wstring buffer(static_cast<std::size_t>(length), L'\0');
  list.SendMessage(getText, static_cast<WPARAM>(at), reinterpret_cast<LPARAM>(buffer.data()));
  return std::wstring_view(buffer);
}

}  // namespace

void CListBox::GetText(int at, CString& text) const {
  text = entryText(*this, LB_GETTEXTLEN, LB_GETTEXT, at);
}

void CComboBox::GetLBText(int at, CString& text) const {
  text = entryText(*this, CB_GETLBTEXTLEN, CB_GETLBTEXT, at);
}

BEGIN_MESSAGE_MAP(CButton, CWnd)
ON_MESSAGE_REFLECT(WM_DRAWITEM, &CButton::DrawItem)
END_MESSAGE_MAP()

BEGIN_MESSAGE_MAP(CListBox, CWnd)
ON_MESSAGE_REFLECT(WM_DRAWITEM, &CListBox::DrawItem)
END_MESSAGE_MAP()

BEGIN_MESSAGE_MAP(CComboBox, CWnd)
ON_MESSAGE_REFLECT(WM_DRAWITEM, &CComboBox::DrawItem)
END_MESSAGE_MAP()
