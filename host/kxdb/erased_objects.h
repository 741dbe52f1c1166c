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

  const std::vector<KxDbObjectId>& last() const { return last_; }

 private:
  int depth_ = 0;  // of commands, each inside the one before it
  KxDbHandle firstOwn_ = 0;
  bool isNew_ = false;  // whether the command has erased nothing yet
  std::vector<KxDbObjectId> last_;
};
