#include "host/kxdb/journal.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/formula_fields.h"
#include "host/kxdb/notices.h"
#include "kxdb/database.h"

namespace {

constexpr int kUndoOn = 1;
constexpr int kOneStep = 2;

Journal::ObjectState stateOf(const ObjectSlot& slot) {
  return {slot.presence, slot.presence == Presence::Absent ? PackedRecord() : PackedRecord(*slot.object)};
}

bool isAsBefore(const Journal::Change& change) {
  const ObjectSlot& slot = *findSlot(change.id);
  const bool isLive = slot.presence == Presence::Live, wasLive = change.other.presence == Presence::Live;
  return isLive == wasLive && (!isLive || PackedRecord(*slot.object) == change.other.members);
}

}  // namespace

void Journal::beginStep(std::wstring_view label, StepKind kind) {
  if (depth_++ > 0) return;
  closeStep();
  kind_ = kind;
  label_ = label;
  if (kind == StepKind::Joined) joined_ = {label_};
}

void Journal::endStep() {
  if (depth_ == 0 || --depth_ > 0) return;
  closeStep();
  kind_ = StepKind::Own;
  label_.clear();
}

// Before the first change that belongs to it.
void Journal::openStep() {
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
  ++serial_;
  for (const Change& change : steps_.back().changes) findSlot(change.id)->keptInStep = serial_;
}

Journal::Step& Journal::addStep() {
  const auto undone = steps_.begin() + static_cast<std::ptrdiff_t>(done_);
  undone_.assign(std::move_iterator(undone), std::move_iterator(steps_.end()));
  steps_.erase(undone, steps_.end());
  Step& step = steps_.emplace_back();
  step.label = nextLabel_.empty() ? label_ : std::exchange(nextLabel_, {});
  step.group = openGroup_;
  done_ = steps_.size();
  ++serial_;
  return step;
}

// What is left goes back with a single undo.
void Journal::dropAllButLast() {
  undone_.clear();
  steps_.erase(steps_.begin() + static_cast<std::ptrdiff_t>(done_), steps_.end());
  std::erase_if(steps_, [](const Step& step) { return step.mark; });
  auto first = steps_.empty() ? steps_.end() : steps_.end() - 1;
  while (first != steps_.begin() && first->group && (first - 1)->group == first->group) --first;
  steps_.erase(steps_.begin(), first);
  done_ = steps_.size();
}

void Journal::keepStep() {
  undone_.clear();
  if (control_ & kOneStep) dropAllButLast();
}

// An object that is as it was hasn't changed, and a step without changes is none.
void Journal::closeStep() {
  if (!std::exchange(open_, false)) return;
  std::vector<Change>& changes = steps_.back().changes;
  DrawingState& drawing = findSlot(changes.front().id)->database->state();
  std::erase_if(changes, isAsBefore);
  if (!changes.empty()) return keepStep();
  steps_.pop_back();
  done_ = steps_.size();
  if (joined_) joined_->hasChanges = false;
  std::move(undone_.begin(), undone_.end(), std::back_inserter(steps_));
  undone_.clear();
  if (fileHoldsStart_) drawing.dbmod = 0;
}

void Journal::keep(KxDbObjectId id) {
  for (Step& transaction : transactions_) {
    const auto isSame = [&](const Change& change) { return change.id == id; };
    if (!moving_ && std::none_of(transaction.changes.begin(), transaction.changes.end(), isSame))
      transaction.changes.push_back({id, stateOf(*findSlot(id))});
  }
  if (!recording || moving_ || !(control_ & kUndoOn)) return;
  ObjectSlot& slot = *findSlot(id);
  if (!open_) {
    const bool isSaved = slot.database->state().dbmod == 0;
    const bool goesOn = joined_ && joined_->hasChanges && kind_ != StepKind::Own;
    if (!goesOn) fileHoldsStart_ = isSaved;
    openStep();
  }
  if (std::exchange(slot.keptInStep, serial_) == serial_) return;
  steps_.back().changes.push_back({id, stateOf(slot)});
}

int Journal::groupBeside(std::size_t first, std::size_t second) const {
  if (first >= steps_.size() || second >= steps_.size()) return 0;
  const int group = steps_[first].group;
  return group == steps_[second].group && group != openGroup_ ? group : 0;
}

void Journal::undo() {
  if (moving_) return;
  closeStep();
  joined_.reset();
  while (canUndo()) {
    move(steps_[--done_]);
    if (!groupBeside(done_, done_ - 1)) return;
  }
}

void Journal::redo() {
  if (moving_) return;
  joined_.reset();
  while (canRedo()) {
    move(steps_[done_++]);
    if (!groupBeside(done_ - 1, done_)) return;
  }
}

void Journal::move(Step& step) {
  moving_ = true;
  for (Change& change : step.changes) {
    ObjectSlot& slot = *findSlot(change.id);
    ObjectState present = stateOf(slot);
    slot.presence = change.other.presence;
    if (slot.presence != Presence::Absent) change.other.members.writeTo(*slot.object);
    change.other = std::move(present);
    slot.database->state().noteChange(*slot.object);
    forgetFormulas(*slot.object);
  }
  for (const Change& change : step.changes) announceMove(change.id, change.other);
  moving_ = false;
}

void Journal::abortTransaction() {
  if (moving_ || transactions_.empty()) return;
  Step last = std::move(transactions_.back());
  transactions_.pop_back();
  move(last);
}

void Journal::setGroup(bool open) {
  closeStep();
  joined_.reset();
  if (!open) dropBoundaries();
  openGroup_ = open ? ++lastGroup_ : 0;
  if (!open) nextLabel_.clear();
}

void Journal::placeBoundary() {
  if (!(control_ & kUndoOn) || !isGroupOpen()) return;
  closeStep();
  joined_.reset();
  addStep().boundary = true;
  undone_.clear();
}

bool Journal::hasBoundary() const {
  return std::any_of(steps_.begin(), steps_.begin() + static_cast<std::ptrdiff_t>(done_),
                     [](const Step& step) { return step.boundary; });
}

// What a command has taken back by itself doesn't come back when the whole command is redone.
void Journal::undoToBoundary() {
  if (moving_ || !hasBoundary()) return;
  closeStep();
  joined_.reset();
  bool isThere = false;
  while (!isThere) {
    move(steps_[--done_]);
    isThere = steps_[done_].boundary;
  }
  steps_.erase(steps_.begin() + static_cast<std::ptrdiff_t>(done_), steps_.end());
}

void Journal::dropBoundaries() {
  for (std::size_t i = steps_.size(); i-- > 0;) {
    if (!steps_[i].boundary) continue;
    steps_.erase(steps_.begin() + static_cast<std::ptrdiff_t>(i));
    if (i < done_) --done_;
  }
}

void Journal::placeMark() {
  if (!(control_ & kUndoOn) || (control_ & kOneStep)) return;
  closeStep();
  joined_.reset();
  addStep().mark = true;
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
  while (canUndo()) {
    move(steps_[--done_]);
    if (steps_[done_].mark) return;
  }
}

void Journal::discard() {
  joined_.reset();
  steps_.clear();
  undone_.clear();
  done_ = 0;
  open_ = false;
}

void Journal::setControl(int control) {
  control_ = control;
  if (!(control & kUndoOn)) discard();
  if (control & kOneStep) dropAllButLast();
}
