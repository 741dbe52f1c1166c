/*
 * Keeps a snapshot from before each change, and index_ tells how many changes are done. Undo and
 * redo move the index and restore the entry there.
 */
#include "text/editor/undo_stack.h"

#include "text/editor/session.h"

void InplaceUndoStack::push(InplaceUndo action) {
  const bool isMerged =
      action == InplaceUndo::Typing || action == InplaceUndo::Backspace || action == InplaceUndo::Delete;
  // After an undo the index is no longer at the end, so typing then starts a new step.
  if (entries_.size() == index_ && index_ > 0 && isMerged && entries_.back().action == action && !isRunEnded_)
    return;
  isRunEnded_ = false;
  const auto firstDropped = entries_.begin() + static_cast<std::ptrdiff_t>(index_);
  // Kept until the next push, so that takeBack can restore the steps to redo.
  dropped_.assign(std::make_move_iterator(firstDropped), std::make_move_iterator(entries_.end()));
  entries_.erase(firstDropped, entries_.end());
  entries_.push_back({action, session_.takeSnapshot(), {}});
  ++index_;
}

void InplaceUndoStack::pushFurther(InplaceUndo action, std::function<void()> stepsBefore) {
  // Shares the snapshot of the entry before it, so there must be one.
  entries_.push_back({action, entries_.back().before, std::move(stepsBefore)});
  ++index_;
}

void InplaceUndoStack::goBackTo(const Entry& entry) {
  session_.restoreSnapshot(*entry.before);
  if (entry.stepsSince) entry.stepsSince();
}

void InplaceUndoStack::takeBack() {
  entries_.pop_back();
  --index_;
  std::move(dropped_.begin(), dropped_.end(), std::back_inserter(entries_));
  dropped_.clear();
  endRun();  // the mouse has moved the caret all the same
}

bool InplaceUndoStack::undo() {
  if (index_ == 0) return false;
  // Undoing from the newest state saves that state first, or redo couldn't return to it.
  if (index_ == entries_.size()) entries_.push_back({InplaceUndo::Redo, session_.takeSnapshot(), {}});
  goBackTo(entries_[--index_]);
  return true;
}

bool InplaceUndoStack::redo() {
  if (!canRedo()) return false;
  goBackTo(entries_[++index_]);
  return true;
}

bool InplaceUndoStack::restoreLastButOne() {
  if (entries_.size() < 2) return false;
  // The index stays where it is.
  goBackTo(entries_[entries_.size() - 2]);
  return true;
}
