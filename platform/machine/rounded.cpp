/*
 * Stands in for the window system's rounded shapes: the outline is drawn as straight lines, and
 * what is set on a window is written to the call log.
 */
#include "win/rounded.h"

#include <memory>

#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

struct HRGN__ {
  RECT place;
  SIZE corner;
};

BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height) {
  // The corner's size is halved: a width of 10 and a height of 6 cut 5 across and 3 down. The
  // first point is repeated at the end to close the outline.
  const int x = width / 2, y = height / 2;
  const POINT corners[] = {{left + x, top},     {right - x, top},    {right, top + y},
                           {right, bottom - y}, {right - x, bottom}, {left + x, bottom},
                           {left, bottom - y},  {left, top + y},     {left + x, top}};
  MoveToEx(context, corners[0].x, corners[0].y, nullptr);
  for (const POINT& corner : corners) LineTo(context, corner.x, corner.y);
  return TRUE;
}

HRGN CreateRoundRectRgn(int left, int top, int right, int bottom, int width, int height) {
  return new HRGN__{{left, top, right, bottom}, {width, height}};
}

int SetWindowRgn(HWND window, HRGN region, BOOL) {
  // The region belongs to this call from here on and is deleted even when the window is unknown,
  // so the caller must not use it again.
  const std::unique_ptr<HRGN__> own(region);
  if (!IsWindow(window) || !own) return 0;
  Machine::current().calls.add(L"SetWindowRgn", L"%d x %d, %d", own->place.right - own->place.left,
                               own->place.bottom - own->place.top, own->corner.cx);
  return 1;
}

BOOL SetLayeredWindowAttributes(HWND window, COLORREF, BYTE alpha, DWORD flags) {
  if (!IsWindow(window)) return FALSE;
  Machine::current().calls.add(L"SetLayeredWindowAttributes", L"%d, %d", alpha, flags);
  return TRUE;
}
