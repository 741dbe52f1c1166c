/*
 * Measures the primary display in pixels; the returned status comes from the machine's call log,
 * and the size is written whatever it says.
 */
#include "kxcore/screen_size.h"

#include "kxbase/status.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "win/metrics.h"

int kxedGetFullScreensize(KxGePoint2d& size) {
  size = {double(GetSystemMetrics(SM_CXSCREEN)), double(GetSystemMetrics(SM_CYSCREEN))};
  return static_cast<int>(Machine::current().calls.answer(L"FULLSCREENSIZE", RTNORM));
}
