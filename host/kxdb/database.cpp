#include "kxdb/database.h"

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/layer.h"
#include "kxdb/text_style.h"
#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"

KXRX_DEFINE(KxDbDatabase, KxRxObject, nullptr)
KXRX_DEFINE(KxDbDatabaseReactor, KxRxObject, nullptr)

namespace {

constexpr const wchar_t* kReactor = L"database reactor";

KxDbObjectId addOwned(KxDbDatabase* database, KxDbObject* object) {
  const KxDbObjectPointer<KxDbObject> added(object);
  makeResident(database, object, database->state().header);
  return object->objectId();
}

template <typename Table, typename Record>
KxDbObjectId addTable(KxDbDatabase* database, std::initializer_list<const wchar_t*> names) {
  const KxDbObjectPointer<Table> table(new Table);
  makeResident(database, table.get(), database->state().header);
  for (const wchar_t* name : names) {
    const KxDbObjectPointer<Record> record(new Record);
    record->setName(name);
    table->add(record.get());
  }
  return table->objectId();
}

KxDbObjectId recordId(KxDbObjectId tableId, const wchar_t* name) {
  KxDbObjectId id;
  if (const auto* table = liveObject<KxDbSymbolTable>(tableId)) table->getIdAt(name, id);
  return id;
}

// A new drawing is first seen as a whole.
void showLimits(const KxDbDatabase& database, KxDbObjectId viewportId) {
  const KxDbObjectPointer<KxDbViewportTableRecord> viewport(viewportId, KxDb::kForWrite);
  const KxGeVector3d size = database.limmax() - database.limmin();
  viewport->setTarget(database.limmin() + size * 0.5);
  viewport->setWidth(size.x);
  viewport->setHeight(size.y);
}

constexpr const wchar_t* kVisualStyles = L"VISUALSTYLES";

void addVisualStyles(KxDbDatabase* database) {
  const KxDbObjectPointer<KxDbDictionary> named(database->namedObjectsDictionaryId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbDictionary> styles(new KxDbDictionary);
  named->setAt(kVisualStyles, styles.get());
  const struct {
    const wchar_t* name;
    int type;
  } own[] = {{L"2dWireframe", 4}, {L"Wireframe", 5}, {L"Hidden", 6}, {L"Flat", 0}, {L"Flat with edges", 1}};
  for (const auto& [name, type] : own) {
    const KxDbObjectPointer<KxDbVisualStyle> style(new KxDbVisualStyle);
    style->setType(type);
    styles->setAt(name, style.get());
  }
  const KxDbObjectPointer<KxDbViewportTableRecord> viewport(kxdbGetCurVportTableRecordId(database),
                                                            KxDb::kForWrite);
  viewport->setVisualStyle(styles->entries().first().id);
}

void addDefaultContents(KxDbDatabase* database) {
  const KxDbObjectPointer<KxDbHeader> header(database->state().header, KxDb::kForWrite);
  header->setLayers(addTable<KxDbLayerTable, KxDbLayerTableRecord>(database, {L"0"}));
  header->setBlocks(
      addTable<KxDbBlockTable, KxDbBlockTableRecord>(database, {kKxDbModelSpace, kKxDbPaperSpace}));
  header->setTextStyles(addTable<KxDbTextStyleTable, KxDbTextStyleTableRecord>(database, {L"Standard"}));
  header->setNamedObjects(addOwned(database, new KxDbDictionary));
  header->setViewports(
      addTable<KxDbViewportTable, KxDbViewportTableRecord>(database, {viewportActiveNameStr}));
  showLimits(*database, recordId(header->viewports(), viewportActiveNameStr));
  header->setClayer(recordId(header->layers(), L"0"));
  header->setTextstyle(recordId(header->textStyles(), L"Standard"));
  addVisualStyles(database);
  KxDbObjectPointer<KxDbTextStyleTableRecord>(header->textstyle(), KxDb::kForWrite)->setFileName(L"txt");
}

}  // namespace

KxDbDatabase::KxDbDatabase(bool buildDefaultDrawing, bool) : state_(std::make_unique<DrawingState>()) {
  auto* header = new KxDbHeader;
  makeResident(this, header, {});
  state_->header = header->objectId();
  header->close();
  if (buildDefaultDrawing) addDefaultContents(this);
  state_->journal.discard();
  state_->dbmod = 0;
}

KxDbDatabase::~KxDbDatabase() {
  Host* host = Host::find();
  if (!host) return;
  for (std::size_t i = 0; i < state_->reactors.size(); ++i) host->machine.ledger.give(kReactor);
  for (const auto& [handle, id] : state_->objects) discardObject(id);
  if (host->drawings.services.workingDatabase() == this) host->drawings.services.setWorkingDatabase(nullptr);
}

KxDbObjectId KxDbDatabase::symbolTableId(const KxRxClass* tableClass) const {
  const KxDbHeader& header = headerOf(*this);
  for (const KxDbObjectId& id : {header.layers(), header.blocks(), header.textStyles(), header.viewports()})
    if (id.objectClass() == tableClass) return id;
  return {};
}

KxDbObjectId KxDbDatabase::namedObjectsDictionaryId() const { return headerOf(*this).namedObjects(); }

Kstx::ErrorStatus KxDbDatabase::getNamedObjectsDictionary(KxDbDictionary*& dictionary,
                                                          KxDb::OpenMode mode) const {
  return kxdbOpenObject(dictionary, namedObjectsDictionaryId(), mode);
}

KxDbObjectId KxDbDatabase::visualStyleDictionaryId() const {
  KxDbObjectId id;
  const auto* named = liveObject<KxDbDictionary>(namedObjectsDictionaryId());
  if (named) named->getAt(kVisualStyles, id);
  return id;
}

KxDbObjectId KxDbDatabase::modelSpaceId() const {
  return recordId(headerOf(*this).blocks(), kKxDbModelSpace);
}
KxDbObjectId KxDbDatabase::paperSpaceId() const {
  return recordId(headerOf(*this).blocks(), kKxDbPaperSpace);
}
KxDbObjectId KxDbDatabase::layerZero() const { return recordId(headerOf(*this).layers(), L"0"); }

Kstx::ErrorStatus KxDbDatabase::addKxDbObject(KxDbObject* object) {
  return object ? makeResident(this, object, {}) : Kstx::eNullPtr;
}

Kstx::ErrorStatus KxDbDatabase::getKxDbObjectId(KxDbObjectId& id, KxDbHandle handle) const {
  const auto found = state_->objects.find(handle);
  if (found == state_->objects.end()) return Kstx::eKeyNotFound;
  id = found->second;
  return Kstx::eOk;
}

void KxDbDatabase::addReactor(KxDbDatabaseReactor* reactor) const {
  if (!reactor || state_->reactors.contains(reactor)) return;
  state_->reactors.add(reactor);
  Host::current().machine.ledger.take(kReactor);
}

void KxDbDatabase::removeReactor(KxDbDatabaseReactor* reactor) const {
  if (state_->reactors.remove(reactor)) Host::current().machine.ledger.give(kReactor);
}

int kxdbGetDbmod(const KxDbDatabase* database) { return database ? database->state().dbmod : 0; }

void kxdbSetDbmod(KxDbDatabase* database, int value) {
  if (database) database->state().dbmod = value;
}
