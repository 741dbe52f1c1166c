/*
 * Works out which changed ids are news to the user: those not known yet, and those with a later
 * date than the one kept.
 */
#include "utility/tray/watch_list.h"

void keepWatched(WatchList& list, const KxArray<KxDbObjectId>& ids) {
  const std::set<KxDbObjectId> changed(ids.begin(), ids.end());
  std::erase_if(list.knownIds, [&](const KxDbObjectId& id) { return !changed.contains(id); });
  std::erase_if(list.dates, [&](const auto& entry) { return !changed.contains(entry.first); });
}

KxArray<KxDbObjectId> mergeWatchedDates(WatchList& list, const KxArray<KxDbObjectId>& ids,
                                        const KxArray<KxDbImpDate>& dates) {
  keepWatched(list, ids);

  KxArray<KxDbObjectId> news;
  // Dates count only when there is one for each id; without them a known id isn't news again.
  const bool hasDates = !dates.isEmpty() && dates.length() == ids.length();
  for (int i = 0; i < ids.length(); ++i) {
    const KxDbObjectId& id = ids[i];
    if (list.knownIds.insert(id).second) {
      if (hasDates) list.dates.emplace(id, dates[i]);
      news.append(id);
    } else if (const auto known = list.dates.find(id);
               hasDates && known != list.dates.end() && dates[i] > known->second) {
      // Moving the kept date forward makes one change news only once.
      known->second = dates[i];
      news.append(id);
    }
  }
  return news;
}
