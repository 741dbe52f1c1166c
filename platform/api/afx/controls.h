/*
 * Drives the standard controls by messages: the inline calls pack their arguments into WPARAM and
 * LPARAM, send them and cast the reply back. The classes declare no fields of their own, so
 * entries, selection and check state stay with the window and are asked for anew. An object
 * therefore needs its window before these calls can do anything. Drawing goes the other way,
 * through DrawItem, which a derived class overrides.
 */
#pragma once

#include "afx/wnd.h"

class CStatic : public CWnd {
 public:
  ~CStatic() override;
};

class CEdit : public CWnd {
 public:
  ~CEdit() override;

  // The end stays signed on its way into LPARAM, so SetSel(0, -1) selects the whole text.
  void SetSel(int start, int end) { SendMessage(EM_SETSEL, static_cast<WPARAM>(start), end); }
  void SetReadOnly(BOOL readOnly = TRUE) { SendMessage(EM_SETREADONLY, static_cast<WPARAM>(readOnly)); }
  void SetLimitText(UINT most) { SendMessage(EM_LIMITTEXT, most); }
};

class CButton : public CWnd {
 public:
  ~CButton() override;

  // A three-state button can also answer 2, so don't take the reply for a BOOL.
  int GetCheck() const { return static_cast<int>(SendMessage(BM_GETCHECK)); }
  void SetCheck(int check) { SendMessage(BM_SETCHECK, static_cast<WPARAM>(check)); }

  // Of one with the style for it.
  virtual void DrawItem(LPDRAWITEMSTRUCT) {}

  DECLARE_MESSAGE_MAP()
};

// A list that drops down.
class CComboBox : public CWnd {
 public:
  ~CComboBox() override;

  int GetCount() const { return static_cast<int>(SendMessage(CB_GETCOUNT)); }
  int GetCurSel() const { return static_cast<int>(SendMessage(CB_GETCURSEL)); }
  // A place of -1 clears the selection; the cast makes it the largest WPARAM, which turns back
  // into -1 as an int.
  int SetCurSel(int at) { return static_cast<int>(SendMessage(CB_SETCURSEL, static_cast<WPARAM>(at))); }
  void GetLBText(int at, CString& text) const;

  int AddString(LPCWSTR text) { return withText(CB_ADDSTRING, 0, text); }
  int InsertString(int at, LPCWSTR text) { return withText(CB_INSERTSTRING, at, text); }
  int DeleteString(int at) { return static_cast<int>(SendMessage(CB_DELETESTRING, static_cast<WPARAM>(at))); }
  void ResetContent() { SendMessage(CB_RESETCONTENT); }
  // The search starts behind the given entry, so -1 begins at the top. This one matches the start
  // of an entry, FindStringExact the whole of it.
  int FindString(int after, LPCWSTR text) const { return withText(CB_FINDSTRING, after, text); }
  int FindStringExact(int after, LPCWSTR text) const { return withText(CB_FINDSTRINGEXACT, after, text); }
  int SelectString(int after, LPCWSTR text) { return withText(CB_SELECTSTRING, after, text); }
  void LimitText(int most) { SendMessage(CB_LIMITTEXT, static_cast<WPARAM>(most)); }

  std::uintptr_t GetItemData(int at) const {
    return static_cast<std::uintptr_t>(SendMessage(CB_GETITEMDATA, static_cast<WPARAM>(at)));
  }
  // The data travels as a plain number. A pointer kept here isn't freed by these calls, so its
  // owner must do that.
  int SetItemData(int at, std::uintptr_t data) {
    return static_cast<int>(SendMessage(CB_SETITEMDATA, static_cast<WPARAM>(at), static_cast<LPARAM>(data)));
  }

  virtual void DrawItem(LPDRAWITEMSTRUCT) {}

  DECLARE_MESSAGE_MAP()

 private:
  // The text travels as a bare address. SendMessage returns once the message is handled, so the
  // pointer must stay valid until then.
  int withText(UINT message, int at, LPCWSTR text) const {
    return static_cast<int>(SendMessage(message, static_cast<WPARAM>(at), reinterpret_cast<LPARAM>(text)));
  }
};

class CListBox : public CWnd {
 public:
  ~CListBox() override;

  int GetCount() const { return static_cast<int>(SendMessage(LB_GETCOUNT)); }
  int GetCurSel() const { return static_cast<int>(SendMessage(LB_GETCURSEL)); }
  int SetCurSel(int at) { return static_cast<int>(SendMessage(LB_SETCURSEL, static_cast<WPARAM>(at))); }
  void GetText(int at, CString& text) const;

  // Answers where the entry went, which in a sorting list need not be the end.
  int AddString(LPCWSTR text) {
    return static_cast<int>(SendMessage(LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text)));
  }
  int InsertString(int at, LPCWSTR text) {
    return static_cast<int>(
        SendMessage(LB_INSERTSTRING, static_cast<WPARAM>(at), reinterpret_cast<LPARAM>(text)));
  }
  // Later entries move up by one place, so a loop that deletes several should run from the last to
  // the first.
  int DeleteString(int at) { return static_cast<int>(SendMessage(LB_DELETESTRING, static_cast<WPARAM>(at))); }
  void ResetContent() { SendMessage(LB_RESETCONTENT); }
  int SetItemHeight(int at, UINT height) {
    return static_cast<int>(
        SendMessage(LB_SETITEMHEIGHT, static_cast<WPARAM>(at), static_cast<LPARAM>(height)));
  }
  int FindStringExact(int after, LPCWSTR text) const {
    return static_cast<int>(
        SendMessage(LB_FINDSTRINGEXACT, static_cast<WPARAM>(after), reinterpret_cast<LPARAM>(text)));
  }

  std::uintptr_t GetItemData(int at) const {
    return static_cast<std::uintptr_t>(SendMessage(LB_GETITEMDATA, static_cast<WPARAM>(at)));
  }
  int SetItemData(int at, std::uintptr_t data) {
    return static_cast<int>(SendMessage(LB_SETITEMDATA, static_cast<WPARAM>(at), static_cast<LPARAM>(data)));
  }

  virtual void DrawItem(LPDRAWITEMSTRUCT) {}

  DECLARE_MESSAGE_MAP()
};
