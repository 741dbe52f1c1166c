#pragma once

#include <map>

#include "kxdb/dimension_association.h"

// Notes what happens to the objects that break dimensions and multileaders.
class KstxDimBreakWatcherPE : public KxDbEvalWatcherPE {
 public:
  void modified(KxDbObject* watching, const KxDbObject* notifying) override;
  void forget();

  bool commandActive = false;
  // The objects by the break data that refer to them.
  std::map<KxDbObjectId, KxArray<KxDbObjectId>> erasedRefs;
  std::map<KxDbObjectId, KxArray<KxDbObjectId>> modifiedRefs;
};

void evaluatePendingBreaks(KstxDimBreakWatcherPE& watcher, bool evaluate);
void removeBreakRefsToErased(KxDbObjectId dimension, KxDbObjectId erased);
