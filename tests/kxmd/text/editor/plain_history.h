#pragma once

#include <utility>
#include <vector>

enum class PlainAction { Redo, Typing, Backspace, Delete, Other };

// The states of a plain text before each step. The same keys after each other are one, until the caret is
// moved.
template <typename State>
class PlainHistory {
 public:
  void push(PlainAction action, const State& now) {
    if (steps_.size() == done_ && done_ > 0 && action != PlainAction::Other && !isRunEnded_ &&
        steps_.back().first == action)
      return;
    isRunEnded_ = false;
    steps_.resize(done_++);
    steps_.push_back({action, now});
  }
  // The caret has been moved.
  void endRun() { isRunEnded_ = true; }
  void undo(State& now) {
    if (done_ == 0) return;
    if (done_ == steps_.size()) steps_.push_back({PlainAction::Redo, now});
    now = steps_[--done_].second;
  }
  bool canRedo() const { return done_ + 1 < steps_.size(); }
  void redo(State& now) {
    if (canRedo()) now = steps_[++done_].second;
  }

 private:
  std::vector<std::pair<PlainAction, State>> steps_;
  std::size_t done_ = 0;
  bool isRunEnded_ = false;
};
