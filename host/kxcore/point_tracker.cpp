/*
 * Defines the run-time classes of the input tracker and of the point tracker derived from it.
 */
#include "kxcore/point_tracker.h"

KXRX_DEFINE(KxEdInputTracker, KxRxObject, nullptr)
KXRX_DEFINE(KxEdPointTracker, KxEdInputTracker, nullptr)
