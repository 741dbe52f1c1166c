#pragma once

#include "kxbase/string.h"

// Whether a component of a sheet set's file is a view on a sheet or a category of views;
// otherwise it is a sheet or a subset.
bool isSheetViewComponent(const KxString& file, const KxString& componentId);
