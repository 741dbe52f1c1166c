/*
 * Owns one popup menu handle until Detach gives it away, fills the menu, shows it and delivers the
 * choice.
 */
#include "afx/menu.h"

#include <utility>

CMenu::~CMenu() { DestroyMenu(); }

BOOL CMenu::CreatePopupMenu() {
  DestroyMenu();
  m_hMenu = ::CreatePopupMenu();
  return m_hMenu != nullptr;
}

BOOL CMenu::AppendMenu(UINT flags, std::uintptr_t id, LPCWSTR text) {
  return AppendMenuW(m_hMenu, flags, id, text);
}
HMENU CMenu::Detach() { return std::exchange(m_hMenu, nullptr); }
// Detach clears the handle before it is destroyed, so a second call, such as the destructor's,
// does nothing.
BOOL CMenu::DestroyMenu() { return m_hMenu && ::DestroyMenu(Detach()); }

int CMenu::TrackPopupMenu(UINT flags, int x, int y, CWnd* owner, const RECT*) {
  const int chosen = ::TrackPopupMenu(m_hMenu, x, y);
  if (flags & TPM_RETURNCMD) return chosen;
  if (chosen && owner) owner->PostMessage(WM_COMMAND, static_cast<WPARAM>(chosen));
  return TRUE;
}
