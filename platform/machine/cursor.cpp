/*
 * Keeps the machine's cursor as a handle that is merely the resource id, so there is nothing to
 * load or free, and passes requests for hovering on to the input.
 */
#include "win/cursor.h"

#include <utility>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/user/input.h"

HCURSOR LoadCursorW(HINSTANCE, UINT id) { return reinterpret_cast<HCURSOR>(std::uintptr_t{id}); }
HCURSOR SetCursor(HCURSOR cursor) { return std::exchange(Machine::current().windows.cursor, cursor); }

BOOL TrackMouseEvent(TRACKMOUSEEVENT* event) {
  Machine::current().calls.add(L"TrackMouseEvent", L"%d, %d", event->dwFlags, event->dwHoverTime);
  constexpr DWORD kUsualTime = 400, kHoverDefault = 0xFFFFFFFF;
  // Requests without the hover flag are logged and succeed without further effect; the default
  // time becomes 400 milliseconds.
  if (event->dwFlags & TME_HOVER)
    Machine::current().input.awaitRest(event->hwndTrack,
                                       event->dwHoverTime == kHoverDefault ? kUsualTime : event->dwHoverTime);
  return TRUE;
}
