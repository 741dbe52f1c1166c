/*
 * Keeps what a data link knows about its last update, its file and the tables that use it, and
 * starts the links of a table that enters a drawing. startLinksOf enters the table into its links,
 * then visits each link, lets the host's PastedLinks callback supply the file details and stamps
 * the update time. That time is also the mark by which later calls pass the link over.
 */
#include "kxdb/data_link.h"

#include "host/host.h"
#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/references/file_way_members.h"
#include "kxdb/table.h"
#include "platform/machine/call_log.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"

// The unnamed pointer here and in the overloads below only picks the overload by its type and is
// never read.
static auto membersOf(const KxDbDataLinkUpdate*) {
  using Update = KxDbDataLinkUpdate;
  return std::tuple(&Update::direction, &Update::time, &Update::status, &Update::error);
}

static auto membersOf(const KxDbLinkedFile*) {
  using File = KxDbLinkedFile;
  return std::tuple(&File::namesake, &File::separator, &File::codePage, &File::contents, &File::decimal,
                    &File::sheet, &File::goesOnBelow, &File::goesOnRight, &File::isDecimalOpen,
                    &File::columns);
}

static auto membersOf(const KxDbWrittenTexts*) {
  return std::tuple(&KxDbWrittenTexts::table, &KxDbWrittenTexts::texts);
}
// A record needs both its table and its texts; lacking either, it is lost.
static bool isLost(const KxDbWrittenTexts& written) { return written.table.isNull() || !written.texts; }

// The last member: a record for undo ends before it, and leaves it as it is.
static void writeMember(KxDbDwgFiler& filer, const KxDbFileChanges& changes) {
  // The inner call gets ofTables, which has another type, and so goes to another overload.
  if (filer.filerType() != KxDbDwgFiler::kUndoFiler) writeMember(filer, changes.ofTables);
}
static void readMember(KxDbDwgFiler& filer, KxDbFileChanges& changes) { readMember(filer, changes.ofTables); }

KXDB_DEFINE(KxDbDataLink, KxDbObject, L"DATALINK", KXDB_DATA_LINK_MEMBERS)
KXRX_DEFINE_ABSTRACT(KxDbDataLinkUpdatePE, KxRxObject)

void KxDbDataLink::getUpdateStatus(int* direction, std::int64_t* time, KxString* error) const {
  // Each pointer may be null for a caller that doesn't want the value, as startLinksOf does for
  // two of them.
  if (direction) *direction = update_.direction;
  if (time) *time = update_.time;
  if (error) *error = update_.error;
}

int kxdbGetDatalinkUpdateStatus(const KxDbDataLink* link) { return link->update_.status; }

KxArray<KxDbObjectId> KxDbDataLink::tableIds() const {
  KxArray<KxDbObjectId> ids;
  for (const KxDbObjectId& id : tables_) ids.append(id);
  return ids;
}

Kstx::ErrorStatus KxDbDataLink::addTable(KxDbObjectId table) {
  // Adding a known table succeeds without announcing a change, whereas removing an unknown one is
  // an error.
  if (tables_.contains(table)) return Kstx::eOk;
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) tables_.append(table);
  return status;
}

Kstx::ErrorStatus KxDbDataLink::removeTable(KxDbObjectId table) {
  if (!tables_.contains(table)) return Kstx::eKeyNotFound;
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) tables_.remove(table);
  return status;
}

namespace {

class DataLinkUpdates : public KxDbDataLinkUpdatePE {
  void enableUpdates(bool on) override {
    // Switching updates on or off has no effect beyond this entry in the call log.
    Machine::current().calls.add(L"KxDbDataLinkUpdatePE::enableUpdates", L"%d", on);
  }
};

}  // namespace

void addDataLinkUpdates() {
  // Static, because the class description is given its address; further calls hand over the same
  // object.
  static DataLinkUpdates updates;
  KxDbDataLink::desc()->addX(KxDbDataLinkUpdatePE::desc(), &updates);
}

void startLinksOf(KxDbTable& table) {
  table.enterIntoLinks();
  // Walks a copy, since the callback gets the table itself and could change its links.
  for (const KxDbTableLink& used : KxArray<KxDbTableLink>(table.links())) {
    const KxDbObjectPointer<KxDbDataLink> link(used.link, KxDb::kForWrite);
    std::int64_t updated = 0;
    if (link) link->getUpdateStatus(nullptr, &updated, nullptr);
    // A time of 0 means never updated. When two ranges use one link, the first stamps it and the
    // second is skipped.
    if (!link || updated != 0) continue;
    // The callback is optional; without it the link is still stamped, but gets no file.
    if (const auto& complete = Host::current().part<PastedLinks>().complete)
      link->setLastFile(complete(*link, used, table));
    link->setUpdateStatus(
        {.direction = 1, .time = Machine::current().clock.universalDate(), .status = 0, .error = {}});
  }
}
