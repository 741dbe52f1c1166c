#pragma once

#include "kxbase/string.h"
#include "kxcore/modeless_operation.h"

// What is changed in the current drawing while it lives is one undo step, also outside of commands.
class ModelessOperation {
 public:
  explicit ModelessOperation(const KxString& label) : label_(label) {
    kxedSendModelessOperationStart(label_);
  }
  ~ModelessOperation() { kxedSendModelessOperationEnded(label_); }
  ModelessOperation(const ModelessOperation&) = delete;
  ModelessOperation& operator=(const ModelessOperation&) = delete;

 private:
  const KxString label_;
};
