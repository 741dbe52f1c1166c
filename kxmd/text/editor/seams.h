#pragma once

#include "kxbase/geometry.h"
#include "win/types.h"

class InplaceSession;
class KxDbText;

// Where those parts of the editor join in that it doesn't have yet. Until then nothing happens here.

// --- the dialog for a single-line text, for those who prefer it
inline bool editInTextDialog(KxDbText&) { return false; }

// --- the formatting panel
inline bool isInplaceToolbarVisible() { return false; }
// Once for each entry that it has rejected.
inline bool panelRefusesToFinish(InplaceSession&) { return false; }

// --- spell checking
inline void checkSpellingAroundCaret(InplaceSession&) {}
inline void checkAllSpelling(InplaceSession&) {}

// --- the service through which programs edit
inline void withdrawWindowClaims(InplaceSession&) {}
