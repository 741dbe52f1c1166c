#pragma once

#include "kxbase/array.h"
#include "kxdb/entity.h"

namespace KxDb {
enum SubentType : int {
  kNullSubentType = 0,
  kFaceSubentType = 1,
  kEdgeSubentType = 2,
  kVertexSubentType = 3
};

enum OsnapMode : int {
  kOsModeEnd = 1,
  kOsModeMid = 2,
  kOsModeCen = 3,
  kOsModeNode = 4,
  kOsModeQuad = 5,
  kOsModeIntersec = 6,
  kOsModeIns = 7,
  kOsModePerp = 8,
  kOsModeTan = 9,
  kOsModeNear = 10,
  kOsModeApint = 12,
  kOsModeStart = 15
};

// Which of two entities go on beyond their ends.
enum Intersect : int { kOnBothOperands = 0, kExtendThis = 1, kExtendArg = 2, kExtendBoth = 3 };
}  // namespace KxDb

// Leads from an object of a space down to an entity, and to a part of it. The segments of polylines count
// from 1.
class KxDbFullSubentPath {
 public:
  KxDbFullSubentPath() = default;
  explicit KxDbFullSubentPath(KxArray<KxDbObjectId> ids, KxDb::SubentType type = KxDb::kNullSubentType,
                              int index = 0)
      : ids_(std::move(ids)), type_(type), index_(index) {}

  const KxArray<KxDbObjectId>& objectIds() const { return ids_; }
  KxDb::SubentType subentType() const { return type_; }
  int subentIndex() const { return index_; }
  bool hasSubent() const { return type_ != KxDb::kNullSubentType && index_ > 0; }

  friend bool operator==(const KxDbFullSubentPath&, const KxDbFullSubentPath&) = default;

 private:
  KxArray<KxDbObjectId> ids_;
  KxDb::SubentType type_ = KxDb::kNullSubentType;
  int index_ = 0;
};
