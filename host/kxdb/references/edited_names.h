#pragma once

#include <map>
#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxbase/string.h"

class KxDbIdMapping;

// Layers, styles and the like that objects of another drawing use while they are edited in this one. Those
// that came along take their changes home; the others are this drawing's own, which has them too.
class EditedNames {
 public:
  EditedNames() = default;
  // To be made of the copies for the edit, as soon as they are complete.
  explicit EditedNames(const KxDbIdMapping& copies);

  // What came along and lives, or only what was changed of it.
  std::vector<KxDbObjectId> cameAlong(bool onlyChanged) const;
  // The names of this drawing's own ones that were changed.
  std::vector<KxString> changedHere() const;

 private:
  using Known = std::map<KxDbObjectId, ObjectRecord>;
  Known guests_, own_;
};

// Those of an edit, for as long as the session lasts.
EditedNames& editedNamesOf(KxDbObjectId edit);
