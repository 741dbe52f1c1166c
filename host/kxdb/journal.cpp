/*
 * Keeps the undo history as one list, of which the drawing shows the first done_ steps and can
 * redo the others. Callers report an object before they change it; the first report opens a step,
 * and closing it throws out what ended as it began. A step left empty is removed and the redoable
 * ones return. Undo, redo and aborted transactions all go through move, which swaps kept states
 * with present ones and records nothing meanwhile. State numbers tell whether the drawing is back
 * to what was saved.
 */
#include "host/kxdb/journal.h"

#include <algorithm>
#include <iterator>
#include <memory>
#include <new>
#include <set>
#include <utility>

#include "host/kxcore/undo_grouping.h"
#include "host/kxdb/absent_objects.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/gone_objects.h"
#include "host/kxdb/header.h"
#include "host/kxdb/notices.h"
#include "host/kxdb/settings_steps.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"

namespace {

constexpr int kUndoOn = 1;
constexpr int kOneStep = 2;

Journal::ObjectState stateLike(const PackedRecord& earlier, const ObjectSlot& slot) {
  return {slot.presence,
          slot.presence == Presence::Absent ? PackedRecord() : PackedRecord(*slot.object, earlier)};
}

// What can't be compared counts as changed.
bool hasSameMembers(const Journal::Change& change) {
  try {
    return PackedRecord(*findSlot(change.id)->object, change.other.members) == change.other.members;
  } catch (const std::bad_alloc&) {
    return false;
  }
}

bool isAsBefore(const Journal::Change& change) {
  const bool isLive = findSlot(change.id)->presence == Presence::Live,
             wasLive = change.other.presence == Presence::Live;
  // Erased and Absent both count as not live. An object added and erased within one step therefore
  // compares as unchanged, without a look at its members.
  return isLive == wasLive && (!isLive || hasSameMembers(change));
}

bool isNew(const Journal::Change& change) { return change.other.presence == Presence::Absent; }

// Whether an object has only lost or got references to what has come since that handle, and gone.
bool isAsBeforeBut(const Journal::Change& change, KxDbHandle first) {
  const ObjectSlot& slot = *findSlot(change.id);
  if (isAsBefore(change)) return true;
  if (slot.presence != Presence::Live || change.other.presence != Presence::Live) return false;
  ObjectRecord members(*slot.object);
  // Works on a copy: references to gone objects from that handle on become null, and the result
  // goes through a fresh object of the same class so that it packs like the kept record. If
  // creating or writing fails, the object counts as changed.
  members.translate([&](const StoredId& reference) {
    return reference.id.handle() >= first && isGone(reference.id) ? KxDbObjectId() : reference.id;
  });
  const std::unique_ptr<KxDbObject> plain(static_cast<KxDbObject*>(slot.object->isA()->create()));
  return plain && members.writeTo(*plain) == Kstx::eOk && PackedRecord(*plain) == change.other.members;
}

// Whether all that has come is gone again, as when a command was given up, and nothing else has changed.
bool areAllGoneAgain(const std::vector<Journal::Change>& changes) {
  const bool hasGone = std::any_of(changes.begin(), changes.end(), [](const Journal::Change& change) {
    return isNew(change) && findSlot(change.id)->presence == Presence::Erased;
  });
  if (!hasGone) return false;
  // Finds one for certain, as hasGone is true here. Its handle divides old from new, so a
  // reference to a gone object with a lower handle still counts as a difference.
  const KxDbHandle first = std::find_if(changes.begin(), changes.end(), isNew)->id.handle();
  return std::all_of(changes.begin(), changes.end(), [&](const Journal::Change& change) {
    return isNew(change) ? isGone(change.id) : isAsBeforeBut(change, first);
  });
}

// Without memory it stays a change.
void takeBackWhatIsGoneAgain(const std::vector<Journal::Change>& changes) noexcept try {
  if (!areAllGoneAgain(changes)) return;
  for (const Journal::Change& change : changes) {
    ObjectSlot& slot = *findSlot(change.id);
    // Goes straight to the object, without keep, because the step already holds the state that is
    // being restored. New objects become Absent below, which lets closeStep note them as lost.
    if (!isNew(change) && !hasSameMembers(change)) change.other.members.writeTo(*slot.object);
    slot.presence = change.other.presence;
  }
} catch (const std::bad_alloc&) {
}

// An object that was only erased, or brought back, still has its members.
void dropSameMembers(Journal::Change& change) {
  // With an empty record, move swaps the presence alone. Erasing an object thus costs no copy of
  // its members.
  if (findSlot(change.id)->presence != change.other.presence && !change.other.members.isEmpty() &&
      hasSameMembers(change))
    change.other.members = {};
}

// Before they change after all.
void keepSameMembers(Journal::Change& change) {
  // An empty record means the members that the object has now, which stops being true with its
  // next change. For an Absent object the empty record is the real state and stays.
  if (change.other.presence != Presence::Absent && change.other.members.isEmpty())
    change.other.members = PackedRecord(*findSlot(change.id)->object);
}

bool areOfOneGroup(const Journal::Step& one, const Journal::Step& other) {
  return !one.groups.empty() && !other.groups.empty() && one.groups.front() == other.groups.front();
}

// Zooms of one view that follow each other, where the user wants them to go back together.
bool areOneZoom(const Journal::Step& one, const Journal::Step& other) {
  if (one.zoomRow == 0 || one.zoomRow != other.zoomRow || one.groups != other.groups) return false;
  if (one.changes.empty() || other.changes.empty() || !(undoGrouping() & kGroupsZooms)) return false;
  return one.changes.front().id == other.changes.front().id;
}

// Sets a switch for as long as it lives.
class While {
 public:
  // Remembers the earlier value, so that a nested one doesn't switch the condition off while the
  // outer one still needs it.
  explicit While(bool& condition) : condition_(condition), before_(std::exchange(condition, true)) {}
  ~While() { condition_ = before_; }
  While(const While&) = delete;
  While& operator=(const While&) = delete;

