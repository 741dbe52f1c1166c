#pragma once

#include "afx/wnd.h"

// Ends an exchange whose entry the user must mend.
class CUserException : public CObject {
 public:
  CUserException() = default;
  CUserException(const CUserException&) {}
  ~CUserException() override;
};

// One passage of values between a dialog's controls and its members.
class CDataExchange {
 public:
  CDataExchange(CWnd* dialog, BOOL saveAndValidate)
      : m_bSaveAndValidate(saveAndValidate), m_pDlgWnd(dialog) {}

  HWND PrepareCtrl(int id);
  HWND PrepareEditCtrl(int id);
  // Puts the focus into the control prepared last and ends the exchange.
  [[noreturn]] void Fail();
  HWND lastControl() const { return last_; }

  BOOL m_bSaveAndValidate;
  CWnd* m_pDlgWnd;

 private:
  HWND last_ = nullptr;
  bool isEdit_ = false;
};

void DDX_Text(CDataExchange* exchange, int id, CString& value);
void DDX_Text(CDataExchange* exchange, int id, int& value);
// Keeps a text from growing longer than the member of the exchange before may be.
void DDV_MaxChars(CDataExchange* exchange, const CString& value, int most);
void DDX_Check(CDataExchange* exchange, int id, int& value);
// The place of the checked one among the radio buttons of a group, -1 when none is checked.
void DDX_Radio(CDataExchange* exchange, int id, int& value);
void DDX_CBIndex(CDataExchange* exchange, int id, int& value);
void DDX_Slider(CDataExchange* exchange, int id, int& value);
void DDX_LBIndex(CDataExchange* exchange, int id, int& value);
// Makes the member the object of the control's window.
void DDX_Control(CDataExchange* exchange, int id, CWnd& control);
