#include "host/kxdb/layout_manager.h"

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/new_layout.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/services.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "strings/composed.h"

KXRX_DEFINE(KxDbLayoutManagerReactor, KxRxObject, nullptr)
KXRX_DEFINE_ABSTRACT(KxDbLayoutManager, KxRxObject)

namespace {

constexpr const wchar_t* kLayoutReactor = L"layout reactor";

template <typename Database>
Database* orWorking(Database* database) {
  return database ? database : kxdbHostApplicationServices()->workingDatabase();
}

void renamePaper(KxDbObjectId block, const KxString& name) {
  if (const KxDbObjectPointer<KxDbBlockTableRecord> record(block, KxDb::kForWrite); record)
    record->setName(name);
}

// The paper in work is known by its name.
KxString freePaperName(const KxDbDatabase& database) {
  const auto* blocks = liveObject<KxDbSymbolTable>(database.symbolTableId(KxDbBlockTable::desc()));
  KxString name;
  int number = 0;
  do name.format(L"%s%d", kKxDbPaperSpace, number++);
  while (blocks->has(name));
  return name;
}

// The two change their names: whatever was undone before may use the others when it comes again.
void bringToWork(const KxDbDatabase& database, KxDbObjectId paper) {
  const KxDbObjectId before = database.paperSpaceId();
  if (before == paper || paper == database.modelSpaceId()) return;
  const KxString name = KxDbObjectPointer<KxDbBlockTableRecord>(paper)->getName();
  renamePaper(before, freePaperName(database));
  renamePaper(paper, kKxDbPaperSpace);
  renamePaper(before, name);
}

}  // namespace

KxArray<KxDbObjectId> LayoutManager::layouts(const KxDbDatabase* wanted) const {
  KxArray<KxDbObjectId> found;
  const KxDbDatabase* database = orWorking(wanted);
  const auto* blocks =
      database ? liveObject<KxDbSymbolTable>(database->symbolTableId(KxDbBlockTable::desc())) : nullptr;
  if (!blocks) return found;
  for (const bool ofModel : {true, false})
    for (const KxDbObjectId& id : blocks->recordIds()) {
      const auto* block = liveObject<KxDbBlockTableRecord>(id);
      const auto* layout = block ? liveObject<KxDbLayout>(block->getLayoutId()) : nullptr;
      if (layout && layout->modelType() == ofModel) found.append(layout->objectId());
    }
  return found;
}

KxDbObjectId LayoutManager::findLayoutNamed(const KxString& name, const KxDbDatabase* database) const {
  KxDbObjectId alike;
  for (const KxDbObjectId& id : layouts(database)) {
    const KxString own = liveObject<KxDbLayout>(id)->layoutName();
    if (own.compareNoCase(name.view()) == 0) return id;
    if (alike.isNull() && text::readSame(own.view(), name.view())) alike = id;
  }
  return alike;
}

KxDbObjectId LayoutManager::activeLayout(const KxDbDatabase* wanted) const {
  const KxDbDatabase* database = orWorking(wanted);
  if (!database) return {};
  const auto* block = liveObject<KxDbBlockTableRecord>(database->tilemode() ? database->modelSpaceId()
                                                                            : database->paperSpaceId());
  return block ? block->getLayoutId() : KxDbObjectId();
}

Kstx::ErrorStatus LayoutManager::createLayout(const KxString& name, KxDbObjectId& layout,
                                              KxDbDatabase* wanted) {
  KxDbDatabase* database = orWorking(wanted);
  if (!database) return Kstx::eNoDatabase;
  if (text::trim(name.view()).empty()) return Kstx::eInvalidInput;
  if (!findLayoutNamed(name, database).isNull()) return Kstx::eDuplicateKey;
  const KxDbObjectPointer<KxDbBlockTable> blocks(database->symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  if (!blocks) return blocks.status();
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(new KxDbBlockTableRecord);
  paper->setName(freePaperName(*database));
  const Kstx::ErrorStatus status = blocks->add(paper.get());
  if (status == Kstx::eOk) layout = addLayout(*paper, name, false);
  return status;
}

Kstx::ErrorStatus LayoutManager::copyLayout(const KxDbLayout* source, const KxString& name,
                                            KxDbDatabase* database) {
  if (!source) return Kstx::eNullPtr;
  if (source->modelType()) return Kstx::eInvalidInput;
  KxDbObjectId id;
  const Kstx::ErrorStatus status = createLayout(name, id, database);
  if (status != Kstx::eOk) return status;
  const KxDbObjectPointer<KxDbLayout> layout(id, KxDb::kForWrite);
  const KxDbObjectId paper = layout->blockTableRecordId(), overall = layout->overallViewport();
  layout->copyFrom(source);
  layout->setLayoutName(name);
  layout->setBlockTableRecordId(paper);
  layout->setOverallViewport(overall);
  layout->setActiveViewport({});
  const auto* from = liveObject<KxDbBlockTableRecord>(source->blockTableRecordId());
  KxDbIdMapping mapping;
  return from ? kxdbDeepCloneObjects(from->entityIds(), paper, mapping) : Kstx::eOk;
}

Kstx::ErrorStatus LayoutManager::setCurrentLayout(const KxString& name, KxDbDatabase* wanted) {
  KxDbDatabase* database = orWorking(wanted);
  if (!database) return Kstx::eNoDatabase;
  const KxDbObjectId to = findLayoutNamed(name, database), from = activeLayout(database);
  const auto* layout = liveObject<KxDbLayout>(to);
  if (!layout) return Kstx::eKeyNotFound;
  if (to == from) return Kstx::eOk;
  reactors_.walk([&](KxDbLayoutManagerReactor* reactor) { reactor->layoutToBeSwitched(from, to); });
  if (!layout->modelType()) bringToWork(*database, layout->blockTableRecordId());
  const Kstx::ErrorStatus status =
      database->tilemode() == layout->modelType() ? Kstx::eOk : database->setTilemode(layout->modelType());
  reactors_.walk([&](KxDbLayoutManagerReactor* reactor) { reactor->layoutSwitched(activeLayout(database)); });
  return status;
}

void LayoutManager::addReactor(KxDbLayoutManagerReactor* reactor) {
  if (!reactor || reactors_.contains(reactor)) return;
  reactors_.add(reactor);
  Machine::current().ledger.take(kLayoutReactor, reactor);
}

void LayoutManager::removeReactor(KxDbLayoutManagerReactor* reactor) {
  if (reactors_.remove(reactor)) Machine::current().ledger.give(kLayoutReactor, reactor);
}

KxDbLayoutManager* KxDbHostApplicationServices::layoutManager() const {
  return &Host::current().part<LayoutManager>();
}
