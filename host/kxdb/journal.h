#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "host/kxdb/drawings.h"
#include "host/kxdb/id_set.h"
#include "host/kxdb/packed_record.h"
#include "host/kxdb/user_axes.h"

// The undo history of a drawing. A step holds the state that each object had before its first change in that
// step; undoing swaps these states with the present ones, so that the same step can then be redone.
class Journal {
 public:
  // Tells by the number whether the drawing is as its file has it.
  explicit Journal(int& dbmod) : dbmod_(dbmod) {}

  struct ObjectState {
    Presence presence = Presence::Absent;
    PackedRecord members;  // none where the object has the same ones still
  };
  struct Change {
    KxDbObjectId id;
    ObjectState other;
  };
  struct Step {
    std::wstring label;
    std::vector<int> groups;  // each inside the one before it; steps of one go together once it has ended
    bool mark = false;
    bool boundary = false;   // of what one part of a group does; gone when the group ends
    unsigned state = 0;      // a number for how the drawing is after it
    bool wentFirst = false;  // of those that a command has taken back together
    int zoomRow = 0;         // the same for zooms and pans that follow each other; 0 for other steps
    std::vector<Change> changes;
    std::map<KxDbObjectId, bool> isolated;  // which objects were hidden for this session, or not, before it
    // What was erased last before it, when it has erased something itself.
    std::optional<std::vector<KxDbObjectId>> erasedBefore;
    // The earlier coordinate systems as they were before it, when it has changed them.
    std::optional<std::vector<UserAxes>> ucsBefore;

    bool isEmpty() const { return changes.empty() && isolated.empty(); }
  };

  enum class StepKind {
    Own,
    Joined,  // later ones may join it
    Joining  // goes on with the last joined one, also when that held nothing, unless there was a change since
  };

  // Changes between the two make one step; pairs inside others have no effect. Changes outside of any pair
  // make a step without a label.
  void beginStep(std::wstring_view label, StepKind kind = StepKind::Own);
  void endStep();
  bool isInStep() const { return depth_ > 0; }
  bool isInOutermost() const { return depth_ == 1; }
  // Whether something has changed that the next changes go back with.
  bool isStepOpen() const { return open_; }
  // The step at work stays one, also when the drawing is as before in the end: the user takes it back as the
  // others.
  void holdStep() { isHeld_ = open_; }
  // Names the next step instead of its own label.
  void labelNextStep(std::wstring_view label) { nextLabel_ = label; }

  // To be called before every change of an object's members or presence.
  void keep(KxDbObjectId id);
  // The same before it is hidden for this session, or shown again.
  void keepIsolation(KxDbObjectId id);
  // The user has lost an object, the first one or a further one of a command.
  void noteErased(KxDbObjectId id, bool isFirst);
  // What he has lost last, as the drawing is now. He may have got it back.
  const std::vector<KxDbObjectId>& lastErased() const { return lastErased_; }

  // The coordinate systems that the user can go back to from the present one, the last one at the end. To be
  // set after that has changed.
  const std::vector<UserAxes>& earlierUcs() const { return earlierUcs_; }
  void setEarlierUcs(std::vector<UserAxes> earlier);

  // What a command that is at work has changed so far; null when there is nothing.
  const Step* stepAtWork() const { return open_ && depth_ > 0 ? &steps_.back() : nullptr; }

  // Inside a transaction: shows the drawing as it was before that. What the command has added stays, unless
  // it is hidden.
  void takeBackWork();
  // Shows the drawing as it was before the command at work, whose step is none then.
  void dropWork();
  // Whether what a command changes now can be taken back.
  bool keepsSteps() const;

  bool canUndo() const { return done_ > 0; }
  bool canRedo() const { return done_ < steps_.size(); }
  // Nothing happens when there is no step left.
  void undo();
  void redo();
  // True while objects go back to another state, and while reactors hear of it.
  bool isMoving() const { return moving_; }

