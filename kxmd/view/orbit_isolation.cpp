#include "view/orbit_isolation.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxcore/selection_sets.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/entity_name.h"
#include "kxdb/transaction.h"

namespace {

KxGdsName takePreselection() {
  KxGdsName chosen;
  KxResBuf* buffer = nullptr;
  if (kxedSSGetFirst(nullptr, &buffer) == RTNORM && buffer && buffer->type == RTPICKS) chosen = buffer->name;
  kxutRelRb(buffer);
  return chosen;
}

}  // namespace

OrbitIsolation::OrbitIsolation() {
  const CVrDocContext* context = documentViewContext();
  if (context && context->isGripEditing()) {
    kxutPrintf(messageText(31577, L"Transparent rotations will not be applied during grip edits.\n"));
    gripEdit_ = kxDocManagerPtr()->currentDocument()->documentDatabase()->transactionManager();
    gripEdit_->startTransaction();
    return;
  }
  pickfirst_ = takePreselection();
  if (!hasPreselection()) return;
  hideOthers();
  kxedSSSetFirst(nullptr, nullptr);
}

void OrbitIsolation::hideOthers() {
  int length = 0;
  KxGdsName all;
  if (kxedSSLength(pickfirst_, length) != RTNORM || length < 1) return;
  if (kxedSSGet(L"ALL:C:P", nullptr, nullptr, nullptr, all) != RTNORM) return;
  kxedSSLength(all, length);
  for (int i = 0; i < length; ++i) {
    KxGdsName name;
    KxDbObjectId id;
    if (kxedSSName(all, i, name) != RTNORM || kxedSSMemb(name, pickfirst_) == RTNORM) continue;
    if (kxdbGetObjectId(id, name) != Kstx::eOk) continue;
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity || entity->visibility() != KxDb::kVisible) continue;
    if (kxdbUpgradeOpen(entity.get()) != Kstx::eOk) continue;
    hiddenIds_.append(id);
    entity->setVisibility(KxDb::kInvisible);
  }
  kxedSSFree(all);
}

OrbitIsolation::~OrbitIsolation() {
  if (gripEdit_) gripEdit_->abortTransaction();
  for (const KxDbObjectId& id : hiddenIds_) {
    KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    if (!entity) entity = KxDbObjectPointer<KxDbEntity>(id);
    if (entity && kxdbUpgradeOpen(entity.get()) == Kstx::eOk) entity->setVisibility(KxDb::kVisible);
  }
  if (!hasPreselection()) return;
  kxedSSSetFirst(&pickfirst_, &pickfirst_);
  kxedSSFree(pickfirst_);
}
