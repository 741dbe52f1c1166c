#pragma once

#include <optional>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class CKxTableMsgFilter;

// The table of which the user sees a cell at the point. None also when he means another object or a grip
// there; that ends an edit that runs.
std::optional<KxDbObjectId> pickTableAt(CKxTableMsgFilter& filter, const KxGePoint3d& point);
