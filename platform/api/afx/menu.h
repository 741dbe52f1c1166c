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
  BOOL InsertMenu(UINT before, UINT flags, std::uintptr_t id = 0, LPCWSTR text = nullptr) {
    return InsertMenuW(m_hMenu, before, flags, id, text);
  }
  BOOL ModifyMenu(UINT item, UINT flags, std::uintptr_t id = 0, LPCWSTR text = nullptr) {
    return ModifyMenuW(m_hMenu, item, flags, id, text);
  }
  BOOL DeleteMenu(UINT item, UINT flags) { return ::DeleteMenu(m_hMenu, item, flags); }
  BOOL RemoveMenu(UINT item, UINT flags) { return ::RemoveMenu(m_hMenu, item, flags); }
  UINT EnableMenuItem(UINT item, UINT flags) {
    return static_cast<UINT>(::EnableMenuItem(m_hMenu, item, flags));
  }
  UINT CheckMenuItem(UINT item, UINT flags) {
    return static_cast<UINT>(::CheckMenuItem(m_hMenu, item, flags));
  }
  BOOL CheckMenuRadioItem(UINT first, UINT last, UINT marked, UINT flags) {
    return ::CheckMenuRadioItem(m_hMenu, first, last, marked, flags);
  }
  int GetMenuItemCount() const { return ::GetMenuItemCount(m_hMenu); }
  UINT GetMenuItemID(int position) const { return ::GetMenuItemID(m_hMenu, position); }
  BOOL DestroyMenu();
  HMENU Detach();
  // The owner gets the chosen item as a command, unless the caller wants to be answered with it.
  int TrackPopupMenu(UINT flags, int x, int y, CWnd* owner, const RECT* = nullptr);

  HMENU m_hMenu = nullptr;
};
