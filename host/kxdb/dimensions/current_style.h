#pragma once

#include "kxdb/dimension_style.h"

class KxDbDimension;

// With what the user has set for it.
const KxDbDimStyleTableRecord& currentDimensionStyle(const KxDbDatabase& drawing);
// In earlier drawings only one style had such values. They were the drawing's, under the name of the style.
void giveStyleItsValuesInUse(KxDbDatabase& drawing);
// Gives a new dimension of the current style those values that differ from the style's.
void takeCurrentValues(KxDbDimension& dimension, const KxDbDatabase& drawing);
