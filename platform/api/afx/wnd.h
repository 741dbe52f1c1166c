#pragma once

#include "afx/message_map.h"
#include "afx/string.h"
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
  virtual void DoDataExchange(CDataExchange* exchange);
  // Called last, when the window is gone.
  virtual void PostNcDestroy();

  // Handles the current message as if the map had no entry for it.
  LRESULT Default();
  void OnDestroy() { Default(); }
  void OnTimer(std::uintptr_t) { Default(); }

  DECLARE_MESSAGE_MAP()

 private:
  static LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
  const AFX_MSGMAP_ENTRY* find(UINT message, UINT code, UINT id) const;

  WNDPROC former_ = nullptr;  // what the window did before this object took it over
  bool isExchanging_ = false;
};
