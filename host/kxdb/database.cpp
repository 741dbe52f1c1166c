/*
 * Creates and takes down a drawing database and gives access to its tables, objects, reactors and
 * modified flag. Nearly everything lives in the DrawingState behind state_, and the header object
 * in it leads to the symbol tables and the named objects dictionary. Reactors are also entered in
 * the host's ledger, where each entry made on adding is given back on removal or when the database
 * goes.
 */
#include "kxdb/database.h"

#include "host/host.h"
#include "host/kxdb/default_contents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/header.h"
#include "kxdb/dictionary.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

KXRX_DEFINE(KxDbDatabase, KxRxObject, nullptr)
KXRX_DEFINE(KxDbDatabaseReactor, KxRxObject, nullptr)

namespace {

constexpr const wchar_t* kDatabaseReactor = L"database reactor";

}  // namespace

KxDbDatabase::KxDbDatabase(bool buildDefaultDrawing, bool) : state_(std::make_unique<DrawingState>()) {
  // The header has to be resident and known to the state before the default contents are added,
  // since tables are looked up through it.
  auto* header = new KxDbHeader;
  makeResident(this, header, {});
  state_->header = header->objectId();
  header->close();
  if (buildDefaultDrawing) addMissingContents(*this);
  // Building the drawing must neither be undoable nor count as a modification.
  state_->journal.discard();
  state_->dbmod = 0;
}

KxDbDatabase::~KxDbDatabase() {
  Host* host = Host::find();
  // The database may outlive the host; then there is no ledger or working database to put in
  // order.
  if (!host) return;
  state_->reactors.walk(
      [&](KxDbDatabaseReactor* reactor) { host->machine.ledger.give(kDatabaseReactor, reactor); });
  for (const auto& [handle, id] : state_->objects) discardObject(id);
  // Otherwise the services would keep a pointer to a destroyed database.
  if (host->drawings.services.workingDatabase() == this) host->drawings.services.setWorkingDatabase(nullptr);
}

KxDbObjectId KxDbDatabase::symbolTableId(const KxRxClass* tableClass) const {
  // A null class, or one that is no symbol table, gives a null id.
  return tableClass && tableClass->isDerivedFrom(KxDbSymbolTable::desc()) ? headerOf(*this).part(tableClass)
                                                                          : KxDbObjectId();
}

KxDbObjectId KxDbDatabase::namedObjectsDictionaryId() const {
  return headerOf(*this).part(KxDbDictionary::desc());
}

Kstx::ErrorStatus KxDbDatabase::getNamedObjectsDictionary(KxDbDictionary*& dictionary,
                                                          KxDb::OpenMode mode) const {
  return kxdbOpenObject(dictionary, namedObjectsDictionaryId(), mode);
}

Kstx::ErrorStatus KxDbDatabase::addKxDbObject(KxDbObject* object) {
  return object ? makeResident(this, object, {}) : Kstx::eNullPtr;
}

Kstx::ErrorStatus KxDbDatabase::getKxDbObjectId(KxDbObjectId& id, KxDbHandle handle) const {
  const auto found = state_->objects.find(handle);
  // On failure the caller's id stays as it was.
  if (found == state_->objects.end()) return Kstx::eKeyNotFound;
  id = found->second;
  return Kstx::eOk;
}

void KxDbDatabase::addReactor(KxDbDatabaseReactor* reactor) const {
  // A reactor is registered once at most, so that the one ledger entry matches the one given back.
  if (!reactor || state_->reactors.contains(reactor)) return;
  state_->reactors.add(reactor);
  Host::current().machine.ledger.take(kDatabaseReactor, reactor);
}

void KxDbDatabase::removeReactor(KxDbDatabaseReactor* reactor) const {
  if (state_->reactors.remove(reactor)) Host::current().machine.ledger.give(kDatabaseReactor, reactor);
}

// A null database reads as unmodified.
int kxdbGetDbmod(const KxDbDatabase* database) { return database ? database->state().dbmod : 0; }

void kxdbSetDbmod(KxDbDatabase* database, int value) {
  if (!database) return;
  database->state().dbmod = value;
  // A nonzero value also resets the journal's saved mark; zero leaves that alone.
  if (value != 0) database->state().journal.setSaved({});
}