 private:
  bool& condition_;
  const bool before_;
};

}  // namespace

void Journal::beginStep(std::wstring_view label, StepKind kind) {
  if (depth_ == 0) {
    // Changes made outside of any pair get their own step before the new label and kind apply.
    closeStep();
    kind_ = kind;
    label_ = label;
    // Counts up even if the command changes nothing later. Two zooms in a row both get row 1; with
    // another command between them the second gets row 2, and they go back separately.
    if (!isZoom(label)) ++zoomRow_;
    takesMoreBack_ = false;
    if (kind == StepKind::Joined) joined_ = {label_};
  }
  ++depth_;
}

void Journal::endStep() {
  // The depth is 0 before closeStep runs, which is what allows it to take back objects that have
  // come and gone.
  if (depth_ == 0 || --depth_ > 0) return;
  closeStep();
  if (control_ & kOneStep) dropAllButLast();  // of what was redone
  kind_ = StepKind::Own;
  label_.clear();
}

Journal::ObjectState Journal::stateOf(KxDbObjectId id) {
  const auto before = largeOnes_.find(id);
  ObjectState state = stateLike(before == largeOnes_.end() ? PackedRecord() : before->second, *findSlot(id));
  if (state.members.isLarge()) largeOnes_[id] = state.members;
  return state;
}

// Before the first change that belongs to it.
void Journal::openStep() {
  // A step of its own ends the joining, so that a later Joining step can't go on with one that
  // lies before it.
  if (kind_ == StepKind::Own) joined_.reset();
  if (kind_ == StepKind::Joining && joined_) label_ = joined_->label;
  if (joined_ && joined_->hasChanges)
    reopenLast();
  else
    addStep();
  if (joined_) joined_->hasChanges = true;
  open_ = true;
}

void Journal::reopenLast() {
  // With the redoable steps out of the way, the joined step is the last one. Undo and redo reset
  // joined_, so it can't be among those set aside.
  setUndoneAside();
  ++serial_;
  // The drawing will differ from what this step led to so far. If state 5 was saved, the continued
  // step must not pass for 5.
  steps_.back().state = ++lastState_;
  for (Change& change : steps_.back().changes) {
    keepSameMembers(change);
    // Marks what the step already holds, so that keep doesn't replace its first state with a later
    // one.
    findSlot(change.id)->keptInStep = serial_;
  }
}

