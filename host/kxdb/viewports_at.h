#pragma once

#include <vector>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbBlockTableRecord;
class KxDbDatabase;
class KxDbViewport;

// A viewport that shows the model, and the way from there to the paper.
struct ShownModel {
  KxDbObjectId viewport;
  KxGeMatrix3d toPaper;
};

// The closed lines of the entity along which a viewport is cut; none for one that is a rectangle.
KxArray<KxArray<KxGePoint3d>> clipLoopsOf(const KxDbViewport& viewport);

// Along which a viewport is cut, on the paper.
std::vector<KxGePoint3d> outlineOf(const KxDbViewport& viewport);

// A viewport, and the entity along which it is cut.
struct CutViewport {
  KxDbObjectId viewport;
  KxDbObjectId outline;
};
std::vector<CutViewport> cutViewports(const KxDbBlockTableRecord& paper);

// The viewports on a paper that show the model. Where their layer is off or frozen, only their frames can't
// be seen.
std::vector<KxDbObjectId> openViewports(const KxDbBlockTableRecord& paper);

// Those in which the model can be seen at a point of the paper.
std::vector<ShownModel> viewportsAt(const KxDbDatabase& drawing, const KxGePoint3d& point);
