#pragma once

#include <map>
#include <set>

#include "kxbase/array.h"
#include "kxdb/imp_date.h"
#include "kxdb/object_id.h"

// What the user was told of already, and how old it was then.
struct WatchList {
  std::set<KxDbObjectId> knownIds;
  std::map<KxDbObjectId, KxDbImpDate> dates;
};

// Forgets all but these, so that the user is told when others change again.
void keepWatched(WatchList& list, const KxArray<KxDbObjectId>& ids);

// Brings the list up to date with what has changed now, and answers what the user doesn't know yet. The
// dates, where there are any, belong to the ids.
KxArray<KxDbObjectId> mergeWatchedDates(WatchList& list, const KxArray<KxDbObjectId>& ids,
                                        const KxArray<KxDbImpDate>& dates);
