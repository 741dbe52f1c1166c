#pragma once

#include <set>

#include "maintenance/purge/purge_engine.h"

// What a drawing can't do without, whether or not anything uses it.
class PurgeDefaults {
 public:
  explicit PurgeDefaults(const KxDbDatabase& database);

  bool protects(const PurgeItem& item) const;

 private:
  std::set<KxDbObjectId> ids_;
};
