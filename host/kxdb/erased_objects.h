#pragma once

#include <vector>

#include "kxdb/entity.h"

// What the last command that erased something has erased, without what it had made itself.
class ErasedObjects {
 public:
  // Objects from this handle on are the command's own.
  void beginCommand(KxDbHandle next) {
    if (depth_++ > 0) return;
    firstOwn_ = next;
    isNew_ = true;
  }
  void endCommand() { --depth_; }
  void note(const KxDbObject& object);
  // The command has erased nothing after all.
  void forgetCommand() {
    if (!isNew_) last_ = before_;
  }

  const std::vector<KxDbObjectId>& last() const { return last_; }

 private:
  int depth_ = 0;  // of commands, each inside the one before it
  KxDbHandle firstOwn_ = 0;
  bool isNew_ = false;  // whether the command has erased nothing yet
  std::vector<KxDbObjectId> last_;
  std::vector<KxDbObjectId> before_;  // what the command found here
};
