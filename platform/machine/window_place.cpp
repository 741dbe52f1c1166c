/*
 * Reads and changes the state and place of windows in the machine's table; both functions give
 * FALSE for an unknown handle.
 */
#include "win/window_place.h"

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

BOOL IsIconic(HWND window) {
  const auto found = Machine::current().windows.find(window);
  return found && found->style & WS_MINIMIZE;
}

BOOL SetWindowPos(HWND window, HWND, int x, int y, int width, int height, UINT options) {
  const auto found = Machine::current().windows.find(window);
  if (!found) return FALSE;
  const RECT place = found->place;
  // Each flag keeps its own half: for a window at 10, 10, 110, 60, SWP_NOMOVE with a size of 200
  // by 80 passes on 10, 10, 200, 80.
  if (options & SWP_NOMOVE) {
    x = place.left;
    y = place.top;
  }
  if (options & SWP_NOSIZE) {
    width = place.right - place.left;
    height = place.bottom - place.top;
  }
  MoveWindow(window, x, y, width, height, FALSE);
  if (options & SWP_SHOWWINDOW) ShowWindow(window, SW_SHOWNOACTIVATE);
  return TRUE;
}
