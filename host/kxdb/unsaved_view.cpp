/*
 * Decides whether the changes since the last save touch nothing but the view. It walks the
 * journal's steps from the saved one to the last one done, builds the earlier state of each
 * changed object anew, gives it the present view and compares the two records. Where a state can't
 * be rebuilt or memory runs out, the answer is false, so doubt counts as a change.
 */
#include "host/kxdb/unsaved_view.h"

#include <memory>
#include <new>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "host/kxdb/id_set.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxdb/viewport_data.h"

namespace {

template <typename Viewport>
void takeCamera(Viewport& earlier, const Viewport& now) {
  KxDbAbstractViewportData::cast(&earlier)->setView(&earlier, &now);
}

// Which paper is in work shows in the names of all.
void takePaperName(ObjectRecord& earlier, const ObjectRecord& now) {
  // The name is the value right behind the marker of the symbol table record's class, so both
  // records must hold that marker.
  const auto nameIn = [](auto& values) {
    return findClass(values.begin(), values.end(), KxDbSymbolTableRecord::desc()) + 1;
  };
  *nameIn(earlier.values) = *nameIn(now.values);
}

// Gives an earlier state of an object what the user sees, and where he is.
void takeView(KxDbObject& earlier, KxDbObject& now) {
  // Only the present object is tested for its class. The earlier one must be of the same class, or
  // the static cast would be wrong; differsInViewOnly creates it so.
  const auto with = [&]<typename Class>(Class* present, auto take) {
    if (present) take(static_cast<Class&>(earlier), *present);
  };
  with(KxDbHeader::cast(&now), [](auto& header, const auto& present) {
    header.setTilemode(present.tilemode());
    header.takeUnnoticed(present);
  });
  with(KxDbLayout::cast(&now),
       [](auto& layout, const auto& present) { layout.setActiveViewport(present.activeViewport()); });
  // Any other record of this table keeps its camera, so a change to a view under another name
  // counts.
  with(KxDbViewportTableRecord::cast(&now), [](auto& record, const auto& present) {
    if (present.getName().compareNoCase(viewportActiveNameStr) == 0) takeCamera(record, present);
  });
  with(KxDbViewport::cast(&now), [](auto& viewport, const auto& present) {
    if (liveObject<KxDbLayout>(present.ownerId())) takeCamera(viewport, present);
  });
}

bool differsInViewOnly(const Journal::Change& change) {
  const ObjectSlot& slot = *findSlot(change.id);
  // An object that isn't live both then and now was made or erased, which is more than a view.
  if (change.other.presence != Presence::Live || slot.presence != Presence::Live) return false;
  if (change.other.members.isEmpty()) return false;
  KxDbObject& now = *slot.object;
  // The view goes into this scratch object, so neither the journal nor the drawing changes.
  const std::unique_ptr<KxDbObject> earlier(static_cast<KxDbObject*>(now.isA()->create()));
  if (change.other.members.writeTo(*earlier) != Kstx::eOk) return false;
  takeView(*earlier, now);
  ObjectRecord before(*earlier);
  const ObjectRecord present(now);
  const KxDbBlockTableRecord* block = KxDbBlockTableRecord::cast(&now);
  if (block && liveObject<KxDbLayout>(block->getLayoutId())) takePaperName(before, present);
  return before == present;
}

}  // namespace

// A session may end for lack of memory. What can't be compared then counts as changed.
bool lacksOnlyView(const KxDbDatabase& drawing) try {
  const Journal& journal = drawing.state().journal;
  const auto saved = journal.doneWhenSaved();
  IdSet seen;
  // Without a saved place the loop isn't entered, and the end returns false.
  for (std::size_t i = saved.value_or(0); saved && i < journal.done(); ++i) {
    const Journal::Step& step = journal.steps()[i];
    if (!step.isolated.empty()) return false;
    // Only the first change after the save holds an object's state as saved. If A, B and A change
    // in turn, A is compared once, by the first of its changes.
    for (const Journal::Change& change : step.changes)
      if (seen.insert(change.id).second && !differsInViewOnly(change)) return false;
  }
  return saved.has_value();
} catch (const std::bad_alloc&) {
  return false;
}
