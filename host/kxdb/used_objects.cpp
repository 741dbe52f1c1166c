#include "host/kxdb/used_objects.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/written_members.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/database.h"

namespace {

// Hears where an object leads. That its table or dictionary lists it is no use of an object, nor are the
// links to its owner and to those that follow it.
class ReferenceFiler : public WrittenMembers {
 public:
  explicit ReferenceFiler(const IdSet& doubtful) : doubtful_(doubtful) {}

  void writeClass(const KxRxClass* owner) override { areLinks_ = owner == KxDbObject::desc(); }

  IdSet used;
  std::vector<KxDbObjectId> waiting;

 private:
  void writeId(KxDbReference kind, KxDbObjectId id) override {
    if (kind == KxDbReference::SoftPointer && areLinks_) return;
    if (kind != KxDbReference::SoftOwner)
      used.insert(id);
    else if (doubtful_.contains(id))
      return;
    if (!id.isErased() && reached_.insert(id).second) waiting.push_back(id);
  }

  const IdSet& doubtful_;
  bool areLinks_ = false;
  IdSet reached_;
};

IdSet usedFrom(std::vector<KxDbObjectId> roots, const IdSet& doubtful) {
  ReferenceFiler references(doubtful);
  references.waiting = std::move(roots);
  while (!references.waiting.empty()) {
    const KxDbObjectId id = references.waiting.back();
    references.waiting.pop_back();
    ObjectAccess::write(*findSlot(id)->object, references);
  }
  return std::move(references.used);
}

}  // namespace

IdSet usedObjects(const KxDbDatabase& drawing, const IdSet& doubtful) {
  return usedFrom({drawing.state().header}, doubtful);
}

IdSet objectsInReach(const KxDbDatabase& drawing, const IdSet& doubtful) {
  std::vector<KxDbObjectId> roots{drawing.state().header};
  for (const KxDbObjectId& id : vrdbGetCommandEraseEntity(&drawing)) roots.push_back(id);
  return usedFrom(std::move(roots), doubtful);
}

Kstx::ErrorStatus KxDbDatabase::purge(KxArray<KxDbObjectId>& ids) const {
  if (state_->purgeAnswer != Kstx::eOk) return state_->purgeAnswer;
  const IdSet used = usedObjects(*this);
  KxArray<KxDbObjectId> unused;
  for (const KxDbObjectId& id : ids)
    if (!used.contains(id)) unused.append(id);
  ids = std::move(unused);
  return Kstx::eOk;
}
