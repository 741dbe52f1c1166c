/*
 * Handles the messages that matter to an orbit and passes several of them on to CGsCmdMsgFilter. A
 * spin left by the last orbit is taken up at the start of a continuous one.
 */
#include "view/orbit_filter.h"

#include <utility>

#include "access/host_view.h"
#include "view/orbit_spin.h"
#include "win/keys.h"

// The pointer is moved into the base first, so orbit_ is bound to the base's tracker and not to
// the emptied parameter.
CGs3dorbitMsgFilter::CGs3dorbitMsgFilter(CVrInputCenter* drawingView,
                                         std::unique_ptr<CVr3dOrbitTracker> orbitTracker)
    : CGsCmdMsgFilter(drawingView, std::move(orbitTracker)),
      orbit_(static_cast<CVr3dOrbitTracker&>(*tracker)) {}

bool CGs3dorbitMsgFilter::onStart() {
  if (orbit_.isContinuous() && orbitSpinState.valid) {
    orbit_.resumeSpin();
    timerId = startAnimationTimer();
  }
  return CGsCmdMsgFilter::onStart();
}

bool CGs3dorbitMsgFilter::onKeyDown(const MSG& message) {
  switch (message.wParam) {
    case VK_SHIFT:
      // Key repeat sends this again while Shift is held, but the mode is Free by then.
      if (orbit_.mode() != OrbitMode::Constrained) break;
      shiftSwitched_ = true;
      switchMode(OrbitMode::Free);
      break;
    case VK_RETURN:
    case VK_ESCAPE:
    case VK_SPACE:
      orbit_.setFlag(true);
      break;
  }
  return false;
}

bool CGs3dorbitMsgFilter::onKeyUp(const MSG& message) {
  // A free orbit that wasn't switched by Shift stays free.
  if (message.wParam == VK_SHIFT && std::exchange(shiftSwitched_, false)) switchMode(OrbitMode::Constrained);
  return false;
}

// What the user has stopped doesn't go on in the next orbit.
bool CGs3dorbitMsgFilter::onMButtonDown(const MSG& message) {
  orbit_.stopSpin();
  return CGsCmdMsgFilter::onMButtonDown(message);
}

void CGs3dorbitMsgFilter::switchMode(OrbitMode mode) {
  // The drag is ended while the old mode still holds.
  orbit_.endDrag();
  orbit_.setMode(mode);
  if (dragging) orbit_.beginDrag(gsViewOf(view), pixelToWorld(last));
}

bool CGs3dorbitMsgFilter::onSize(const MSG& message) {
  endLoop(message.wParam);
  return CGsCmdMsgFilter::onSize(message);
}
