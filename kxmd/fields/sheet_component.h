#pragma once

#include "kxbase/string.h"

// Whether a component of a sheet set's file is a view on a sheet; otherwise it is a sheet.
bool isSheetViewComponent(const KxString& file, const KxString& componentId);
