/*
 * Goes through the changes of the journal step at work, counts for each hatch the outlines erased
 * in it, and prints one message however many hatches are concerned.
 */
#include "host/kxdb/entities/lost_outlines.h"

#include <algorithm>
#include <map>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/hatch.h"

void tellOfLostOutlines(const KxDbDatabase& drawing) {
  const Journal::Step* work = drawing.state().journal.stepAtWork();
  if (!work) return;
  std::map<KxDbObjectId, int> lost;  // outlines of each hatch
  for (const Journal::Change& change : work->changes) {
    const ObjectSlot* slot = findSlot(change.id);
    if (!slot || slot->presence != Presence::Erased || change.other.presence != Presence::Live) continue;
    for (const KxDbObjectId& id : slot->object->persistentReactors())
      if (liveObject<KxDbHatch>(id)) ++lost[id];
  }
  const auto hasFollowed = [](const auto& each) {
    const KxDbHatch& hatch = *liveObject<KxDbHatch>(each.first);
    // Equal numbers mean that all its losses are of this step. With 3 loops and 1 lost now, the
    // user is told; when a second goes later, 2 is not 1 and nothing is said. A hatch without any
    // outline left is passed over too.
    return hatch.lostOutlines() == each.second && each.second < hatch.numLoops();
  };
  if (std::any_of(lost.begin(), lost.end(), hasFollowed))
    kxutPrintf(L"A hatch has lost one of its outlines, and follows the others no longer.\n");
}
