#pragma once

#include <vector>

#include "kxbase/geometry.h"

class KxDbEntity;
class Picture;

// Where a text starts and where it was put, which may both lie beside its letters. The text has just been
// drawn, as it lies in the world; there are none for other entities, and for a text that shows nothing.
std::vector<KxGePoint3d> pointsOfText(const KxDbEntity& entity, const Picture& drawn,
                                      const KxGeMatrix3d& toWorld = {});
