#pragma once

#include "kxbase/geometry.h"
#include "win/types.h"

class InplaceSession;

// Where those parts of the editor join in that it doesn't have yet. Until then nothing happens here.

// --- the formatting panel
inline bool isInplaceToolbarVisible() { return false; }
// Once for each entry that it has rejected.
inline bool panelRefusesToFinish(InplaceSession&) { return false; }

// --- the service through which programs edit
inline void withdrawWindowClaims(InplaceSession&) {}
