/*
 * Gathers the leaders that change while a command runs and later brings each one back to its
 * annotation in a single pass. modified() only queues ids in pendingLeaders.
 * evaluatePendingLeaders() works through a copy of that queue, regenerates the blocks around
 * leaders that lie inside one, and ends with forget(), which empties the queue whether or not
 * anything was evaluated.
 */
#include "maintenance/associativity/leader_watcher.h"

#include "access/host_access.h"
#include "access/object_access.h"
#include "access/working_drawing.h"
#include "kxcore/regeneration.h"
#include "kxdb/database.h"
#include "kxdb/leader.h"

void KstxLeaderWatcherPE::modified(KxDbObject* watching, const KxDbObject* notifying) {
  // isA() asks for the exact class, so a leader of a derived class isn't queued.
  if (!watching || !notifying || !evaluateAtEnd || !commandActive || watching->isA() != KxDbLeader::desc())
    return;
  if (watching->database() != workingDrawing()) return;
  if (!pendingLeaders.contains(watching->objectId())) pendingLeaders.append(watching->objectId());
}

// evaluateAtEnd returns to true, so switching it off lasts only until the next call.
void KstxLeaderWatcherPE::forget() {
  if (!isScriptOrAppCommandActive()) commandActive = false;
  evaluateAtEnd = true;
  pendingLeaders.removeAll();
}

namespace {

// Answers false when the leader can't be changed.
bool leadToAnnotation(KstxLeaderWatcherPE& watcher, KxDbObjectId id) {
  const auto leader = openObjectSafe<KxDbLeader>(id, KxDb::kForWrite);
  if (!leader) return false;
  // The qualified call runs the base class's handling; the override would merely queue the leader.
  if (const auto annotation = openObjectSafe(leader->annotationObjId(), KxDb::kForWrite))
    watcher.KxDbLeaderWatcherPE::modified(leader.get(), annotation.get());
  return true;
}

// Of a leader that lies in neither space of its drawing.
KxDbObjectId blockAround(KxDbObjectId id) {
  const auto leader = openObjectSafe<KxDbLeader>(id, KxDb::kForRead);
  const KxDbDatabase* database = leader ? leader->database() : nullptr;
  if (!database) return {};
  const KxDbObjectId owner = leader->ownerId();
  return owner == database->modelSpaceId() || owner == database->paperSpaceId() ? KxDbObjectId() : owner;
}

}  // namespace

void evaluatePendingLeaders(KstxLeaderWatcherPE& watcher, bool evaluate) {
  const KxArray<KxDbObjectId> leaders = watcher.pendingLeaders;
  const bool isWanted = evaluate && watcher.evaluateAtEnd;
  KxArray<KxDbObjectId> blocks;
  for (int i = leaders.length() - 1; i >= 0 && isWanted; --i) {
    if (!leadToAnnotation(watcher, leaders[i])) continue;
    const KxDbObjectId block = blockAround(leaders[i]);
    if (!block.isNull() && !blocks.contains(block)) blocks.append(block);
  }
  if (!blocks.isEmpty()) kxedPostRegen(blocks);
  watcher.forget();
}
