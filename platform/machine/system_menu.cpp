/*
 * Gives a live window its system menu, and other handles null.
 */
#include "win/system_menu.h"

#include "platform/machine/machine.h"
#include "platform/machine/menus.h"

HMENU GetSystemMenu(HWND window, BOOL) {
  return IsWindow(window) ? Machine::current().menus.systemMenuOf(window) : nullptr;
}
