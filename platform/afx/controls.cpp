#include "afx/controls.h"

CStatic::~CStatic() = default;
CEdit::~CEdit() = default;
CButton::~CButton() = default;
CListBox::~CListBox() = default;

void CListBox::GetText(int at, CString& text) const {
  const LRESULT length = SendMessage(LB_GETTEXTLEN, static_cast<WPARAM>(at));
  std::wstring buffer(length < 0 ? 0 : static_cast<std::size_t>(length), L'\0');
  if (length >= 0) SendMessage(LB_GETTEXT, static_cast<WPARAM>(at), reinterpret_cast<LPARAM>(buffer.data()));
  text = std::wstring_view(buffer);
}