Journal::Step& Journal::addStep() {
  const While growing(isGrowing_);
  // The number has to be read before the new step counts as done, since state() looks at the last
  // done step.
  if (dbmod_ == 0) saved_ = state();
  setUndoneAside();
  Step& step = steps_.emplace_back();
  step.state = ++lastState_;
  step.label = nextLabel_.empty() ? label_ : std::exchange(nextLabel_, {});
  step.groups = openGroups_;
  step.zoomRow = isZoom(step.label) ? zoomRow_ : 0;
  done_ = steps_.size();
  ++serial_;
  return step;
}

void Journal::setUndoneAside() {
  const auto undone = steps_.begin() + static_cast<std::ptrdiff_t>(done_);
  // Replaces what was set aside earlier. With 5 steps of which 3 are done, the last 2 go here.
  undone_.assign(std::move_iterator(undone), std::move_iterator(steps_.end()));
  steps_.erase(undone, steps_.end());
}

// After a step that changed settings at the most. What of the others only set the same ones has nothing to
// do.
void Journal::returnUndone() {
  const While growing(isGrowing_);
  // Behind a step without object changes, such as a mark, the returned steps keep their state
  // numbers. Otherwise they lead to a drawing with other settings and get new ones: after state 7
  // they become 8, 9 and so on, while a mark repeats the number before it.
  const bool isMark = steps_.back().changes.empty();
  SettingsSince settings(steps_.back());
  unsigned after = state();
  auto step = undone_.begin();
  for (; step != undone_.end() && settings.allow(*step); ++step) {
    const bool hadChanges = !step->isEmpty();
    settings.keepIn(*step);
    if (hadChanges && step->isEmpty()) {
      // A step that has become empty is left out, but its stop for redo passes to the one before
      // it, if that has been returned too.
      if (steps_.size() > done_) steps_.back().wentFirst |= step->wentFirst;
      continue;
    }
    if (!step->mark) after = isMark ? step->state : ++lastState_;
    step->state = after;
    steps_.push_back(std::move(*step));
  }
  undone_.erase(undone_.begin(), step);
}

void Journal::noteLost(KxDbObjectId id) noexcept {
  const ObjectSlot* slot = findSlot(id);
  if (!slot || slot->presence != Presence::Absent) return;
  try {
    lost_.push_back(id);
  } catch (const std::bad_alloc&) {  // then it stays
  }
}

// From now on nothing can be redone.
void Journal::dropUndone() {
  // setUndoneAside overwrites undone_, so what is already there has to be checked for lost objects
  // first.
  dropAside();
  setUndoneAside();
  dropAside();
}

// What a step that can still be redone brings back isn't lost.
void Journal::dropAside() {
  const While growing(isGrowing_);
  try {
    // Complete before anything is noted as lost. If memory runs out here, objects stay longer than
    // needed, but none goes that a step still wants.
    std::set<KxDbObjectId> staying;
    if (!undone_.empty())
      for (auto step = steps_.begin() + static_cast<std::ptrdiff_t>(done_); step != steps_.end(); ++step)
        for (const Change& change : step->changes) staying.insert(change.id);
    for (const Step& step : undone_)
      for (const Change& change : step.changes)
        if (!staying.contains(change.id)) noteLost(change.id);
  } catch (const std::bad_alloc&) {  // then all stay
  }
  undone_.clear();
}

void Journal::discardLost() noexcept {
  // Open transactions hold changes of these objects too, and move looks up their slots, so they
  // have to wait.
  if (lost_.empty() || moving_ || !transactions_.empty()) return;
  for (const KxDbObjectId id : lost_) largeOnes_.erase(id);
  try {
    discardAbsent(lost_);
    lost_.clear();
  } catch (const std::bad_alloc&) {  // they go with the next ones
  }
}

