#pragma once

#include <utility>

#include "host/kxdb/journal.h"
#include "kxdb/entity.h"

// Tells the history what the user has lost with a command, so that he can get it back. What the command had
// made itself is none of it.
class ErasedObjects {
 public:
  explicit ErasedObjects(Journal& journal) : journal_(journal) {}

  // Objects from this handle on are the command's own.
  void beginCommand(KxDbHandle next) {
    if (depth_++ > 0) return;
    firstOwn_ = next;
    isNew_ = true;
  }
  void endCommand() { --depth_; }
  void note(const KxDbObject& object);

 private:
  friend class UnnoticedErasing;

  Journal& journal_;
  int depth_ = 0;  // of commands, each inside the one before it
  KxDbHandle firstOwn_ = 0;
  bool isNew_ = false;  // whether the command has erased nothing yet
  bool isUnnoticed_ = false;
};

// While it lives only objects go that have done their work, and that nobody wants back.
class UnnoticedErasing {
 public:
  explicit UnnoticedErasing(ErasedObjects& erased)
      : erased_(erased), before_(std::exchange(erased.isUnnoticed_, true)) {}
  ~UnnoticedErasing() { erased_.isUnnoticed_ = before_; }
  UnnoticedErasing(const UnnoticedErasing&) = delete;
  UnnoticedErasing& operator=(const UnnoticedErasing&) = delete;

 private:
  ErasedObjects& erased_;
  const bool before_;
};
