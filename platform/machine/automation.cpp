#include "win/automation.h"

#include <cwchar>

#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kText = L"text between programs";
}

BSTR SysAllocString(LPCWSTR text) {
  if (!text) return nullptr;
  const std::size_t size = std::wcslen(text) + 1;
  const BSTR copy = new wchar_t[size];
  std::wmemcpy(copy, text, size);
  Machine::current().ledger.take(kText);
  return copy;
}

void SysFreeString(BSTR text) {
  if (text) Machine::current().ledger.give(kText);
  delete[] text;
}

HRESULT VariantClear(VARIANT* value) {
  if (value->vt == VT_BSTR) SysFreeString(value->bstrVal);
  *value = {};
  return S_OK;
}