// What is left goes back with a single undo.
void Journal::dropAllButLast() {
  const auto at = [this](std::size_t step) { return steps_.begin() + static_cast<std::ptrdiff_t>(step); };
  // Takes A, a mark and B as done, and C as redoable: done_ is 3 and count 2, and erasing from 2
  // to 3 leaves A, B, C. Then first is 1, the state after A becomes firstState_, A goes, and done_
  // ends as 1 with C still redoable.
  const auto staying = std::remove_if(at(0), at(done_), [](const Step& step) { return step.mark; });
  const std::size_t count = static_cast<std::size_t>(staying - at(0));
  steps_.erase(staying, at(std::exchange(done_, count)));
  std::size_t first = count > 0 ? count - 1 : 0;
  while (first > 0 && areOfOneGroup(steps_[first], steps_[first - 1])) --first;
  if (first > 0) firstState_ = steps_[first - 1].state;
  steps_.erase(at(0), at(first));
  done_ -= first;
}

bool Journal::dropOldest() {
  if (isGrowing_ || done_ == 0) return false;
  // Counts the steps that share the outermost group of the oldest. With two such steps and a third
  // one done, end is 2 and done_ falls from 3 to 1. If they reach up to done_, nothing is dropped.
  std::size_t end = 1;
  while (end < done_ && areOfOneGroup(steps_[end], steps_[0])) ++end;
  if (end == done_) return false;
  // The state after the last dropped step is now where the history starts, so doneWhenSaved can
  // still find it.
  firstState_ = steps_[end - 1].state;
  steps_.erase(steps_.begin(), steps_.begin() + static_cast<std::ptrdiff_t>(end));
  done_ -= end;
  return true;
}

void Journal::keepStep() {
  // Has to come first, because dropAside clears what hasn't been returned by then.
  if (changesOnlySettings(steps_.back())) returnUndone();
  dropAside();
  if (control_ & kOneStep) dropAllButLast();
  discardLost();
}

// An object that is as it was hasn't changed, and a step without changes is none. Guards call this when
// memory has run out.
void Journal::closeStep() noexcept {
  const bool isHeld = std::exchange(isHeld_, false);
  if (!std::exchange(open_, false)) return;
  std::vector<Change>& changes = steps_.back().changes;
  // Inside an outer command or a transaction the objects may still be needed, so this waits until
  // the outermost end.
  if (depth_ == 0 && transactions_.empty()) takeBackWhatIsGoneAgain(changes);
  std::erase_if(changes, [this](const Change& change) {
    const bool isSame = isAsBefore(change);
    if (isSame) noteLost(change.id);
    return isSame;
  });
  std::for_each(changes.begin(), changes.end(), dropSameMembers);
  forgetReturned();
  if (steps_.back().ucsBefore == earlierUcs_) steps_.back().ucsBefore.reset();
  std::erase_if(steps_.back().isolated, [](const auto& before) {
    const ObjectSlot& slot = *findSlot(before.first);
    return slot.presence == Presence::Absent || slot.isolated == before.second;
  });
  // Only object changes and isolation count here; a step that has nothing but an earlier list of
  // erased objects or coordinate systems is empty. A held step stays all the same.
  if (!steps_.back().isEmpty() || isHeld) return keepStep();
  const While growing(isGrowing_);
  steps_.pop_back();
  done_ = steps_.size();
  if (joined_) joined_->hasChanges = false;
  try {
    std::move(undone_.begin(), undone_.end(), std::back_inserter(steps_));
  } catch (const std::bad_alloc&) {
    // Cuts off the part that was put back, so that no incomplete row of redoable steps remains.
    steps_.resize(done_);
  }
  undone_.clear();
  showWhetherSaved();
  discardLost();
}

// A command that has brought back what it erased has erased nothing.
void Journal::forgetReturned() noexcept {
  Step& step = steps_.back();
  const auto isErased = [](KxDbObjectId id) {
    const ObjectSlot* slot = findSlot(id);
    return slot && slot->presence == Presence::Erased;
  };
  // As long as one of the objects is still erased, the new list stands. Otherwise the list from
  // before the step comes back.
  if (!step.erasedBefore || std::any_of(lastErased_.begin(), lastErased_.end(), isErased)) return;
  lastErased_.swap(*step.erasedBefore);
  step.erasedBefore.reset();
}

