#pragma once

#include <cmath>

#include "kxdb/dimension.h"

// A negative linear factor counts on paper only. Before a dimension goes elsewhere, it becomes what it means
// where the dimension stands now.
inline void settleNegativeFactor(KxDbEntity& entity, bool isOnPaper) {
  if (!entity.isKindOf(KxDbDimension::desc())) return;
  auto& dimension = static_cast<KxDbDimension&>(entity);
  if (dimension.dimlfac() < 0) dimension.setDimlfac(isOnPaper ? std::abs(dimension.dimlfac()) : 1);
}
