#pragma once

#include "afx/ole_item.h"
#include "kxdb/ole_frame.h"

// Sizes an object by the height that its text is to have in the drawing. The user is asked when he wants to
// be, or when the text isn't like that of the object before.
void scaleOleText(KxDbOle2Frame& frame, COleClientItem& item, bool interactive, bool alwaysAsk);
