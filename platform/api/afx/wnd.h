#pragma once

#include "afx/dc.h"
#include "afx/message_map.h"
#include "afx/string.h"
#include "win/time.h"
#include "win/window.h"

class CDataExchange;

// An object for a window. A window that has none is lent one for as long as it lives.
class CWnd : public CCmdTarget {
 public:
  CWnd() = default;
  // Destroys the window too.
  ~CWnd() override;

  static CWnd* FromHandle(HWND window);
  static CWnd* FromHandlePermanent(HWND window);

  virtual BOOL Create(LPCWSTR className, LPCWSTR text, DWORD style, const RECT& place, CWnd* parent, UINT id);
  virtual BOOL DestroyWindow();
  // Takes over a window that exists already, with what it does.
  BOOL SubclassWindow(HWND window);
  BOOL SubclassDlgItem(UINT id, CWnd* parent);

  HWND GetSafeHwnd() const { return m_hWnd; }
  CWnd* GetParent() const { return FromHandle(::GetParent(m_hWnd)); }
  CWnd* GetDlgItem(int id) const;
  // Also among the children of its children.
  CWnd* GetDescendantWindow(int id) const;

  LRESULT SendMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return ::SendMessageW(m_hWnd, message, wParam, lParam);
  }
  BOOL PostMessage(UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const {
    return ::PostMessageW(m_hWnd, message, wParam, lParam);
  }

  void GetWindowText(CString& text) const;
  void SetWindowText(LPCWSTR text) { ::SetWindowTextW(m_hWnd, text); }
  BOOL ShowWindow(int show) { return ::ShowWindow(m_hWnd, show); }
  BOOL IsWindowVisible() const { return ::IsWindowVisible(m_hWnd); }
  BOOL EnableWindow(BOOL enable = TRUE) { return ::EnableWindow(m_hWnd, enable); }
  BOOL IsWindowEnabled() const { return ::IsWindowEnabled(m_hWnd); }
  void Invalidate(BOOL erase = TRUE) { ::InvalidateRect(m_hWnd, nullptr, erase); }
  void InvalidateRect(const RECT* rect, BOOL erase = TRUE) { ::InvalidateRect(m_hWnd, rect, erase); }
  void UpdateWindow() { ::UpdateWindow(m_hWnd); }
  void SetFont(CFont* font, BOOL = TRUE) {
    SendMessage(WM_SETFONT, reinterpret_cast<WPARAM>(font->m_hObject));
  }
  CFont* GetFont() const;
  void GetClientRect(RECT* rect) const { ::GetClientRect(m_hWnd, rect); }
  void GetWindowRect(RECT* rect) const { ::GetWindowRect(m_hWnd, rect); }
  void MoveWindow(const RECT& r) {
    ::MoveWindow(m_hWnd, r.left, r.top, r.right - r.left, r.bottom - r.top, TRUE);
  }
  void ClientToScreen(RECT* rect) const;
  void ScreenToClient(RECT* rect) const;
  // In the middle of its owner.
  void CenterWindow();
  std::uintptr_t SetTimer(std::uintptr_t id, UINT milliseconds) {
    return ::SetTimer(m_hWnd, id, milliseconds, nullptr);
  }
  BOOL KillTimer(std::uintptr_t id) { return ::KillTimer(m_hWnd, id); }

  // Of its controls, by their numbers.
  int GetDlgCtrlID() const { return ::GetDlgCtrlID(m_hWnd); }
  void GetDlgItemText(int id, CString& text) const { GetDlgItem(id)->GetWindowText(text); }
  void SetDlgItemText(int id, LPCWSTR text) { GetDlgItem(id)->SetWindowText(text); }
  void CheckDlgButton(int id, UINT check) { GetDlgItem(id)->SendMessage(BM_SETCHECK, check); }
  UINT IsDlgButtonChecked(int id) const {
    return static_cast<UINT>(GetDlgItem(id)->SendMessage(BM_GETCHECK));
  }
  void CheckRadioButton(int first, int last, int checked);
  // 0 when none is checked.
  int GetCheckedRadioButton(int first, int last) const;

  DWORD GetStyle() const;
  // Answers whether this changed anything.
  BOOL ModifyStyle(DWORD remove, DWORD add);
  BOOL ModifyStyleEx(DWORD remove, DWORD add);

  CWnd* SetFocus() { return FromHandle(::SetFocus(m_hWnd)); }

  // Moves the values between the controls and the members that DoDataExchange binds; answers false when an
  // entry was refused.
  BOOL UpdateData(BOOL saveAndValidate = TRUE);

  virtual BOOL PreTranslateMessage(MSG* message);

  HWND m_hWnd = nullptr;

 protected:
  virtual LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  virtual LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam);
  virtual BOOL OnCommand(WPARAM wParam, LPARAM lParam);
  virtual BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result);
  virtual void DoDataExchange(CDataExchange* exchange);
  // Called when the object has got its window, before it hears of anything.
  virtual void PreSubclassWindow();
  // Called last, when the window is gone.
  virtual void PostNcDestroy();

  // Handles the current message as if the map had no entry for it.
  LRESULT Default();
  void OnChar(UINT, UINT, UINT) { Default(); }
  void OnClose() { Default(); }
  HBRUSH OnCtlColor(CDC*, CWnd*, UINT) { return reinterpret_cast<HBRUSH>(Default()); }
  void OnDestroy() { Default(); }
  void OnDropFiles(HDROP) { Default(); }
  BOOL OnEraseBkgnd(CDC*) { return Default() != 0; }
  void OnHScroll(UINT, UINT, CScrollBar*) { Default(); }
  void OnKeyDown(UINT, UINT, UINT) { Default(); }
  void OnKillFocus(CWnd*) { Default(); }
  void OnLButtonDblClk(UINT, CPoint) { Default(); }
  void OnLButtonDown(UINT, CPoint) { Default(); }
  void OnLButtonUp(UINT, CPoint) { Default(); }
  void OnMouseLeave() { Default(); }
  void OnMouseMove(UINT, CPoint) { Default(); }
  BOOL OnMouseWheel(UINT, short, CPoint) { return Default() != 0; }
  void OnMove(int, int) { Default(); }
  LRESULT OnNcHitTest(CPoint) { return Default(); }
  void OnPaint() { Default(); }
  void OnRButtonDown(UINT, CPoint) { Default(); }
  void OnRButtonUp(UINT, CPoint) { Default(); }
  BOOL OnSetCursor(CWnd*, UINT, UINT) { return Default() != 0; }
  void OnSetFocus(CWnd*) { Default(); }
  void OnSize(UINT, int, int) { Default(); }
  void OnTimer(std::uintptr_t) { Default(); }
  void OnVScroll(UINT, UINT, CScrollBar*) { Default(); }

  DECLARE_MESSAGE_MAP()

 private:
  static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  // Whether an entry of the map has handled the message.
  bool handle(AfxMessage& message, UINT code = 0, UINT id = 0);

  WNDPROC former_ = nullptr;  // what the window did before this object took it over
  bool isExchanging_ = false;
};
