#pragma once

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "win/dispatch.h"

// An object that lives until its last reference is released. The ledger counts them.
template <typename... Interfaces>
class Counted : public Interfaces... {
 public:
  Counted() { Machine::current().ledger.take(kLedger); }
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;
  virtual ~Counted() = default;

  unsigned long AddRef() override {
    Machine::current().ledger.take(kLedger);
    return ++references_;
  }
  unsigned long Release() override {
    Machine::current().ledger.give(kLedger);
    const unsigned long left = --references_;
    if (left == 0) delete this;
    return left;
  }

 private:
  static constexpr const wchar_t* kLedger = L"references to objects";

  unsigned long references_ = 1;
};

// The caller gets an interface of a new object, or the object goes.
template <typename Object>
HRESULT giveNew(Object* made, const IID& id, void** where) {
  const HRESULT status = made->QueryInterface(id, where);
  made->Release();
  return status;
}

// What QueryInterface does with an interface that the object has.
template <typename Interface, typename Object>
HRESULT giveInterface(Object& object, void** where) {
  object.AddRef();
  *where = static_cast<Interface*>(&object);
  return S_OK;
}
