/*
 * Makes, reads and changes selection sets, which callers know by a KxGdsName whose first word is
 * the key in Selection::sets. The kxedSSGet forms collect objects by a method or a shape, or ask
 * for them through askFor; all of them end in handOutFitting, which sifts the objects, and
 * handOut, which stores the rest under a new name. Functions that work on an existing set look it
 * up by that word. A stored set is booked in the ledger until kxedSSFree removes it, so whoever
 * gets a set has to free it.
 */
#include "kxcore/selection_sets.h"

#include <algorithm>
#include <string_view>

#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/reference_edit_task.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/selection_filter.h"
#include "host/kxdb/drawings.h"
#include "host/view/pick_window.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/entity_name.h"
#include "kxdb/services.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kSet = L"selection set";

// Null for an unknown name. The pointer leads into the map and holds until that set is erased.
const ObjectSet* find(const KxGdsName& set) {
  const auto& sets = Host::current().selection.sets;
  const auto found = sets.find(set.words[0]);
  return found == sets.end() ? nullptr : &found->second;
}

std::vector<KxDbObjectId> wholeSpace(const KxDbDatabase& database) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(database.currentSpaceId());
  const KxArray<KxDbObjectId> ids = space->entityIds();
  return {ids.begin(), ids.end()};
}

// How objects are chosen: a method, and options behind colons.
struct SelectionMode {
  // "_X:L" gives the method X and skips locked layers; ":S:L" names no method and sets both
  // options. An option has to be a part of its own, so ":SL" sets neither.
  explicit SelectionMode(const wchar_t* text) {
    const KxArray<KxString> parts = kxutSplitString(text, L':');
    method = text::trim(parts[0].view(), L"_");
    if (method.starts_with(L'-')) method.clear();  // only takes methods away from the user
    for (int i = 1; i < parts.length(); ++i) {
      isSingle = isSingle || parts[i] == L"S";
      skipsLocked = skipsLocked || parts[i] == L"L";
    }
  }
  // Without a method, a point means picking there; only when both are absent is the user asked.
  bool asks(const KxGePoint3d* point) const { return method.empty() && !point; }

  std::wstring method;
  bool isSingle = false;
  bool skipsLocked = false;
};

std::vector<KxDbObjectId> choose(const SelectionMode& mode, const KxDbDatabase& drawing,
                                 const KxGePoint3d* corner, const KxGePoint3d* opposite) {
  const Selection& selection = Host::current().selection;
  // The corner is dereferenced unchecked: with an empty method this may be called only when there
  // is one, which kxedSSGet ensures by asking otherwise.
  if (mode.method.empty()) return {entityAt(drawing, *corner)};
  if (mode.method == L"I") return selection.choice().forCommand();
  if (mode.method == L"P") {
    std::vector<KxDbObjectId> previous = selection.previous;
    // The last choice may have been made in another drawing, whose objects have no place in this
    // one's set.
    std::erase_if(previous, [&](KxDbObjectId id) { return id.database() != &drawing; });
    return previous;
  }
  if (mode.method == L"W" && corner && opposite)
    return PickWindow(*corner, *opposite).entitiesInside(drawing);
  if (mode.method == L"L") return {newestEntity(drawing)};
  std::vector<KxDbObjectId> all = wholeSpace(drawing);
  // Returned before the sifting below, so X also brings objects of the current space that the user
  // couldn't choose himself.
  if (mode.method == L"X") return all;
  std::erase_if(all, [](KxDbObjectId id) { return !canBeChosen(*liveObject<KxDbEntity>(id)); });
  if (mode.method == L"ALL") return all;
  // An unknown method ends here, and so does W without both corners. The empty list becomes
  // RTERROR in handOut.
  return {};
}

int handOut(const std::vector<KxDbObjectId>& chosen, KxGdsName& set) {
  // An empty set is never stored: the caller gets RTERROR and its name stays untouched.
  if (chosen.empty()) return RTERROR;
  auto& sets = Host::current().selection.sets;
  // One above the highest key in use: with 1 and 3 stored, the new set is 4.
  set = Host::current().selection.nextName();
  sets[set.words[0]] = ObjectSet(chosen);
  Machine::current().ledger.take(kSet);
  return RTNORM;
}

