#pragma once

#include <map>

#include "maintenance/associativity/lost_references.h"

// Notes which geometry of which dimensions a command changes, and brings the dimensions along when it ends.
class KstxDimAssocWatcherPE : public KxDbDimAssocWatcherPE {
 public:
  enum CommandFlags {
    kDimStyle = 1,
    kCopying = 2,
    kBlock = 4,
    kMirroring = 8,
    kBringingBack = 16
  };

  void modified(KxDbObject* watching, const KxDbObject* notifying) override;
  void evaluate(KxDbDimAssoc* association) override;
  void setWatching(bool on) override { watching = on; }

  int commandFlags = 0;
  bool commandActive = false;
  bool watching = true;
  bool dropOutsideCommands = true;
  // The changed and the erased objects, by associations.
  std::map<KxDbObjectId, KxArray<KxDbObjectId>> pending, erased;
  LostReferences lost;
};

// Discards what is pending when it isn't to be evaluated.
void evaluatePendingDimensions(KstxDimAssocWatcherPE& watcher, bool evaluate);

// Takes the dimension itself out of the list of what changed. When it was there, and something else too, all
// geometry of the dimension counts as changed.
bool takeDimensionSelfEdit(const KxDbDimAssoc& association, KxArray<KxDbObjectId>& changed);
