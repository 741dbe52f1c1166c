#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/written_members.h"
#include "host/kxdb/id_set.h"
#include "kxdb/database.h"

namespace {

// Hears where an object leads. That its table or dictionary lists it is no use of an object, nor are the
// links to its owner and to those that follow it.
class ReferenceFiler : public WrittenMembers {
 public:
  void writeClass(const KxRxClass* owner) override { areLinks_ = owner == KxDbObject::desc(); }

  IdSet used;
  std::vector<KxDbObjectId> waiting;

 private:
  void writeId(KxDbReference kind, KxDbObjectId id) override {
    if (kind == KxDbReference::SoftPointer && areLinks_) return;
    if (kind != KxDbReference::SoftOwner) used.insert(id);
    if (!id.isErased() && reached_.insert(id).second) waiting.push_back(id);
  }

  bool areLinks_ = false;
  IdSet reached_;
};

IdSet usedObjects(const KxDbDatabase& drawing) {
  ReferenceFiler references;
  references.waiting.push_back(drawing.state().header);
  while (!references.waiting.empty()) {
    const KxDbObjectId id = references.waiting.back();
    references.waiting.pop_back();
    ObjectAccess::write(*findSlot(id)->object, references);
  }
  return std::move(references.used);
}

}  // namespace

Kstx::ErrorStatus KxDbDatabase::purge(KxArray<KxDbObjectId>& ids) const {
  if (state_->purgeAnswer != Kstx::eOk) return state_->purgeAnswer;
  const IdSet used = usedObjects(*this);
  KxArray<KxDbObjectId> unused;
  for (const KxDbObjectId& id : ids)
    if (!used.contains(id)) unused.append(id);
  ids = std::move(unused);
  return Kstx::eOk;
}
