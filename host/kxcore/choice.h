#pragma once

#include <optional>
#include <vector>

#include "host/kxcore/object_set.h"
#include "kxcore/grip_selection.h"

// What the user has chosen in a document while no command asks.
class Choice : public CVrGripSelection {
 public:
  explicit Choice(const bool& isDragged) : isDragged_(isDragged) {}

  bool isActive() const override { return isActive_; }
  void setActive(bool active) override { isActive_ = active; }
  bool isShown() const override;
  bool isDragged() const override { return isDragged_; }
  bool gripAt(const KxGePoint3d& point, KxGePoint3d& grip) const override;
  void select(const KxGdsName& set) override;
  void select(const KxArray<KxDbObjectId>& ids) override;
  KxGdsName currentSet() override;
  void refresh(bool redraw) override;

  // Each without what has been erased meanwhile. With PICKFIRST off nothing is chosen for a command.
  std::vector<KxDbObjectId> forCommand() const;
  std::vector<KxDbObjectId> gripped() const;

  void add(const std::vector<KxDbObjectId>& ids);
  void set(const std::vector<KxDbObjectId>& chosen) { set(chosen, chosen); }
  void set(const std::vector<KxDbObjectId>& chosen, const std::vector<KxDbObjectId>& gripped) {
    take(ObjectSet(chosen), ObjectSet(gripped));
  }
  void clear() { set({}); }
  // How often it was set, also to the same.
  int timesSet() const { return timesSet_; }

 private:
  void take(ObjectSet chosen, ObjectSet gripped);

  const bool& isDragged_;
  bool isActive_ = true;
  ObjectSet chosen_, gripped_;
  int timesSet_ = 0;
  std::optional<KxGdsName> ownSet_;
};

// The choice and one command: for its first question, if it takes one, the choice is the answer; afterwards
// the choice is gone. Only a command that runs by itself has to do with it.
class ChoiceForCommand {
 public:
  ChoiceForCommand(int commandFlags, bool runsByItself);
  ~ChoiceForCommand();
  ChoiceForCommand(const ChoiceForCommand&) = delete;
  ChoiceForCommand& operator=(const ChoiceForCommand&) = delete;

 private:
  const class Document* document_ = nullptr;  // none when the choice stays
  int timesSet_ = 0;
  std::vector<KxDbObjectId> offeredBefore_;
};
