#include "text/editor/undo_stack.h"

#include "text/editor/session.h"

void InplaceUndoStack::push(InplaceUndo action) {
  const bool isMerged =
      action == InplaceUndo::Typing || action == InplaceUndo::Backspace || action == InplaceUndo::Delete;
  if (entries_.size() == index_ && index_ > 0 && isMerged && entries_.back().action == action) return;
  entries_.resize(index_);
  entries_.push_back({action, session_.takeSnapshot()});
  ++index_;
}

void InplaceUndoStack::takeBack() {
  entries_.pop_back();
  --index_;
}

bool InplaceUndoStack::undo() {
  if (index_ == 0) return false;
  if (index_ == entries_.size()) entries_.push_back({InplaceUndo::Redo, session_.takeSnapshot()});
  session_.restoreSnapshot(*entries_[--index_].before);
  return true;
}

bool InplaceUndoStack::redo() {
  if (!canRedo()) return false;
  session_.restoreSnapshot(*entries_[++index_].before);
  return true;
}

bool InplaceUndoStack::restoreLastButOne() {
  if (entries_.size() < 2) return false;
  session_.restoreSnapshot(*entries_[entries_.size() - 2].before);
  return true;
}
