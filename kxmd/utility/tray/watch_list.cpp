#include "utility/tray/watch_list.h"

KxArray<KxDbObjectId> mergeWatchedDates(WatchList& list, const KxArray<KxDbObjectId>& ids,
                                        const KxArray<KxDbImpDate>& dates) {
  KxArray<KxDbObjectId> stillKnown, news;
  for (const KxDbObjectId& id : list.knownIds)
    if (ids.contains(id)) stillKnown.append(id);
  list.knownIds = stillKnown;
  std::erase_if(list.dates, [&](const auto& entry) { return !ids.contains(entry.first); });

  const bool hasDates = !dates.isEmpty() && dates.length() == ids.length();
  for (int i = 0; i < ids.length(); ++i) {
    const KxDbObjectId& id = ids[i];
    if (!list.knownIds.contains(id)) {
      if (hasDates) list.dates.emplace(id, dates[i]);
      list.knownIds.append(id);
      news.append(id);
    } else if (const auto known = list.dates.find(id);
               hasDates && known != list.dates.end() && dates[i] > known->second) {
      known->second = dates[i];
      news.append(id);
    }
  }
  return news;
}
