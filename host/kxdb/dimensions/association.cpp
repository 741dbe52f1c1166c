/*
 * Stores what dimensions follow and where they are broken. The writeMember and readMember
 * overloads save references and paths piece by piece, so each pair has to keep the same order; a
 * reference begins with its kind, which says whether more follows. A path that has lost one of its
 * objects is read as empty. KxDbDimAssoc holds its references by index and keeps copies of what it
 * is given.
 */
#include "host/kxdb/file/member_walk.h"
#include "kxdb/dimension_association.h"
#include "kxdb/viewport.h"

KXRX_DEFINE(KxDbPointRef, KxRxObject, nullptr)
KXRX_DEFINE(KxDbOsnapPointRef, KxDbPointRef, nullptr)
KXRX_DEFINE_ABSTRACT(KxDbDimAssocWatcherPE, KxDbEvalWatcherPE)
KXRX_DEFINE_ABSTRACT(KxDbLeaderWatcherPE, KxDbEvalWatcherPE)

namespace {
enum class RefKind { None, Osnap, Other };
}

static void writeMember(KxDbDwgFiler& filer, KxDbHandle handle) {
  filer.writeInt64(static_cast<std::int64_t>(handle));
}
static void readMember(KxDbDwgFiler& filer, KxDbHandle& handle) {
  std::int64_t number = 0;
  filer.readInt64(number);
  handle = static_cast<KxDbHandle>(number);
}

static void writeMember(KxDbDwgFiler& filer, const KxDbFullSubentPath& path) {
  filer.writeInt(path.objectIds().length());
  for (const KxDbObjectId& id : path.objectIds()) filer.writeSoftPointerId(id);
  filer.writeInt(path.subentType());
  filer.writeInt(path.subentIndex());
}
// A path leads nowhere without any of its objects.
static void readMember(KxDbDwgFiler& filer, KxDbFullSubentPath& path) {
  int length = 0, type = 0, index = 0;
  filer.readInt(length);
  KxArray<KxDbObjectId> ids;
  bool isWhole = true;
  // Ends with the first failed read, so a damaged length of a million doesn't add a million empty
  // ids.
  for (int i = 0; i < length && filer.filerStatus() == Kstx::eOk; ++i) {
    KxDbObjectId id;
    filer.readSoftPointerId(id);
    isWhole = isWhole && !id.isNull();
    ids.append(id);
  }
  // Read for a broken path too, or the next member would begin at the wrong place.
  filer.readInt(type);
  filer.readInt(index);
  if (!isWhole) ids.removeAll();
  path = KxDbFullSubentPath(ids, static_cast<KxDb::SubentType>(type), index);
}

static void writeMember(KxDbDwgFiler& filer, const KxDbPointRefPtr& reference) {
  const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(reference.get());
  // A plain reference is saved as its kind alone; None stands for a null one.
  writeMember(filer, snapped ? RefKind::Osnap : reference ? RefKind::Other : RefKind::None);
  if (!snapped) return;
  writeMember(filer, snapped->osnapType());
  writeMember(filer, snapped->getIdPath());
  writeMember(filer, snapped->getIntIdPath());
  writeMember(filer, snapped->getXrefHandles());
  writeMember(filer, snapped->getXrefIntHandles());
  writeMember(filer, snapped->nearPointParam());
  writeMember(filer, snapped->lastPointRef());
}

template <typename Type>
static Type readValue(KxDbDwgFiler& filer) {
  Type value{};
  readMember(filer, value);
  return value;
}

