#pragma once

#include <map>
#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxbase/array.h"
#include "kxdb/field.h"

// What objects of a block that are edited elsewhere follow outside of the edit: a hatch its outlines, a
// dimension what it measures, a field the objects that it is about, a leader its text. That doesn't come
// along. Who comes back as he was follows it again.
class OutsideRelations {
 public:
  // Before the objects change.
  explicit OutsideRelations(const std::vector<KxDbObjectId>& edited);
  // Answers how many dimensions follow nothing outside any more, since they were changed.
  int restore() const;

 private:
  struct Following {
    ObjectRecord before;
    KxArray<KxDbObjectId> outlines;  // of a hatch
    KxDbObjectId association;        // of a dimension
    ObjectRecord associated, dictionary;
  };
  static void followAgain(KxDbObjectId id, const Following& following);
  // Its code, without the objects that this names.
  struct Field {
    KxString code;
    KxArray<KxDbFieldReference> objects;
    ObjectRecord before;
  };
  static Field asWritten(const KxDbField& field);

  std::map<KxDbObjectId, Following> following_;
  std::map<KxDbObjectId, Field> fields_;
  std::map<KxDbObjectId, KxDbObjectId> texts_;  // of leaders
};
