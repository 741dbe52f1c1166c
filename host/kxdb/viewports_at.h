#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// A viewport that shows the model, and the way from there to the paper.
struct ShownModel {
  KxDbObjectId viewport;
  KxGeMatrix3d toPaper;
};

// The viewports in whose frames a point of the paper lies.
std::vector<ShownModel> viewportsAt(const KxDbDatabase& drawing, const KxGePoint3d& point);
