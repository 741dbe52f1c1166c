#pragma once

#include "afx/wnd.h"
#include "win/menus.h"

constexpr UINT TPM_RIGHTBUTTON = 0x0002;
constexpr UINT TPM_RETURNCMD = 0x0100;

// A menu that goes with its object.
class CMenu : public CObject {
 public:
  ~CMenu() override;

  BOOL CreatePopupMenu();
  // With MF_POPUP the id is the handle of a menu, which goes with this one from now on.
  BOOL AppendMenu(UINT flags, std::uintptr_t id = 0, LPCWSTR text = nullptr);
  BOOL DestroyMenu();
  HMENU Detach();
  // The owner gets the chosen item as a command, unless the caller wants to be answered with it.
  int TrackPopupMenu(UINT flags, int x, int y, CWnd* owner, const RECT* = nullptr);

  HMENU m_hMenu = nullptr;
};
