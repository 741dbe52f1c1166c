#pragma once

#include <optional>

#include "kxdb/object_id.h"
#include "view/vports/tiling.h"

// The part of a layout's paper that a printer reaches, in its drawing units; none without a layout.
std::optional<VportsRectangle> printableArea(KxDbObjectId layout);
