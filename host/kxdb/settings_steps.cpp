/*
 * Lets settings such as views, the current layout or the UCS stay as they are while older steps
 * are undone or redone around them. changesOnlySettings picks out the steps that hold nothing
 * else. SettingsSince is built from such a step and remembers the touched objects before and after
 * it. allow then tells whether another step can be taken without losing what the settings need,
 * and keepIn rewrites that step so that its states carry the present settings. keepIn updates what
 * is remembered, so the steps have to come to it in the order in which they are taken.
 */
#include "host/kxdb/settings_steps.h"

#include <algorithm>
#include <set>
#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"

namespace {

using Change = Journal::Change;

// Begins with && so that the members chain onto the "true" in the conditions below.
#define KXDB_IS_SAME(Type, name, setter, initial) &&before.name() == now.name()
#define KXDB_TAKE(Type, name, setter, initial) later.setter(now.name());
#define KXDB_TAKE_CHANGED(Type, name, setter, initial) \
  if (!(before.name() == now.name())) later.setter(now.name());

// Gives a later state of an object what was set between two others. A view is one setting: parts of two would
// show what neither did.
void takeSettings(KxDbViewportTableRecord& later, const KxDbViewportTableRecord& before,
                  const KxDbViewportTableRecord& now) {
  // One differing member is enough to take over the whole view. The settings after it are taken
  // one by one, so those that didn't change keep the value of the later state.
  if (!(true KXDB_VIEW_RECORD_MEMBERS(KXDB_IS_SAME, KXDB_NOTHING))) {
    KXDB_VIEW_RECORD_MEMBERS(KXDB_TAKE, KXDB_NOTHING)
  }
  KXDB_VIEWPORT_RECORD_MEMBERS(KXDB_TAKE_CHANGED, KXDB_NOTHING)
}

void takeSettings(KxDbViewport& later, const KxDbViewport& before, const KxDbViewport& now) {
  if (!(true KXDB_VIEWPORT_VIEW(KXDB_IS_SAME))) {
    KXDB_VIEWPORT_VIEW(KXDB_TAKE)
  }
  KXDB_VIEWPORT_SETTINGS(KXDB_TAKE_CHANGED)
}

void takeSettings(KxDbHeader& later, const KxDbHeader& before, const KxDbHeader& now) {
  later.takeChanges(before, now);
}

bool isPaper(const KxDbBlockTableRecord& block) {
  return block.getName().view().starts_with(kKxDbPaperSpace);
}

// The paper in work has a name of its own.
void takeSettings(KxDbBlockTableRecord& later, const KxDbBlockTableRecord& before,
                  const KxDbBlockTableRecord& now) {
  // Of a block just the name counts as a setting, and only if it was paper before and still is.
  // Its contents stay those of the later state.
  if (!isPaper(before) || !isPaper(now)) return;
  const KxDbObjectId table = later.ownerId();
  later.setOwnerId({});  // which knows the name already
  later.setName(now.getName());
  later.setOwnerId(table);
}

#undef KXDB_IS_SAME
#undef KXDB_TAKE
#undef KXDB_TAKE_CHANGED

// Works on two temporary objects, so the one in the drawing isn't touched. The cast holds because
// classOf has compared the exact class.
template <typename Class>
PackedRecord withSettings(const PackedRecord& later, const PackedRecord& before, const KxDbObject& now) {
  Class old, changed;
  before.writeTo(old);
  later.writeTo(changed);
  takeSettings(changed, old, static_cast<const Class&>(now));
  return PackedRecord(changed, later);
}

// The classes that have settings. Another one needs a row here and its own takeSettings.
const struct {
  KxRxClass* (*kind)();
  PackedRecord (*withSettings)(const PackedRecord& later, const PackedRecord& before, const KxDbObject& now);
} kClasses[] = {
    {KxDbHeader::desc, withSettings<KxDbHeader>},
    {KxDbViewportTableRecord::desc, withSettings<KxDbViewportTableRecord>},
    {KxDbViewport::desc, withSettings<KxDbViewport>},
    {KxDbBlockTableRecord::desc, withSettings<KxDbBlockTableRecord>},
};

const auto* classOf(const KxDbObject& object) {
  const auto* found = std::find_if(std::begin(kClasses), std::end(kClasses),
                                   [&](const auto& row) { return object.isA() == row.kind(); });
  return found == std::end(kClasses) ? nullptr : found;
}

// The list of a block holds also what isn't there yet. That can't be seen, but has to come with the steps.
// Undo may also have brought back a list with what was dropped since, and never comes again.
bool differsOnlyInAbsentOnes(const PackedRecord& later, const PackedRecord& now) {
  // IDs that the present record doesn't hold, or that have no slot, become null on both sides.
  // With A and B present, a later list of A, B and C is compared without the ID of C.
  const ObjectRecord present = now.unpacked();
  std::set<KxDbObjectId> ids;
  for (const StoredValue& value : present.values)
    if (const auto* stored = std::get_if<StoredId>(&value); stored && findSlot(stored->id))
      ids.insert(stored->id);
  const auto withThese = [&](ObjectRecord record) {
    record.translate(
        [&](const StoredId& stored) { return ids.contains(stored.id) ? stored.id : KxDbObjectId(); });
    KxDbBlockTableRecord block;
    record.writeTo(block);
    return ObjectRecord(block);
  };
  return withThese(later.unpacked()) == withThese(present);
}

bool isShownViewport(const KxDbObject& object) {
  return object.isA() == KxDbViewportTableRecord::desc() &&
         static_cast<const KxDbViewportTableRecord&>(object).getName().compareNoCase(viewportActiveNameStr) ==
             0;
}

// How model space is divided, and where the user works in it. What has a name is no such setting.
bool isDivision(const Change& change) {
  const KxDbObject& object = *findSlot(change.id)->object;
  if (object.isKindOf(KxDbViewportTable::desc())) return true;
  KxDbViewportTableRecord before;
  // Without earlier members of this class, the present name alone decides. With them, both names
  // have to be that of the shown viewport, so renaming to or from it is no division.
  const bool hasMembers = !change.other.members.isEmpty() && object.isA() == before.isA();
  if (hasMembers) change.other.members.writeTo(before);
  return isShownViewport(object) && (!hasMembers || isShownViewport(before));
}

bool isOwnSetting(const Change& change) {
  const ObjectSlot& slot = *findSlot(change.id);
  const auto* known = classOf(*slot.object);
  if (!known || slot.presence != Presence::Live || change.other.presence != Presence::Live) return false;
  const PackedRecord& before = change.other.members;
  // Puts the settings of now into the earlier state. If that gives exactly the present state,
  // nothing else was changed; one more difference, such as in a block's contents, makes the two
  // unequal.
  return known->withSettings(before, before, *slot.object) == PackedRecord(*slot.object, before);
}

// Lets a change leave the division as it is now. False when nothing of it is left.
bool leavesDivision(Change& change) {
  // Expects a change that isDivision has accepted: what is neither the table nor a shown viewport
  // would be cast wrongly below. Viewports that come or go change the division itself, so nothing
  // of them is kept.
  const ObjectSlot& slot = *findSlot(change.id);
  if (slot.presence != Presence::Live || change.other.presence != Presence::Live ||
      slot.object->isKindOf(KxDbViewportTable::desc()))
    return false;
  const auto& now = static_cast<const KxDbViewportTableRecord&>(*slot.object);
  KxDbViewportTableRecord later;
  change.other.members.writeTo(later);
  // The corners stay as they are now, while the view inside them may still change.
  later.setLowerLeftCorner(now.lowerLeftCorner());
  later.setUpperRightCorner(now.upperRightCorner());
  change.other.members = PackedRecord(later, change.other.members);
  return !(change.other.members == PackedRecord(now, change.other.members));
}

// What is needed must be there, and a current layer be seen.
bool takesAway(const Change& change) {
  if (change.other.presence != Presence::Live) return true;
  KxDbLayerTableRecord layer;
  if (findSlot(change.id)->object->isA() != layer.isA() || change.other.members.isEmpty()) return false;
  change.other.members.writeTo(layer);
  return layer.isFrozen();
}

bool isSetting(const Change& change) { return isOwnSetting(change) || isDivision(change); }

}  // namespace

