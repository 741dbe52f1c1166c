#pragma once

#include <vector>

#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

struct VisualStyleItem {
  KxDbObjectId id;
  KxString text;
};

// The visual styles that a user may choose from, in the drawing's order.
std::vector<VisualStyleItem> buildVisualStyleMenuList(const KxDbDatabase& database);
