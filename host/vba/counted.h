#pragma once

#include "kxcore/vba.h"
#include "platform/machine/machine.h"

// An object that lives until its last reference is released. The ledger counts them.
template <typename Interface>
class Counted : public Interface {
 public:
  Counted() { note(1); }

  unsigned long AddRef() override {
    note(1);
    return ++references_;
  }
  unsigned long Release() override {
    note(-1);
    const unsigned long left = --references_;
    if (left == 0) delete this;
    return left;
  }

 private:
  static void note(int by) { Machine::current().ledger.change({{L"references to macro objects", 1}}, by); }

  unsigned long references_ = 1;
};
