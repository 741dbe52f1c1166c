#include "host/kxcore/selection.h"

#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/services.h"

namespace {

KxArray<KxDbObjectId> entities(const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId());
  return space ? space->entityIds() : KxArray<KxDbObjectId>();
}

// What lies on a frozen layer isn't there for the user, whatever he chooses.
bool isThere(const KxDbEntity& entity) {
  const auto* layer = liveObject<KxDbLayerTableRecord>(entity.layerId());
  return canBeChosen(entity) && !(layer && layer->isFrozen()) && !isFrozenInView(entity.layerId());
}

}  // namespace

// Whether what the user picks comes beside what he has chosen before, or takes its place.
static bool addsPicks() { return Host::current().variables.integer(L"PICKADD") != 0; }

KxDbObjectId newestEntity(const KxDbDatabase& database) {
  const ViewedThrough inWork(database);
  const KxArray<KxDbObjectId> all = entities(database);
  const auto last = std::find_if(all.rbegin(), all.rend(),
                                 [](KxDbObjectId id) { return isThere(*liveObject<KxDbEntity>(id)); });
  return last == all.rend() ? KxDbObjectId() : *last;
}

Choice& Selection::choice() const { return Host::current().documents.context().choice; }

void Selection::chooseAt(const KxGePoint3d& point) {
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database || !Host::current().variables.integer(L"PICKFIRST")) return;
  const KxDbObjectId id = entityAt(*database, point);
  if (!id.isNull() && !addsPicks()) choice().clear();
  if (!id.isNull()) choice().add(id);
  kxutPrintf(L"%d found\n", id.isNull() ? 0 : 1);
}

std::vector<KxDbObjectId> Selection::takeOffered(bool single) {
  std::vector<KxDbObjectId> taken = std::exchange(offered, {});
  if (single && taken.size() > 1) taken.clear();
  if (!taken.empty()) Host::current().prompts.lastStatus = RTNORM;
  return taken;
}

std::vector<KxDbObjectId> Selection::ask(bool single, const wchar_t* prompt) {
  if (const auto taken = takeOffered(single); !taken.empty()) {
    kxutPrintf(L"%d found\n", taken.size());
    return previous = taken;
  }
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return {};
  ObjectSet chosen;
  const auto add = [&](KxDbObjectId id) {
    const auto* entity = liveObject<KxDbEntity>(id);
    if (entity && id.database() == database && isThere(*entity)) chosen.add(id);
  };
  while (!single || chosen.ids().empty()) {
    kxedInitGet(0, L"ALL Last Previous");
    KxGePoint3d point;
    const int status = askForObjectAt(prompt, point);
    if (status == RTNONE) break;
    if (status != RTNORM && status != RTKWORD) return {};
    const ViewedThrough inWork(*database);
    std::size_t before = chosen.ids().size();
    const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
    const KxArray<KxDbObjectId> all = entities(*database);
    if (keyword == L"ALL") std::for_each(all.begin(), all.end(), add);
    if (keyword == L"Last") add(newestEntity(*database));
    if (keyword == L"Previous") std::for_each(previous.begin(), previous.end(), add);
    const KxDbObjectId picked = keyword.empty() ? entityAt(*database, point) : KxDbObjectId();
    if (!picked.isNull() && !addsPicks()) {
      chosen = ObjectSet();
      before = 0;
    }
    if (!picked.isNull()) add(picked);
    kxutPrintf(L"%d found\n", chosen.ids().size() - before);
  }
  previous = chosen.ids();
  return previous;
}
