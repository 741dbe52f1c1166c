#include <unordered_set>

#include "host/kxdb/drawing_state.h"
#include "kxdb/database.h"
#include "kxdb/filer.h"

namespace {

struct HashId {
  std::size_t operator()(KxDbObjectId id) const { return std::hash<std::uint64_t>()(id.number()); }
};
using IdSet = std::unordered_set<KxDbObjectId, HashId>;

// Hears where an object leads. That its table or dictionary lists it is no use of an object, nor are the
// links to its owner and to those that follow it.
class ReferenceFiler : public KxDbDwgFiler {
 public:
  void writeClass(const KxRxClass* owner) override { areLinks_ = owner == KxDbObject::desc(); }

  Kstx::ErrorStatus filerStatus() const override { return Kstx::eOk; }
  FilerType filerType() const override { return kIdFiler; }
  void setFilerStatus(Kstx::ErrorStatus) override {}
  void resetFilerStatus() override {}

  Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId& id) override { return reach(id); }
  Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId& id) override { return use(id); }
  Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId& id) override { return use(id); }
  Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId& id) override {
    return areLinks_ ? Kstx::eOk : use(id);
  }
  Kstx::ErrorStatus writeBool(bool) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt(int) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt64(std::int64_t) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeDouble(double) override { return Kstx::eOk; }
  Kstx::ErrorStatus writePoint(const KxGePoint3d&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeString(const KxString&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>&) override { return Kstx::eOk; }

  Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readHardOwnerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readHardPointerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readSoftPointerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readBool(bool&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readInt(int&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readInt64(std::int64_t&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readDouble(double&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readPoint(KxGePoint3d&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readString(KxString&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>&) override { return Kstx::eNotApplicable; }

  IdSet used;
  std::vector<KxDbObjectId> waiting;

 private:
  Kstx::ErrorStatus reach(KxDbObjectId id) {
    if (!id.isErased() && reached_.insert(id).second) waiting.push_back(id);
    return Kstx::eOk;
  }
  Kstx::ErrorStatus use(KxDbObjectId id) {
    used.insert(id);
    return reach(id);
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
