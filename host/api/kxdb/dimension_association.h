#pragma once

#include <memory>

#include "kxdb/eval_watcher.h"
#include "kxdb/subentity.h"

// Tells where a point of a dimension or leader lies on other geometry. References are values: to change one,
// an association is given a changed copy. Of this class itself are those of a kind that isn't known here.
class KxDbPointRef : public KxRxObject {
  KXRX_DECLARE(KxDbPointRef)
};
using KxDbPointRefPtr = std::shared_ptr<const KxDbPointRef>;

// A point to which the user snapped. The path leads to the geometry as far as it lies in the drawing itself;
// handles lead on into external references, from the second level of the path. The second path is that of the
// other geometry at an intersection.
class KxDbOsnapPointRef : public KxDbPointRef {
  KXRX_DECLARE(KxDbOsnapPointRef)

 public:
  static constexpr int kNoRef = -1;

  int osnapType() const { return osnapType_; }
  void setOsnapType(int type) { osnapType_ = type; }
  const KxDbFullSubentPath& getIdPath() const { return idPath_; }
  void setIdPath(const KxDbFullSubentPath& path) { idPath_ = path; }
  const KxDbFullSubentPath& getIntIdPath() const { return intIdPath_; }
  void setIntIdPath(const KxDbFullSubentPath& path) { intIdPath_ = path; }
  const KxArray<KxDbHandle>& getXrefHandles() const { return xrefHandles_; }
  void setXrefHandles(const KxArray<KxDbHandle>& handles) { xrefHandles_ = handles; }
  const KxArray<KxDbHandle>& getXrefIntHandles() const { return xrefIntHandles_; }
  void setXrefIntHandles(const KxArray<KxDbHandle>& handles) { xrefIntHandles_ = handles; }
  // Where on the geometry: a part of a line's length, or the parameter of another curve.
  double nearPointParam() const { return nearPointParam_; }
  void setNearPointParam(double param) { nearPointParam_ = param; }
  // The reference of the same association from which the point was snapped to, by its index.
  int lastPointRef() const { return lastPointRef_; }
  void setLastPointRef(int index) { lastPointRef_ = index; }

 private:
  int osnapType_ = 0;
  KxDbFullSubentPath idPath_;
  KxDbFullSubentPath intIdPath_;
  KxArray<KxDbHandle> xrefHandles_;
  KxArray<KxDbHandle> xrefIntHandles_;
  double nearPointParam_ = 0;
  int lastPointRef_ = kNoRef;
};

constexpr const wchar_t* kKxDbDimAssocName = L"ACAD_DIMASSOC";
constexpr const wchar_t* kKxDbBreakDataName = L"ACAD_BREAKDATA";

// Something that came into another drawing together with the block that holds it. The copy remembers which
// one it was.
struct KxDbRememberedPart {
  KxDbSoftPointerId part;
  std::int64_t remembered = 0;
};

#define KXDB_DIM_ASSOC_MEMBERS(F, OWN)                                                                     \
  F(KxDbSoftPointerId, dimObjId, setDimObjId, {})                                                          \
  OWN(KxArray<KxDbPointRefPtr>, pointRefs, KxArray<KxDbPointRefPtr>({nullptr, nullptr, nullptr, nullptr})) \
  OWN(KxArray<KxDbRememberedPart>, copiedParts, KxArray<KxDbRememberedPart>())

// Ties the points of a dimension or leader to geometry. It lies in that object's extension dictionary, and is
// a persistent reactor of the object and of all geometry on the paths.
class KxDbDimAssoc : public KxDbObject {
  KXRX_DECLARE(KxDbDimAssoc)
  KXDB_MEMBERS(KXDB_DIM_ASSOC_MEMBERS)

 public:
  static constexpr int kMaxPointRefs = 4;

  // Null where the point is free.
  KxDbPointRefPtr pointRef(int index) const;
  // Keeps a copy; null frees the point.
  Kstx::ErrorStatus setPointRef(int index, const KxDbPointRef* reference);
  // Whether it leads from the paper of a layout through a viewport into the model.
  bool isTransSpatial() const;

  // --- the host's own part
  const KxArray<KxDbRememberedPart>& copiedParts() const { return copiedParts_; }
  Kstx::ErrorStatus setCopiedParts(const KxArray<KxDbRememberedPart>& parts) {
    return change(copiedParts_, parts);
  }
};

// Where an object crosses a dimension or a multileader, which leaves a gap there.
class KxDbBreakPointRef {
 public:
  KxDbBreakPointRef() = default;
  explicit KxDbBreakPointRef(const KxDbFullSubentPath& path) : path_(path) {}
  const KxDbFullSubentPath& getBreakPointId() const { return path_; }

 private:
  friend struct BreakPointRefAccess;
  KxDbFullSubentPath path_;
};

#define KXDB_BREAK_DATA_MEMBERS(F, OWN)           \
  F(KxDbSoftPointerId, dimObjId, setDimObjId, {}) \
  OWN(KxArray<KxDbBreakPointRef>, breakPointRefs, KxArray<KxDbBreakPointRef>())

class KxDbBreakData : public KxDbObject {
  KXRX_DECLARE(KxDbBreakData)
  KXDB_MEMBERS(KXDB_BREAK_DATA_MEMBERS)

 public:
  const KxArray<KxDbBreakPointRef>& getBreakPointRef() const { return breakPointRefs_; }
  Kstx::ErrorStatus addBreakPointRef(const KxDbBreakPointRef& reference);
  Kstx::ErrorStatus deleteAllBreakPointRefs();
};

// What a module does for these classes when something that they follow changes.
class KxDbDimAssocWatcherPE : public KxDbEvalWatcherPE {
  KXRX_DECLARE(KxDbDimAssocWatcherPE)

 public:
  // Brings the dimension to where its geometry is now.
  virtual void evaluate(KxDbDimAssoc* association) = 0;
  virtual void setWatching(bool watching) = 0;
};

class KxDbLeader;

class KxDbLeaderWatcherPE : public KxDbEvalWatcherPE {
  KXRX_DECLARE(KxDbLeaderWatcherPE)

 public:
  // The host's own part: leads the leader's end to the object that it leads to.
  void modified(KxDbObject* leader, const KxDbObject* annotation) override;
};
