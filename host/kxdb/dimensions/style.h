#pragma once

#include "kxdb/dimension.h"
#include "kxdb/dimension_style.h"

// Null for a dimension without one.
const KxDbDimStyleTableRecord* styleOf(const KxDbDimension& dimension);
// How many times its sizes on paper it is drawn.
double drawnScale(const KxDbDimension& dimension);
// What the style says, or what a new one would.
double styleValue(const KxDbDimension& dimension, double (KxDbDimStyleTableRecord::*value)() const);
// Lengths are shown times this: a linear factor below 0 counts on the paper of a layout only.
double shownFactor(const KxDbDimension& dimension);
