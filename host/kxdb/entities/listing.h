#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"

// What LIST shows of an entity, a line each.

KxString shownLength(double value);
KxString shownAngle(double angle);
void listPoint(const wchar_t* name, const KxGePoint3d& point);