// A step without changes passes too.
bool changesOnlySettings(const Journal::Step& step) {
  return std::all_of(step.changes.begin(), step.changes.end(), isSetting);
}

SettingsSince::SettingsSince(const Journal::Step& since)
    : isolated_(since.isolated), isUcsSet_(since.ucsBefore.has_value()) {
  const auto isOtherSpace = [](const Change& change) {
    const KxDbObject& object = *findSlot(change.id)->object;
    const auto* header = liveObject<KxDbHeader>(change.id);
    if (!header) return object.isKindOf(KxDbBlockTableRecord::desc());
    KxDbHeader earlier;
    change.other.members.writeTo(earlier);
    return earlier.tilemode() != header->tilemode();
  };
  // Expects a step that changesOnlySettings has accepted, as what isn't an object's own setting is
  // taken for a division.
  for (const Change& change : since.changes) {
    if (!isOwnSetting(change)) {
      isDivisionSet_ = true;
      continue;
    }
    const KxDbObject& now = *findSlot(change.id)->object;
    note(now, change.other.members);
    noteNeeded(change, now);
  }
  // After the loop, because noteLayout builds on the header noted there and replaces it.
  if (std::any_of(since.changes.begin(), since.changes.end(), isOtherSpace))
    noteLayout(*findSlot(since.changes.front().id)->database);
}