std::optional<std::size_t> Journal::doneWhenSaved() const {
  // With states 4, 5 and 6 done and 5 saved, the walk stops at 2. Reaching 0 counts only if the
  // history itself starts with the saved state; without a saved state nothing matches.
  std::size_t done = done_;
  while (done > 0 && steps_[done - 1].state != saved_) --done;
  return done > 0 || firstState_ == saved_ ? std::optional(done) : std::nullopt;
}

void Journal::showWhetherSaved() {
  // Only clears the number. A state that differs leaves dbmod_ as it is.
  if (saved_ == state()) dbmod_ = 0;
}

void Journal::keep(KxDbObjectId id) {
  // Open transactions get their own first state of the object, apart from the step, so each can be
  // aborted whether or not there is a history.
  for (Transaction& transaction : transactions_)
    if (!moving_ && transaction.kept.insert(id).second) transaction.changes.push_back({id, stateOf(id)});
  if (moving_) return;
  // A change without a step leaves no way back to the saved state.
  if (!keepsSteps()) return saved_.reset();
  ObjectSlot& slot = *findSlot(id);
  if (open_ && slot.keptInStep == serial_) return;
  // Made before the step is opened, so that no empty step is left open if packing fails.
  Change change{id, stateOf(id)};
  if (!open_) openStep();
  if (slot.keptInStep == serial_) return;  // since before the step went on
  steps_.back().changes.push_back(std::move(change));
  slot.keptInStep = serial_;
}

void Journal::keepIsolation(KxDbObjectId id) {
  const bool isHidden = findSlot(id)->isolated;
  // emplace leaves an existing entry alone, so the flag from before the first change stays,
  // however often it is switched.
  for (Step& transaction : transactions_)
    if (!moving_) transaction.isolated.emplace(id, isHidden);
  if (moving_ || !keepsSteps()) return;
  if (!open_) openStep();
  steps_.back().isolated.emplace(id, isHidden);
}

void Journal::noteErased(KxDbObjectId id, bool isFirst) {
  const auto keepEarlier = [this](Step& step) {
    // Only the first erasure in a step gets to store the list, before it is cleared or added to
    // below.
    if (!step.erasedBefore) step.erasedBefore = lastErased_;
  };
  if (!moving_) std::for_each(transactions_.begin(), transactions_.end(), keepEarlier);
  if (!moving_ && keepsSteps()) {
    if (!open_) openStep();
    keepEarlier(steps_.back());
  }
  if (isFirst) lastErased_.clear();
  lastErased_.push_back(id);
}

// Each step that changes the list keeps it, so it has an end.
void Journal::setEarlierUcs(std::vector<UserAxes> earlier) {
  constexpr std::size_t kMost = 50;
  // Takes off one entry, the oldest: 51 become 50.
  if (earlier.size() > kMost) earlier.erase(earlier.begin());
  const auto keepPresent = [this](Step& step) {
    if (!step.ucsBefore) step.ucsBefore = earlierUcs_;
  };
  if (!moving_) std::for_each(transactions_.begin(), transactions_.end(), keepPresent);
  // Opens no step by itself, unlike the other notes. Without an open step, only transactions keep
  // the earlier list.
  if (!moving_ && open_) keepPresent(steps_.back());
  earlierUcs_ = std::move(earlier);
}

// It changes nothing.
Journal::Step& Journal::addMark() {
  const unsigned before = state();
  Step& step = addStep();
  // The same number before and after, so that a mark in a saved drawing doesn't make it look
  // changed.
  step.state = before;
  return step;
}

