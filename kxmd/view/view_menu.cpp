/*
 * Shows a popup menu at the cursor's screen position through the host's frame services.
 */
#include "view/view_menu.h"

#include "kxcore/frame_services.h"
#include "kxcore/system.h"
#include "win/keys.h"

int chooseAtCursor(const CMenu& menu) {
  POINT cursor;
  GetCursorPos(&cursor);
  return CVrSystem::instance()->vrFrameServices()->trackPopupMenu(menu.m_hMenu, cursor.x, cursor.y, 0, 0);
}