int handOutFitting(std::vector<KxDbObjectId> chosen, const SelectionMode& mode, const KxResBuf* filter,
                   KxGdsName& set) {
  // Whether the object can be had comes first, since the later tests dereference it. X is spared
  // the last test, or what choose let through for it would be lost again.
  std::erase_if(chosen, [&](KxDbObjectId id) {
    const auto* entity = liveObject<KxDbEntity>(id);
    return !entity || !fitsFilter(*entity, filter) || (mode.skipsLocked && isOnLockedLayer(*entity)) ||
           (mode.method != L"X" && !canBeChosen(*entity));
  });
  return handOut(chosen, set);
}

void tellOfLocked(const std::vector<KxDbObjectId>& chosen) {
  const auto locked = std::count_if(chosen.begin(), chosen.end(), [](KxDbObjectId id) {
    const auto* entity = liveObject<KxDbEntity>(id);
    return entity && isOnLockedLayer(*entity);
  });
  if (locked > 0) kxutPrintf(L"%d on a locked layer\n", static_cast<int>(locked));
}

// Where nothing fits of what he has chosen already, the user is asked.
int askFor(const SelectionMode& mode, const KxResBuf* filter, const wchar_t* prompt, KxGdsName& set) {
  Selection& selection = Host::current().selection;
  // The offer is spent by this call even if nothing in it fits; the question below then starts
  // without it.
  if (handOutFitting(selection.takeOffered(mode.isSingle), mode, filter, set) == RTNORM) {
    // The set was stored a moment ago, so find can't return null here.
    selection.previous = find(set)->ids();
    kxutPrintf(L"%d found\n", selection.previous.size());
    return RTNORM;
  }
  const auto fits = [&](const KxDbEntity& entity) { return fitsFilter(entity, filter); };
  const auto chosen = selection.ask(mode.isSingle, prompt, fits);
  // The status tells cancelling from choosing nothing, as ask returns an empty list for both.
  const bool isCancelled = Host::current().prompts.lastStatus == RTCAN;
  if (isCancelled) return RTCAN;
  // The question's own test knows only the filter, so objects on locked layers can be picked. They
  // are counted for the user here and then dropped by handOutFitting.
  if (mode.skipsLocked) tellOfLocked(chosen);
  return handOutFitting(chosen, mode, filter, set);
}

// On success the caller holds a new buffer and a new set, both to be freed. On failure a buffer
// place that was given holds null.
int handOut(const std::vector<KxDbObjectId>& chosen, KxResBuf** buffer) {
  if (!buffer) return RTERROR;
  *buffer = nullptr;
  KxGdsName set;
  if (handOut(chosen, set) != RTNORM) return RTERROR;
  *buffer = kxutNewRb(RTPICKS);
  (*buffer)->name = set;
  return RTNORM;
}

}  // namespace

int kxedSSGet(const wchar_t* text, const KxGePoint3d* corner, const KxGePoint3d* opposite,
              const KxResBuf* filter, KxGdsName& set) {
  const SelectionMode mode(text);
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  if (!drawing) return RTERROR;
  // Here the filter guides the question itself; on the other path it only sifts what choose has
  // found.
  if (mode.asks(corner)) return askFor(mode, filter, L"Select objects: ", set);
  return handOutFitting(choose(mode, *drawing, corner, opposite), mode, filter, set);
}

int kxedSSGet(const wchar_t* text, const KxResBuf* corners, KxGdsName& set) {
  const SelectionMode mode(text);
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  // Only the crossing polygon takes a chain of points; any other method is refused before the
  // chain is read.
  if (!drawing || mode.method != L"CP") return RTERROR;
  std::vector<KxGePoint3d> polygon;
  for (; corners; corners = corners->next) polygon.push_back(corners->point);
  // The null filter lets every entity pass, but the locked layer option and the test for what can
  // be chosen still apply.
  return handOutFitting(entitiesAcross(*drawing, polygon), mode, nullptr, set);
}

