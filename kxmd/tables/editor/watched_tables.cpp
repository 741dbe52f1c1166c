/*
 * Watches tables through one reactor each and refreshes their fields after a change outside the
 * editor. A change evaluates the fields at once, the closing of the table queues its id and posts
 * a message, and regenerateQueued later lays the queued tables out anew. isUpdating_ is shared by
 * all the reactors, so that changes made by this work don't set it off again.
 */
#include "tables/editor/watched_tables.h"

#include "access/scoped_value.h"
#include "kxcore/main_frame.h"
#include "kxdb/open.h"
#include "kxdb/table.h"
#include "tables/editor/table_editor.h"

// Works out the fields as soon as their table has changed, and has it laid out anew once it is closed.
class WatchedTables::Reactor : public KxDbObjectReactor {
 public:
  explicit Reactor(WatchedTables& owner) : owner_(owner) {}

  void modified(const KxDbObject* object) override {
    const KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
    if (owner_.isUpdating_ || !object->isKindOf(KxDbTable::desc()) || (editor && editor->isEditing())) return;
    const auto& table = static_cast<const KxDbTable&>(*object);
    // Tables without fields are never marked as pending, so closing them queues nothing.
    isPending_ = hasFields(table);
    if (!isPending_) return;
    const ScopedValue updating(owner_.isUpdating_, true);
    kxdbEvaluateTableFields(table);
  }

  void objectClosed(KxDbObjectId id) override {
    // The flag is tested first, so a close during an update leaves isPending_ set; otherwise the
    // exchange uses it up, and one change leads to one request.
    if (owner_.isUpdating_ || !std::exchange(isPending_, false)) return;
    if (!owner_.queue_.contains(id)) owner_.queue_.append(id);
    // Posted rather than done here, so that the layout happens after this notification has
    // returned.
    if (const CWnd* view = kxedGetKstxDwgView()) view->PostMessage(kRegenerateTablesMessage, 0, 0);
  }

 private:
  static bool hasFields(const KxDbTable& table) {
    for (const KxDbTableCell& cell : table.cells())
      for (const KxDbCellContent& content : cell.contents)
        if (content.type == KxDb::kCellContentField) return true;
    return false;
  }

  WatchedTables& owner_;
  bool isPending_ = false;
};

WatchedTables::WatchedTables() = default;

// A reactor that couldn't be taken off its table must outlive this module.
WatchedTables::~WatchedTables() {
  // What releaseAll took off is deleted with released_. What is left in the map is still known to
  // its table, so its pointer is given up without deleting it.
  releaseAll();
  for (auto& [id, reactor] : reactors_) static_cast<void>(reactor.release());
}

void WatchedTables::watch(KxDbObjectId id) {
  if (reactors_.contains(id)) return;
  const KxDbObjectPointer<KxDbTable> table(id);
  if (!table) return;
  auto reactor = std::make_unique<Reactor>(*this);
  // The table gets a plain pointer; the map keeps the ownership.
  table->addReactor(reactor.get());
  reactors_.emplace(id, std::move(reactor));
}

void WatchedTables::release(const KxDbObject& table) {
  const auto found = reactors_.find(table.objectId());
  if (found == reactors_.end()) return;
  table.removeReactor(found->second.get());
  // Kept alive, since this may run inside a notification of that very reactor. deleteReleased
  // frees it later.
  released_.push_back(std::move(found->second));
  reactors_.erase(found);
}

void WatchedTables::releaseAll() {
  // release erases from reactors_, which would invalidate the iterator of a loop over the map, so
  // the ids are copied first.
  std::vector<KxDbObjectId> ids;
  for (const auto& [id, reactor] : reactors_) ids.push_back(id);
  for (const KxDbObjectId id : ids)
    if (const KxDbObjectPointer<KxDbObject> table(id, KxDb::kForRead, true); table) release(*table);
  queue_.removeAll();
}

void WatchedTables::deleteReleased() { released_.clear(); }

// What can't be opened now stays for the next time.
void WatchedTables::regenerateQueued() {
  // Covers both the recomputing and the closing of each table, which would otherwise queue it
  // again.
  const ScopedValue updating(isUpdating_, true);
  KxArray<KxDbObjectId> left;
  for (const KxDbObjectId& id : queue_)
    if (const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite); table)
      table->recompute(true);
    else if (!id.isErased())
      left.append(id);
  // Of three ids where one opens, one is erased and one is in use elsewhere, only the last remains
  // queued.
  queue_ = left;
}
