#pragma once

#include <map>
#include <set>

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

struct KxDbIdPair {
  KxDbObjectId key;
  KxDbObjectId value;
  bool isCloned = false;   // not when an object of the same name took the clone's place
  bool isPrimary = false;  // asked for, not brought along
};

// Which objects a deep clone copied, and what became of them.
class KxDbIdMapping {
 public:
  KxDbDatabase* origDb() const { return origin_; }
  KxDbDatabase* destDb() const { return destination_; }
  void setDatabases(KxDbDatabase* origin, KxDbDatabase* destination) {
    origin_ = origin;
    destination_ = destination;
  }

  void assign(const KxDbIdPair& pair) {
    KxDbIdPair& known = pairs_[pair.key];
    if (known.isCloned) copies_.erase(known.value);
    known = pair;
    if (pair.isCloned) copies_.insert(pair.value);
  }
  // Without a value when there is no such key.
  KxDbIdPair compute(KxDbObjectId key) const {
    const auto found = pairs_.find(key);
    return found == pairs_.end() ? KxDbIdPair() : found->second;
  }

  const std::map<KxDbObjectId, KxDbIdPair>& pairs() const { return pairs_; }
  bool isCopy(KxDbObjectId id) const { return copies_.contains(id); }

 private:
  KxDbDatabase* origin_ = nullptr;
  KxDbDatabase* destination_ = nullptr;
  std::map<KxDbObjectId, KxDbIdPair> pairs_;
  std::set<KxDbObjectId> copies_;
};

// Copies objects of one drawing into an owner: a block, a symbol table or a dictionary of the same or another
// drawing. What they own is copied along; references among the copies lead to the copies. In another drawing,
// layers, visual styles and whatever else they use of tables and dictionaries are brought along, unless there
// is one of that name.
Kstx::ErrorStatus kxdbDeepCloneObjects(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                       KxDbIdMapping& mapping);