int kxedSSGet(const wchar_t* text, const wchar_t* prompt, KxGdsName& set, const KxResBuf* filter) {
  // The user is asked even if the text names a method; its options count as usual.
  return askFor(SelectionMode(text), filter, prompt, set);
}

int kxedSSAdd(const KxGdsName* object, const KxGdsName* set, KxGdsName& result) {
  KxDbObjectId id;
  if (!object || kxdbGetObjectId(id, *object) != Kstx::eOk) return RTERROR;
  // Without a set, a new one is made from this single object, and the caller has to free it.
  // Otherwise the result is the name of the set that was given.
  if (!set) return handOut({id}, result);
  const auto found = Host::current().selection.sets.find(set->words[0]);
  if (found == Host::current().selection.sets.end()) return RTERROR;
  found->second.add(id);
  result = *set;
  return RTNORM;
}

int kxedSSLength(const KxGdsName& set, int& length) {
  const auto* objects = find(set);
  // For an unknown set the caller's length is left as it was.
  if (objects) length = static_cast<int>(objects->ids().size());
  return objects ? RTNORM : RTERROR;
}

int kxedSSName(const KxGdsName& set, int index, KxGdsName& object) {
  const auto* objects = find(set);
  // Indices start at 0, so a set of three objects takes 0 to 2.
  if (!objects || index < 0 || static_cast<std::size_t>(index) >= objects->ids().size()) return RTERROR;
  return kxdbGetGdsName(object, objects->ids()[static_cast<std::size_t>(index)]) == Kstx::eOk ? RTNORM
                                                                                              : RTERROR;
}

int kxedSSMemb(const KxGdsName& object, const KxGdsName& set) {
  const auto* objects = find(set);
  KxDbObjectId id;
  // The order matters: the lookup must have succeeded before the set is dereferenced, and the id
  // must be filled in before it is searched for.
  const bool isMember = objects && kxdbGetObjectId(id, object) == Kstx::eOk && objects->contains(id);
  return isMember ? RTNORM : RTERROR;
}

int kxedSSFree(const KxGdsName& set) {
  // A name that is unknown or was freed before stops here, so the ledger entry is given back only
  // once for a set.
  if (!Host::current().selection.sets.erase(set.words[0])) return RTERROR;
  Machine::current().ledger.give(kSet);
  return RTNORM;
}

int kxedSSGetFirst(KxResBuf** gripped, KxResBuf** pickFirst) {
  const Selection& selection = Host::current().selection;
  // Both are handed out before either status is looked at, so one empty list doesn't keep the
  // other from the caller.
  const int grips = handOut(selection.choice().gripped(), gripped),
            picks = handOut(selection.choice().forCommand(), pickFirst);
  return grips == RTNORM || picks == RTNORM ? RTNORM : RTERROR;
}

int kxedSSSetFirst(const KxGdsName* pickFirst, const KxGdsName* gripped) {
  const auto objects = [](const KxGdsName* set) {
    const auto* chosen = set ? find(*set) : nullptr;
    // A null or unknown set counts as an empty list, not as an error.
    return chosen ? chosen->ids() : std::vector<KxDbObjectId>();
  };
  Host::current().selection.choice().set(objects(pickFirst), objects(gripped));
  return RTNORM;
}

int kxedSSDel(const KxGdsName& object, const KxGdsName& set) {
  const auto found = Host::current().selection.sets.find(set.words[0]);
  KxDbObjectId id;
  // RTERROR covers three cases: an unknown set, an object without an id, and one that wasn't in
  // the set.
  const bool isRemoved = found != Host::current().selection.sets.end() &&
                         kxdbGetObjectId(id, object) == Kstx::eOk && found->second.remove(id);
  return isRemoved ? RTNORM : RTERROR;
}
