#include "win/cursor.h"

#include <utility>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"

HCURSOR LoadCursorW(HINSTANCE, UINT id) { return reinterpret_cast<HCURSOR>(std::uintptr_t{id}); }
HCURSOR SetCursor(HCURSOR cursor) { return std::exchange(Machine::current().windows.cursor, cursor); }

BOOL TrackMouseEvent(TRACKMOUSEEVENT* event) {
  Machine::current().calls.add(L"TrackMouseEvent", L"%d, %d", event->dwFlags, event->dwHoverTime);
  return TRUE;
}
