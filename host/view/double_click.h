#pragma once

#include "kxbase/geometry.h"

class KxDbDatabase;

// Lets the object at a point be edited as its class has it, unless a command runs.
void editObjectAt(const KxDbDatabase& drawing, const KxGePoint3d& point);
