#pragma once

#include "kxbase/geometry.h"
#include "kxbase/string.h"

class KxDbEntity;

// What LIST shows of an entity, a line each.

KxString shownLength(double value);
KxString shownAngle(double angle);
// Counted as the user types it: clockwise, if he wants that.
KxString shownTurn(double angle);
// Colour, linetype and whatever else all entities have, where it isn't the usual one.
void listSettings(const KxDbEntity& entity);
void listPoint(const wchar_t* name, const KxGePoint3d& point);