// What is in a group that is still open goes step by step.
bool Journal::goTogether(std::size_t first, std::size_t second) const {
  // Also catches undo at the start of the list, where done_ - 1 wraps round to the largest value.
  if (first >= steps_.size() || second >= steps_.size()) return false;
  if (areOneZoom(steps_[first], steps_[second])) return true;
  const std::vector<int>&one = steps_[first].groups, &other = steps_[second].groups;
  // Groups 1, 2 and 1, 3 have 1 in common. While group 1 is open such steps go one by one; after
  // it has ended they go together.
  const auto common = std::mismatch(one.begin(), one.end(), other.begin(), other.end()).first;
  return common != one.begin() &&
         std::find(openGroups_.begin(), openGroups_.end(), *(common - 1)) == openGroups_.end();
}

void Journal::takeBack() {
  Step& step = steps_[--done_];
  // True for the first step that a command takes back, false for the further ones. As that is the
  // latest of them, redo stops when it gets there again.
  step.wentFirst = !std::exchange(takesMoreBack_, true);
  move(step);
}

void Journal::undo() {
  if (moving_) return;
  closeStep();
  joined_.reset();
  // Several calls within one command count as one taking back; outside of a command each call
  // starts anew.
  takesMoreBack_ = takesMoreBack_ && depth_ > 0;
  while (canUndo()) {
    takeBack();
    if (!goTogether(done_, done_ - 1)) break;
  }
  showWhetherSaved();
}

void Journal::redo() {
  if (moving_) return;
  joined_.reset();
  // No step needs closing first: opening one moves the redoable steps out of the list, so this
  // loop doesn't run then.
  while (canRedo()) {
    move(steps_[done_++]);
    // What was taken back before the rest of its group stays so.
    if (steps_[done_ - 1].wentFirst || !goTogether(done_ - 1, done_)) break;
  }
  showWhetherSaved();
}

void Journal::move(Step& step) {
  const While moving(moving_);
  for (Change& change : step.changes) {
    ObjectSlot& slot = *findSlot(change.id);
    const bool hasMembers = !change.other.members.isEmpty();
    // Has to be taken before the object gets its other members. Without kept members only the
    // presence is noted.
    ObjectState present = hasMembers ? stateLike(change.other.members, slot) : ObjectState{slot.presence, {}};
    slot.database->state().filledHatches.forgetFollowersOf(*slot.object);
    slot.presence = change.other.presence;
    if (hasMembers) change.other.members.writeTo(*slot.object);
    if (auto* header = KxDbHeader::cast(slot.object.get()); header && hasMembers) {
      KxDbHeader before;
      // The header is given a copy of how it was, built from the present state before that moves
      // into the step below.
      present.members.writeTo(before);
      header->takeUnnoticed(before);
    }
    change.other = std::move(present);
    slot.database->state().noteChange(*slot.object);
    slot.database->state().results.noteChange(*slot.object);
  }
  for (auto& [id, isHidden] : step.isolated) {
    ObjectSlot& slot = *findSlot(id);
    std::swap(slot.isolated, isHidden);
    slot.database->state().noteChange(*slot.object);
  }
  if (step.erasedBefore) step.erasedBefore->swap(lastErased_);
  if (step.ucsBefore) step.ucsBefore->swap(earlierUcs_);
  // Waits until all objects and lists are in place, so that whoever hears of it doesn't meet a
  // drawing that is half moved. The changes now hold the states from before the move.
  for (const Change& change : step.changes) announceMove(change.id, change.other);
  for (const auto& [id, isHidden] : step.isolated)
    if (findSlot(id)->presence == Presence::Live)
      announceMove(id, {.presence = Presence::Live, .members = {}});
}

void Journal::abortTransaction() {
  if (moving_ || transactions_.empty()) return;
  Transaction last = std::move(transactions_.back());
  transactions_.pop_back();
  // The transaction is off the list already and is thrown away afterwards, so this can't be
  // redone. The step at work keeps its own first states, and closeStep drops what is as before.
  move(last);
}

void Journal::takeBackWork() {
  const Step* work = stepAtWork();
  if (!work) return;
  Step earlier;
  for (const Change& change : work->changes) {
    const auto* added = change.other.presence == Presence::Live ? nullptr : liveObject<KxDbEntity>(change.id);
    if (change.other.presence == Presence::Live || (added && added->visibility() == KxDb::kInvisible))
      earlier.changes.push_back(change);
  }
  // Stores the present states in the transaction, so that aborting it brings the work back. The
  // move uses copies, which leaves the step at work with its first states.
  for (const Change& change : earlier.changes) keep(change.id);
  move(earlier);
}

