#pragma once

#include "kxdb/services.h"

// What calls without a drawing mean; null when none is open.
inline KxDbDatabase* workingDrawing() { return kxdbHostApplicationServices()->workingDatabase(); }
