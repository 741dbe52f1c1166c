#pragma once

#include "kxbase/lines.h"

// Between the points of both lines that are closest to one beside them.
KxGePoint3d midwayBetween(const KxGeLine3d& a, const KxGeLine3d& b, const KxGePoint3d& beside);