void Journal::dropWork() {
  const Step* work = stepAtWork();
  if (!work || moving_) return;
  Step earlier = *work;
  // The copy takes the drawing back while the step stays open. Without the hold, closeStep finds
  // it empty and removes it.
  isHeld_ = false;
  move(earlier);
}

bool Journal::keepsSteps() const { return recording && (control_ & kUndoOn); }

void Journal::setGroup(bool open) {
  closeStep();
  joined_.reset();
  if (open) return openGroups_.push_back(++lastGroup_);
  nextLabel_.clear();
  if (!isGroupOpen()) return;
  // Has to precede the removal of the group, because a boundary is recognised by having the same
  // groups as are open now.
  dropBoundaries();
  openGroups_.pop_back();
}

void Journal::placeBoundary() {
  if (!(control_ & kUndoOn) || !isGroupOpen()) return;
  closeStep();
  joined_.reset();
  addMark().boundary = true;
  // A boundary changes nothing, so steps that could be redone before it can be redone after it.
  returnUndone();
}

bool Journal::hasBoundary() const {
  return std::any_of(steps_.begin(), steps_.begin() + static_cast<std::ptrdiff_t>(done_),
                     [this](const Step& step) { return isOwnBoundary(step); });
}

// What a command has taken back by itself doesn't come back when the whole command is redone.
void Journal::undoToBoundary() {
  if (moving_ || !hasBoundary()) return;
  closeStep();
  joined_.reset();
  if (isOwnBoundary(steps_[done_ - 1])) {  // nothing was done since
    steps_.erase(steps_.begin() + static_cast<std::ptrdiff_t>(--done_));
    return;
  }
  // The boundary found above ends the loop. With 5 done and the boundary at index 2, steps 4, 3
  // and 2 go back and done_ is 2.
  do move(steps_[--done_]);
  while (!isOwnBoundary(steps_[done_]));
  dropUndone();
  showWhetherSaved();
}

void Journal::dropBoundaries() {
  // Runs from the end, so that erasing a step doesn't shift those still to be looked at.
  for (std::size_t i = steps_.size(); i-- > 0;) {
    if (!isOwnBoundary(steps_[i])) continue;
    steps_.erase(steps_.begin() + static_cast<std::ptrdiff_t>(i));
    if (i < done_) --done_;
  }
}

void Journal::placeMark() {
  if (!(control_ & kUndoOn) || (control_ & kOneStep)) return;
  closeStep();
  joined_.reset();
  addMark().mark = true;
  keepStep();
}

bool Journal::hasMark() const {
  return std::any_of(steps_.begin(), steps_.begin() + static_cast<std::ptrdiff_t>(done_),
                     [](const Step& step) { return step.mark; });
}

void Journal::undoToMark() {
  if (moving_) return;
  closeStep();
  joined_.reset();
  takesMoreBack_ = takesMoreBack_ && depth_ > 0;
  while (canUndo()) {
    takeBack();
    // takeBack has lowered done_, so this is the step just taken back. The mark goes back as well
    // and can be redone.
    if (steps_[done_].mark) break;
  }
  showWhetherSaved();
}

void Journal::discard() {
  // Read while the steps are still there. The drawing keeps its number, so a saved state that is
  // the present one is still recognised.
  firstState_ = state();
  largeOnes_.clear();
  joined_.reset();
  // Before the list is cleared, so that objects which only redoable steps would bring back are
  // noted as lost.
  dropUndone();
  steps_.clear();
  done_ = 0;
  open_ = false;
  discardLost();
}

int Journal::control() const { return control_ | undoGrouping(); }

void Journal::setControl(int control) {
  // The grouping bits are left out, as control() adds them from the setting that all drawings
  // share.
  control_ = control & ~(kGroupsZooms | kGroupsLayers);
  if (!(control & kUndoOn)) discard();
  if (control & kOneStep) dropAllButLast();
}
