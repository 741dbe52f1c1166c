#pragma once

#include <memory>
#include <optional>

#include "kxdb/subentity.h"

class KxDbViewport;

// From the model to the paper on which the viewport lies; none when it shows nothing.
std::optional<KxGeMatrix3d> modelToPaperTransform(const KxDbViewport& viewport);

// What a reference's path leads to, as it lies in the outermost space.
struct WorldCopy {
  std::unique_ptr<KxDbEntity> entity = {};  // null when it is gone
  bool isUnavailable = false;               // it can't be reached now, for example in a file that is missing
  double bulge = 0;                         // of a polyline's segment
};
WorldCopy makeWorldCopyOfPathEntity(const KxDbFullSubentPath& path, const KxArray<KxDbHandle>& xrefHandles);
