#pragma once

#include "kxgs/view.h"

// Nothing changes when there is no such style.
void showVisualStyle(KxDbObjectId style, KxGsViewEx& view);