static void readMember(KxDbDwgFiler& filer, KxDbPointRefPtr& reference) {
  const auto kind = readValue<RefKind>(filer);
  reference.reset();
  if (kind == RefKind::Other) reference = std::make_shared<KxDbPointRef>();
  // None and a kind that isn't known leave the reference null.
  if (kind != RefKind::Osnap) return;
  auto snapped = std::make_shared<KxDbOsnapPointRef>();
  // The order is that of writeMember. Each value has a statement of its own, since the arguments
  // of one call could be read in any order.
  snapped->setOsnapType(readValue<int>(filer));
  snapped->setIdPath(readValue<KxDbFullSubentPath>(filer));
  snapped->setIntIdPath(readValue<KxDbFullSubentPath>(filer));
  snapped->setXrefHandles(readValue<KxArray<KxDbHandle>>(filer));
  snapped->setXrefIntHandles(readValue<KxArray<KxDbHandle>>(filer));
  snapped->setNearPointParam(readValue<double>(filer));
  snapped->setLastPointRef(readValue<int>(filer));
  reference = std::move(snapped);
}

struct BreakPointRefAccess {
  static auto members() { return std::tuple(&KxDbBreakPointRef::path_); }
};
static auto membersOf(const KxDbBreakPointRef*) { return BreakPointRefAccess::members(); }
// readMember empties a path that lacks an object, so losing one of several objects is enough to
// lose the break.
static bool isLost(const KxDbBreakPointRef& reference) {
  return reference.getBreakPointId().objectIds().isEmpty();
}

static auto membersOf(const KxDbRememberedPart*) {
  return std::tuple(&KxDbRememberedPart::part, &KxDbRememberedPart::remembered);
}
static bool isLost(const KxDbRememberedPart& part) { return part.part.isNull(); }

KXDB_DEFINE(KxDbDimAssoc, KxDbObject, L"DIMASSOC", KXDB_DIM_ASSOC_MEMBERS)
KXDB_DEFINE(KxDbBreakData, KxDbObject, L"BREAKDATA", KXDB_BREAK_DATA_MEMBERS)

// Also for what a damaged drawing has too little of.
KxDbPointRefPtr KxDbDimAssoc::pointRef(int index) const {
  return index >= 0 && index < pointRefs_.length() ? pointRefs_[index] : nullptr;
}

// The copy is made here, for it may outlive the module that gave the reference.
static KxDbPointRefPtr copyOf(const KxDbPointRef* reference) {
  // The derived class is asked for first, as a copy made as KxDbPointRef would drop the paths and
  // handles.
  if (const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(reference))
    return std::make_shared<KxDbOsnapPointRef>(*snapped);
  return reference ? std::make_shared<KxDbPointRef>(*reference) : nullptr;
}

Kstx::ErrorStatus KxDbDimAssoc::setPointRef(int index, const KxDbPointRef* reference) {
  if (index < 0 || index >= kMaxPointRefs) return Kstx::eOutOfRange;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  while (pointRefs_.length() < kMaxPointRefs) pointRefs_.append(KxDbPointRefPtr());
  // The list has its full length by now, so a point can be set before those below it, which stay
  // null until then.
  pointRefs_[index] = copyOf(reference);
  return status;
}

bool KxDbDimAssoc::isTransSpatial() const {
  return std::any_of(pointRefs_.begin(), pointRefs_.end(), [](const KxDbPointRefPtr& reference) {
    const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(reference.get());
    // A null or plain reference counts as an empty path.
    const KxArray<KxDbObjectId> ids = snapped ? snapped->getIdPath().objectIds() : KxArray<KxDbObjectId>();
    // Geometry behind a viewport has the viewport first in its path and more after it; a viewport
    // alone is itself what the dimension follows.
    return ids.length() > 1 && ids[0].objectClass() == KxDbViewport::desc();
  });
}

Kstx::ErrorStatus KxDbBreakData::addBreakPointRef(const KxDbBreakPointRef& reference) {
  // The list stays as it is when beginChange refuses.
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) breakPointRefs_.append(reference);
  return status;
}

Kstx::ErrorStatus KxDbBreakData::deleteAllBreakPointRefs() {
  return change(breakPointRefs_, KxArray<KxDbBreakPointRef>());
}
