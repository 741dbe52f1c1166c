/*
 * Records requests to arrange the drawings' windows in the call log instead of moving any window.
 * Messages of other kinds go to the default procedure.
 */
#include "host/frame/mdi_client.h"

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

LRESULT mdiClientProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  CallLog& calls = Machine::current().calls;
  switch (message) {
    case WM_MDICASCADE:
      calls.add(L"cascade windows");
      return TRUE;
    case WM_MDITILE:
      // Horizontal tiling means wide windows stacked on each other, hence the wording.
      calls.add(L"tile windows", L"%s",
                wParam == MDITILE_HORIZONTAL ? L"one above the other" : L"side by side");
      return TRUE;
    case WM_MDIICONARRANGE:
      calls.add(L"arrange icons");
      return 0;
    default:
      return DefWindowProcW(window, message, wParam, lParam);
  }
}
