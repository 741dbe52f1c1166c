#pragma once

#include "host/kxdb/dimensions/snap_walk.h"
#include "kxdb/dimension_association.h"

// To a point of what lies at the end of a way.
KxDbOsnapPointRef referenceTo(const SnapWay& way, KxDb::OsnapMode mode, const KxGePoint3d& point);
// Names what crosses it there.
void setCrossing(const SnapWay& way, KxDbOsnapPointRef& reference);
