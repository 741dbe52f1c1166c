#pragma once

#include "kxdb/curves.h"

// Of an endless curve both are 0.
double lengthOf(const KxDbCurve& curve);
// An open curve counts as closed by a straight line.
double areaOf(const KxDbCurve& curve);
