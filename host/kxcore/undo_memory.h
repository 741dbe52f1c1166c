#pragma once

#include <new>

// While it lives, the oldest steps of the undo history go where memory would run out, and a command only when
// none are left.
class UndoMemory {
 public:
  UndoMemory();
  ~UndoMemory() { std::set_new_handler(before_); }
  UndoMemory(const UndoMemory&) = delete;
  UndoMemory& operator=(const UndoMemory&) = delete;

  // Answers whether there was a step to give up.
  static bool giveUpOldest();

 private:
  const std::new_handler before_;
};
