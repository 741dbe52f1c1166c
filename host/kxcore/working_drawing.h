/*
 * Shortens the way to the working database of the host's application services.
 */
#pragma once

#include "kxdb/services.h"

inline KxDbDatabase* workingDrawing() { return kxdbHostApplicationServices()->workingDatabase(); }
