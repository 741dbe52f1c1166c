#pragma once

#include <map>
#include <set>

#include "host/kxdb/journal.h"

class KxDbHeader;

// Whether a step that has just ended changed only how the drawing is looked at, and settings. What was taken
// back before it can come again.
bool changesOnlySettings(const Journal::Step& step);

// What such a step has set. Those that come again after it leave that as it is.
class SettingsSince {
 public:
  explicit SettingsSince(const Journal::Step& since);

  // Whether the drawing stays whole when the step comes again.
  bool allow(const Journal::Step& step) const;
  // To be called with the steps in their order.
  void keepIn(Journal::Step& step);

 private:
  void note(const KxDbObject& now, const PackedRecord& before);
  void noteNeeded(const Journal::Change& change, const KxDbObject& now);
  void noteLayout(const KxDbDatabase& drawing);
  bool goesElsewhere(const Journal::Change& change) const;

  const std::map<KxDbObjectId, bool> isolated_;  // hidden, or shown again
  const bool isUcsSet_;
  std::map<KxDbObjectId, PackedRecord> before_;
  std::map<KxDbObjectId, PackedRecord> now_;  // as the steps leave them, one after the other
  std::vector<Journal::Change> hidden_;       // go with the next step that does something
  std::set<KxDbObjectId> needed_;             // by what was set
  bool isLayoutSet_ = false;
  bool isDivisionSet_ = false;  // that of model space
};
