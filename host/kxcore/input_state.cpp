/*
 * Brings points to whoever waits for them, and finds where a typed point lies on the screen.
 * pickPoint makes a notice of a typed point and posts it to the current input object, which
 * remembers it as the cursor and hands it to the function that a PointInput has set. pixelOfPoint
 * goes the other way, from typed coordinates to a pixel of the current view. Typed points are in
 * user coordinates and are converted to world coordinates first.
 */
#include "host/kxcore/input_state.h"

#include <algorithm>
#include <cmath>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/system.h"
#include "host/kxgs/camera_plane.h"
#include "host/view/drawing_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/pending_input.h"
#include "kxcore/print.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/keys.h"
#include "win/window_place.h"

CVrInputState::~CVrInputState() = default;
CVrInputObject::~CVrInputObject() = default;

KxGePoint3d InputState::currentInputPoint() const { return Host::current().documents.input().cursorPoint(); }

void InputObject::beginViewCommand() { Machine::current().calls.add(L"beginViewCommand"); }

void kxedResetPendingInput(CVrInputObject* input) {
  if (input) Machine::current().calls.add(L"resetPendingInput");
}

void InputObject::post(const KxEdInputNotice& notice) {
  // Other kinds of notice carry no point, so the cursor stays where it was.
  if (notice.kind != kInputPoint) return;
  // Set before the call below, so a taker that asks for the cursor finds the new point. It moves
  // even when nobody is waiting.
  cursor_ = notice.value.point;
  const auto& take = Host::current().system.input.take_;
  if (take) take(cursor_, notice.event == kInputPicked);
}

void pickPoint(std::wstring_view typed) {
  // Text that isn't a point picks nothing.
  if (const auto point = parsePoint(typed))
    Host::current().documents.input().post(
        {kInputPicked, kInputPoint, {.type = RT3DPOINT, .point = kxdbUcs2Wcs(*point)}});
}

namespace {

// A person who points at the drawing first drags away what floats over that place.
void uncover(HWND viewWindow, const RECT& view, const POINT& pixel) {
  // The second point is the left end of the first row under the view: in a view 600 high, client
  // position 0,600.
  POINT onScreen = pixel, below{0, view.bottom};
  ClientToScreen(viewWindow, &onScreen);
  ClientToScreen(viewWindow, &below);
  const HWND over = topLevelOf(Machine::current().windows.at(onScreen));
  // The view's own top-level window stays put. Another one only moves: its size, its place in the
  // stack and the active window remain.
  if (over && over != topLevelOf(viewWindow))
    SetWindowPos(over, nullptr, below.x, below.y, 0, 0, SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
}

}  // namespace

std::optional<POINT> pixelOfPoint(std::wstring_view typed) {
  const Document* document = Host::current().documents.current();
  // Without a current document there is no view, so the text isn't even parsed.
  const auto point = document ? parsePoint(typed) : std::nullopt;
  if (!point) return std::nullopt;
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  const KxGePoint3d device = toScreen * kxdbUcs2Wcs(*point);
  // Rounded to the nearest pixel: 12.6 becomes 13.
  POINT pixel{static_cast<int>(std::lround(device.x)), static_cast<int>(std::lround(device.y))};
  RECT view{};
  GetClientRect(document->view.viewWindow(), &view);
  // The camera test comes on top of the bounds, because a point behind the camera can still be
  // projected into them. The far edges are let in: in a view 800 wide, x = 800 passes here and
  // becomes 799 below.
  const bool isInside = isBeforeCamera(toScreen, kxdbUcs2Wcs(*point)) && pixel.x >= 0 && pixel.y >= 0 &&
                        pixel.x <= view.right && pixel.y <= view.bottom;
  if (!isInside) {
    kxutPrintf(L"The view doesn't show %s. ZOOM leads there; its Extents show all.\n", std::wstring(typed));
    return std::nullopt;
  }
  // What lies on the view's own edge belongs to its last pixels.
  pixel = {std::min(pixel.x, view.right - 1), std::min(pixel.y, view.bottom - 1)};
  // Reached only for a pixel inside the view, so a point that isn't shown moves no windows.
  uncover(document->view.viewWindow(), view, pixel);
  return pixel;
}

// The highest bit says that the key is down now, which makes the result negative; the low bit
// alone doesn't.
bool vredIsPressShift() { return GetAsyncKeyState(VK_SHIFT) < 0; }
bool vredIsPressCtrl() { return GetAsyncKeyState(VK_CONTROL) < 0; }
bool vredIsPressAlt() { return GetAsyncKeyState(VK_MENU) < 0; }
