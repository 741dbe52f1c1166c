/*
 * Turns a picked point into chosen objects and widens what was picked. In chooseAt, entityAt finds
 * one object, withTheirGroups adds the fellow members of its groups, withCutViewports completes
 * pairs of viewport and outline, and the result goes into the current document's Choice. Both
 * widening steps return their input unchanged where they don't apply, so they can be chained on an
 * empty list too. takeOffered hands an earlier choice to a command's question, once.
 */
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
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/group.h"
#include "kxdb/layer.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

bool isThere(const KxDbEntity& entity) {
  const KxDbObjectId id = seenLayer(entity);
  const auto* layer = liveObject<KxDbLayerTableRecord>(id);
  // An entity whose layer record can't be had isn't taken as frozen by the first test; the view is
  // still asked.
  return canBeChosen(entity) && !(layer && layer->isFrozen()) && !isFrozenInView(id);
}

std::vector<KxDbObjectId> withTheirGroups(const std::vector<KxDbObjectId>& picked) {
  constexpr short kGroupsAsAWhole = 1;
  // Only the lowest bit counts: 1 and 3 widen the choice, 0 and 2 don't.
  if (picked.empty() || !(Host::current().variables.integer(L"PICKSTYLE") & kGroupsAsAWhole)) return picked;
  // The first id speaks for all: it must belong to a database, and the others are taken to be of
  // the same one.
  const KxDbDatabase& drawing = *picked.front().database();
  const auto* groups = liveObject<KxDbDictionary>(namedDictionary(drawing, kGroups));
  if (!groups || groups->numEntries() == 0) return picked;
  const ViewedThrough inWork(drawing);
  // Stays as picked while the other set grows, so groups don't pull in further groups. With groups
  // {A, B} and {B, C}, picking A gives A and B, not C.
  const ObjectSet chosen(picked);
  ObjectSet all = chosen;
  for (const KxDbDictionaryEntry& entry : groups->entries()) {
    const auto* group = liveObject<KxDbGroup>(entry.id);
    if (!group || !group->isSelectable()) continue;
    const KxArray<KxDbObjectId> members = group->allEntityIds();
    if (std::none_of(members.begin(), members.end(), [&](KxDbObjectId id) { return chosen.contains(id); }))
      continue;
    for (const KxDbObjectId& id : members)
      if (const auto* member = liveObject<KxDbEntity>(id);
          member && member->ownerId() == drawing.currentSpaceId() && isThere(*member))
        all.add(id);
  }
  return all.ids();
}

std::vector<KxDbObjectId> withCutViewports(const std::vector<KxDbObjectId>& chosen) {
  const KxDbDatabase* drawing = chosen.empty() ? nullptr : chosen.front().database();
  if (!drawing || drawing->currentSpaceId() != drawing->paperSpaceId()) return chosen;
  const auto cut = cutViewports(*liveObject<KxDbBlockTableRecord>(drawing->paperSpaceId()));
  if (cut.empty()) return chosen;
  ObjectSet all(chosen);
  // Two passes, one for each direction: a chosen viewport brings its outline, then a chosen
  // outline brings its viewport.
  for (const auto& [viewport, outline] : cut)
    if (all.contains(viewport)) all.add(outline);
  for (const auto& [viewport, outline] : cut)
    if (all.contains(outline)) all.add(viewport);
  return all.ids();
}

KxDbObjectId newestEntity(const KxDbDatabase& database) {
  const ViewedThrough inWork(database);
  const auto* space = liveObject<KxDbBlockTableRecord>(database.currentSpaceId());
  if (!space) return {};
  const KxArray<KxDbHardOwnerId>& all = ObjectAccess::entities(*space);
  KxDbObjectId newest;
  KxDbHandle highest = 0;
  for (auto id = all.rbegin(); id != all.rend(); ++id) {
    const KxDbHandle handle = id->handle();
    // The highest handle wins, not the place in the order. For 5, 9, 7 the walk from the back
    // takes 7, then 9, and never opens 5.
    const auto* entity = handle > highest ? liveObject<KxDbEntity>(*id) : nullptr;
    if (!entity || !isShown(*entity) || !canBeChosen(*entity)) continue;
    newest = *id;
    highest = handle;
  }
  return newest;
}

Choice& Selection::choice() const { return Host::current().documents.context().choice; }

void Selection::chooseAt(const KxGePoint3d& point, bool hasLeftTable) {
  const KxDbDatabase* database = kxdbHostApplicationServices()->workingDatabase();
  if (!database || !Host::current().variables.integer(L"PICKFIRST")) return;
  const KxDbObjectId id = entityAt(*database, point);
  const auto found =
      withCutViewports(withTheirGroups(id.isNull() ? std::vector<KxDbObjectId>() : std::vector{id}));
  // With PICKADD at 0 a hit replaces the earlier choice, but a miss leaves it alone.
  if (!found.empty() && !Host::current().variables.integer(L"PICKADD")) choice().clear();
  if (!found.empty()) choice().add(found);
  if (found.empty() && !hasLeftTable) Machine::current().user.hasFailed = true;
  kxutPrintf(L"%d found\n", found.size());
}

std::vector<KxDbObjectId> Selection::takeOffered(bool single) {
  // Emptied even when the objects are dropped below, so the next question can't get them.
  std::vector<KxDbObjectId> taken = std::exchange(offered, {});
  // Several objects don't answer a question for one: the offer is dropped whole, not cut down to
  // its first.
  if (single && taken.size() > 1) taken.clear();
  if (!taken.empty()) Host::current().prompts.lastStatus = RTNORM;
  return taken;
}