  // What changes after a start can be taken back, whether or not there is a history.
  void startTransaction() { transactions_.emplace_back(); }
  void abortTransaction();
  void endTransaction() {
    if (!transactions_.empty()) transactions_.pop_back();
  }

  // Groups may lie within each other.
  void setGroup(bool open);
  bool isGroupOpen() const { return !openGroups_.empty(); }

  // Inside the group that was opened last.
  void placeBoundary();
  bool hasBoundary() const;
  void undoToBoundary();

  void placeMark();
  bool hasMark() const;
  // Everything when there is no mark.
  void undoToMark();

  void discard();
  // Gives up the oldest steps that go together, unless they are the last; answers whether it did.
  bool dropOldest();

  // The state that the file holds; none when no way leads back to it.
  std::optional<unsigned> saved() const { return saved_; }
  void setSaved(std::optional<unsigned> state) { saved_ = state; }
  // How many of the steps were done in that state; none when it isn't on the way to the present one.
  std::optional<std::size_t> doneWhenSaved() const;
  // A file holds the drawing as it is now.
  void noteSaved() { saved_ = open_ ? std::nullopt : std::optional(state()); }

  // The value of UNDOCTL: bit 1 for any history at all, bit 2 for a single step. What goes back together is
  // the same in all drawings, and isn't set here.
  void setControl(int control);
  int control() const;

  const std::deque<Step>& steps() const { return steps_; }
  std::size_t done() const { return done_; }

  bool recording = true;
  int busyLevel = 0;  // above 0 the user can't undo

 private:
  // The last step that others may join.
  struct Joined {
    std::wstring label;
    bool hasChanges = false;  // otherwise there is no such step yet
  };

  unsigned state() const { return done_ > 0 ? steps_[done_ - 1].state : firstState_; }
  ObjectState stateOf(KxDbObjectId id);
  void showWhetherSaved();
  Step& addStep();
  Step& addMark();
  void openStep();
  void reopenLast();
  void keepStep();
  void setUndoneAside();
  void returnUndone();
  void closeStep() noexcept;
  void forgetReturned() noexcept;
  void dropAllButLast();
  void dropBoundaries();
  void dropUndone();
  void dropAside();
  void noteLost(KxDbObjectId id) noexcept;
  void discardLost() noexcept;
  void takeBack();
  void move(Step& step);
  bool goTogether(std::size_t first, std::size_t second) const;
  bool isOwnBoundary(const Step& step) const { return step.boundary && step.groups == openGroups_; }

  struct Transaction : Step {
    IdSet kept;  // of its changes
  };

  std::vector<Transaction> transactions_;  // that are open, each inside the one before it
  std::deque<Step> steps_;
  std::size_t done_ = 0;  // how many of them the drawing shows; the others can be redone
  bool open_ = false;     // whether further changes belong to the last step
  bool isHeld_ = false;   // whether that one stays without changes
  // What could be redone before the open step; it can again if that changes nothing.
  std::vector<Step> undone_;
  std::vector<KxDbObjectId> lastErased_;
  std::vector<UserAxes> earlierUcs_;
  bool isGrowing_ = false;                          // while the list of steps itself may not change
  std::vector<KxDbObjectId> lost_;                  // that no step brings back
  std::map<KxDbObjectId, PackedRecord> largeOnes_;  // as they were kept last
  unsigned serial_ = 0;

  int& dbmod_;
  unsigned firstState_ = 0, lastState_ = 0;
  std::optional<unsigned> saved_;

  int depth_ = 0;
  StepKind kind_ = StepKind::Own;
  std::wstring label_;
  int zoomRow_ = 1;  // of the next zoom
  std::wstring nextLabel_;
  std::optional<Joined> joined_;

  std::vector<int> openGroups_;
  int lastGroup_ = 0;
  int control_ = 5;
  bool moving_ = false;
  bool takesMoreBack_ = false;  // whether the command at work has taken back a step already
};
