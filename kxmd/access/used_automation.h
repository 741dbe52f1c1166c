#pragma once

#include "kxdb/automation.h"

// An object of the host's, for as long as it is used here.
template <typename Interface>
class Used {
 public:
  Used() = default;
  // What another object offers.
  Used(IUnknown* object, const IID& id) {
    if (object) object->QueryInterface(id, reinterpret_cast<void**>(&used_));
  }
  ~Used() {
    if (used_) used_->Release();
  }
  Used(const Used&) = delete;
  Used& operator=(const Used&) = delete;

  Interface** receive() { return &used_; }
  Interface* get() const { return used_; }
  Interface* operator->() const { return used_; }
  explicit operator bool() const { return used_ != nullptr; }

 private:
  Interface* used_ = nullptr;
};

// The thread may have chosen either way already.
class AutomationUse {
 public:
  AutomationUse()
      : isReady(SUCCEEDED(CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED)) ||
                SUCCEEDED(CoInitializeEx(nullptr, COINIT_MULTITHREADED))) {}
  ~AutomationUse() {
    if (isReady) CoUninitialize();
  }
  AutomationUse(const AutomationUse&) = delete;
  AutomationUse& operator=(const AutomationUse&) = delete;

  const bool isReady;
};

inline KxString taken(BSTR text) {
  const KxString copy(text);
  SysFreeString(text);
  return copy;
}

enum class HiddenProperties { Skip, Visit };

// Calls back with each property that can be read, and its name.
template <typename Visit>
void visitProperties(IUnknown* object, HiddenProperties hidden, Visit visit) {
  const WORD skipped = hidden == HiddenProperties::Skip ? FUNCFLAG_FHIDDEN | FUNCFLAG_FNONBROWSABLE : 0;
  const Used<IDispatch> dispatch(object, IID_IDispatch);
  Used<ITypeInfo> type;
  TYPEATTR attributes;
  if (!dispatch || FAILED(dispatch->GetTypeInfo(0, LOCALE_SYSTEM_DEFAULT, type.receive())) ||
      FAILED(type->GetTypeAttr(&attributes)))
    return;
  for (UINT i = 0; i < attributes.cFuncs; ++i) {
    FUNCDESC function;
    BSTR name = nullptr;
    if (SUCCEEDED(type->GetFuncDesc(i, &function)) && function.invkind == INVOKE_PROPERTYGET &&
        !(function.wFuncFlags & skipped) && SUCCEEDED(type->GetDocumentation(function.memid, &name)))
      visit(*dispatch.get(), function.memid, taken(name));
  }
}
