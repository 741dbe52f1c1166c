#pragma once

#include <functional>
#include <utility>

#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/wait.h"

// Leaves all steps to others, until the user types a line or something else ends it.
class PlainWait : public Wait {
 public:
  explicit PlainWait(std::function<bool()> isOver = [] { return false; }) : isOver_(std::move(isOver)) {}

  std::wstring name() const override { return L"the test"; }
  bool isOver() const override { return isTyped_ || isOver_(); }
  Taken take(const Step& step) override {
    isTyped_ = step.verb == L"text";
    return isTyped_ ? Taken::Yes : Taken::No;
  }

 private:
  const std::function<bool()> isOver_;
  bool isTyped_ = false;
};

inline void awaitTypedLine() {
  PlainWait wait;
  Machine::current().pump.await(wait);
}
