#pragma once

#include "kxbase/geometry.h"

class KxDbBlockReference;
class KxDbDatabase;

// Gives a new reference or table the drawing's settings and lays it on the user's plane, with the point as it
// is. Answers it; null when something is missing.
KxDbBlockReference* placeEntityInUcs(KxDbBlockReference* entity, const KxDbDatabase* drawing,
                                     const KxGePoint3d& point);
