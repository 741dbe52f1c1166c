#pragma once

#include "kxdb/dimension_style.h"

class KxDbDimension;

// With the drawing's own values.
const KxDbDimStyleTableRecord& currentDimensionStyle(const KxDbDatabase& drawing);
// Gives a new dimension of the current style those values that differ from the style's.
void takeCurrentValues(KxDbDimension& dimension, const KxDbDatabase& drawing);
