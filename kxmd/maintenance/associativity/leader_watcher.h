#pragma once

#include "kxdb/dimension_association.h"

// Notes which leaders a command changes, so that their ends are led to their annotations afterwards.
class KstxLeaderWatcherPE : public KxDbLeaderWatcherPE {
 public:
  void modified(KxDbObject* watching, const KxDbObject* notifying) override;
  void forget();

  KxArray<KxDbObjectId> pendingLeaders;
  bool commandActive = false;
  bool evaluateAtEnd = true;
};

void evaluatePendingLeaders(KstxLeaderWatcherPE& watcher, bool evaluate);
