#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"

// As the user reads it: styles that the host has made have names in his language.
KxString visualStyleDisplayName(const KxString& name);
// The mode in which a viewport draws the style; the current one when there is no such style or mode.
int renderModeForVisualStyle(KxDbObjectId style, int current);
