/*
 * Lists the members of extended data as tuples of member pointers; the argument only selects the
 * overload and is never read, so null will do.
 */
#pragma once

#include <tuple>

#include "kxdb/extended_data.h"

inline auto membersOf(const KxDbXDataItem*) {
  return std::tuple(&KxDbXDataItem::code, &KxDbXDataItem::real, &KxDbXDataItem::text,
                    &KxDbXDataItem::integer);
}
inline auto membersOf(const KxDbXData*) { return std::tuple(&KxDbXData::application, &KxDbXData::items); }
