#pragma once

#include "kxdb/database.h"
#include "win/gdi.h"

// The text styles that pictures leave in a drawing.
// One with default properties, under a new name.
void makeSystemStyle(KxDbDatabase& drawing);
// With that font, which an earlier picture may have made.
KxDbObjectId textStyleForFont(KxDbDatabase& drawing, const LOGFONTW& font);
