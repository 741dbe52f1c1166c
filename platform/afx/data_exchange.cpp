#include "afx/data_exchange.h"

#include <algorithm>

#include "platform/controls/slider.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/strings/whole_number.h"
#include "win/dialog.h"

namespace {

// Sets the control's number in one direction and reads it in the other.
void exchangeNumber(CDataExchange* exchange, int id, int& value, UINT get, UINT set) {
  const HWND control = exchange->PrepareCtrl(id);
  if (exchange->m_bSaveAndValidate)
    value = static_cast<int>(SendMessageW(control, get, 0, 0));
  else
    SendMessageW(control, set, static_cast<WPARAM>(value), 0);
}

void refuse(CDataExchange& exchange, const wchar_t* why) {
  MessageBoxW(exchange.m_pDlgWnd->m_hWnd, Machine::current().modules.caption(why), nullptr,
              MB_ICONEXCLAMATION);
  exchange.Fail();
}

}  // namespace

CUserException::~CUserException() = default;

HWND CDataExchange::PrepareCtrl(int id) {
  isEdit_ = false;
  const CWnd* control = m_pDlgWnd->GetDlgItem(id);
  return last_ = control ? control->m_hWnd : nullptr;
}

HWND CDataExchange::PrepareEditCtrl(int id) {
  PrepareCtrl(id);
  isEdit_ = true;
  return last_;
}

void CDataExchange::Fail() {
  SetFocus(last_);
  if (isEdit_) SendMessageW(last_, EM_SETSEL, 0, -1);
  throw CUserException();
}

void DDX_Text(CDataExchange* exchange, int id, CString& value) {
  const HWND control = exchange->PrepareEditCtrl(id);
  CString shown;
  if (const CWnd* window = CWnd::FromHandle(control)) window->GetWindowText(shown);
  if (exchange->m_bSaveAndValidate)
    value = shown;
  else if (!(shown == value))
    SetWindowTextW(control, value);
}

void DDV_MaxChars(CDataExchange* exchange, const CString& value, int most) {
  if (!exchange->m_bSaveAndValidate)
    SendMessageW(exchange->lastControl(), EM_LIMITTEXT, static_cast<WPARAM>(most), 0);
  else if (value.GetLength() > most)
    refuse(*exchange, L"文字太长。");
}

void DDX_Text(CDataExchange* exchange, int id, int& value) {
  CString text;
  if (!exchange->m_bSaveAndValidate) text.Format(L"%d", value);
  DDX_Text(exchange, id, text);
  if (!exchange->m_bSaveAndValidate) return;
  const auto number = text::wholeNumber(static_cast<const wchar_t*>(text));
  if (!number) refuse(*exchange, L"请输入一个整数。");
  value = *number;
}

void DDX_CBIndex(CDataExchange* exchange, int id, int& value) {
  exchangeNumber(exchange, id, value, CB_GETCURSEL, CB_SETCURSEL);
}

void DDX_Slider(CDataExchange* exchange, int id, int& value) {
  Slider& slider = controlBehind<Slider>(exchange->PrepareCtrl(id));
  if (exchange->m_bSaveAndValidate)
    value = slider.position;
  else
    slider.setPosition(value);
}

void DDX_Check(CDataExchange* exchange, int id, int& value) {
  exchangeNumber(exchange, id, value, BM_GETCHECK, BM_SETCHECK);
}

void DDX_LBIndex(CDataExchange* exchange, int id, int& value) {
  exchangeNumber(exchange, id, value, LB_GETCURSEL, LB_SETCURSEL);
}

void DDX_Radio(CDataExchange* exchange, int id, int& value) {
  const std::vector<HWND> group = radioGroup(exchange->PrepareCtrl(id));
  const auto isChecked = [](HWND button) { return SendMessageW(button, BM_GETCHECK, 0, 0) == BST_CHECKED; };
  if (exchange->m_bSaveAndValidate) {
    const auto checked = std::find_if(group.begin(), group.end(), isChecked);
    value = checked == group.end() ? -1 : static_cast<int>(checked - group.begin());
    return;
  }
  for (int i = 0; const HWND button : group)
    SendMessageW(button, BM_SETCHECK, i++ == value ? BST_CHECKED : BST_UNCHECKED, 0);
}

void DDX_Control(CDataExchange* exchange, int id, CWnd& control) {
  if (!control.m_hWnd) control.SubclassWindow(exchange->PrepareCtrl(id));
}