bool SettingsSince::allow(const Journal::Step& step) const {
  return std::none_of(step.changes.begin(), step.changes.end(), [&](const Change& change) {
    // Once the division is kept, changes to named viewports are refused, while those to the
    // division pass and are dealt with by keepIn.
    if (isDivisionSet_ && findSlot(change.id)->object->isKindOf(KxDbViewportTableRecord::desc()))
      return !isDivision(change);
    return (needed_.contains(change.id) && takesAway(change)) || goesElsewhere(change);
  });
}

void SettingsSince::keepIn(Journal::Step& step) {
  if (isUcsSet_) step.ucsBefore.reset();
  // What was isolated or shown again since keeps its present state.
  std::erase_if(step.isolated, [this](const auto& each) { return isolated_.contains(each.first); });
  std::erase_if(step.changes, [&](Change& change) {
    if (isDivisionSet_ && isDivision(change) && !leavesDivision(change)) return true;
    const auto before = before_.find(change.id);
    if (before == before_.end() || change.other.members.isEmpty()) return false;
    const KxDbObject& object = *findSlot(change.id)->object;
    PackedRecord& members = change.other.members;
    // The older state gets the settings made since. If it then equals what is remembered, the
    // change has no effect left and is dropped.
    members = classOf(object)->withSettings(members, before->second, object);
    PackedRecord& now = now_[change.id];
    const bool isSame = change.other.presence == Presence::Live && members == now;
    const bool isHidden = !isSame && change.other.presence == Presence::Live &&
                          object.isKindOf(KxDbBlockTableRecord::desc()) &&
                          differsOnlyInAbsentOnes(members, now);
    // Remembered even for a dropped or hidden change, as the next step is compared with the state
    // that this one leads to.
    now = members;
    if (!isHidden) return isSame;
    // One hidden change for each block is enough, the latest.
    std::erase_if(hidden_, [&](const Change& earlier) { return earlier.id == change.id; });
    hidden_.push_back(std::move(change));
    return true;
  });
  // A step with nothing left carries no hidden changes; they wait for the next that has something.
  // There they are added, except for blocks that the step changes itself.
  if (step.isEmpty()) return;
  for (Change& change : std::exchange(hidden_, {}))
    if (std::none_of(step.changes.begin(), step.changes.end(),
                     [&](const Change& other) { return other.id == change.id; }))
      step.changes.push_back(std::move(change));
}

void SettingsSince::note(const KxDbObject& now, const PackedRecord& before) {
  before_.insert_or_assign(now.objectId(), before);
  now_.insert_or_assign(now.objectId(), PackedRecord(now, before));
}

void SettingsSince::noteNeeded(const Change& change, const KxDbObject& now) {
  // Needed are the changed object and whatever it newly refers to. If a header's reference went
  // from A to B, a step that takes B away is refused, while A may go.
  needed_.insert(change.id);
  const std::vector<StoredValue> earlier = change.other.members.unpacked().values;
  for (const StoredValue& value : ObjectRecord(now).values)
    if (const auto* id = std::get_if<StoredId>(&value);
        id && std::find(earlier.begin(), earlier.end(), value) == earlier.end())
      needed_.insert(id->id);
}

// The current layout is one setting, whether paper or the model was left for it.
void SettingsSince::noteLayout(const KxDbDatabase& drawing) {
  isLayoutSet_ = true;
  const KxDbHeader& header = headerOf(drawing);
  KxDbHeader elsewhere;
  const auto earlier = before_.find(header.objectId());
  (earlier == before_.end() ? PackedRecord(header) : earlier->second).writeTo(elsewhere);
  // Made to differ from the present on purpose, as takeChanges gets what changed between the two.
  // Going from one paper layout to another leaves tilemode equal, and an older step could
  // otherwise switch to the model.
  elsewhere.setTilemode(!header.tilemode());
  note(header, PackedRecord(elsewhere));
  const auto* blocks = liveObject<KxDbSymbolTable>(drawing.symbolTableId(KxDbBlockTable::desc()));
  for (const KxDbObjectId& id : blocks->recordIds()) {
    const auto* block = liveObject<KxDbBlockTableRecord>(id);
    if (!isPaper(*block)) continue;
    // All paper blocks are noted, for the names shift between them when another layout becomes
    // current. The same state serves as before and now, since takeSettings takes the name without
    // comparing it.
    note(*block, PackedRecord(*block));
    if (id == drawing.currentSpaceId()) needed_.insert({id, block->getLayoutId()});
  }
}

// To a layout that only these steps bring.
bool SettingsSince::goesElsewhere(const Change& change) const {
  // Blocks noted by noteLayout get their present name in keepIn. One that isn't among them can't,
  // and would take the name of the paper in work.
  if (!isLayoutSet_ || before_.contains(change.id) || change.other.members.isEmpty() ||
      !findSlot(change.id)->object->isKindOf(KxDbBlockTableRecord::desc()))
    return false;
  KxDbBlockTableRecord block;
  change.other.members.writeTo(block);
  return block.getName() == kKxDbPaperSpace;
}
