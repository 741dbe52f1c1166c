/*
 * Allocates and frees the strings and values of automation, and begins and ends the use of COM,
 * with an entry in the ledger for each thing taken and given back.
 */
#include <cwchar>

#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "win/dispatch.h"

namespace {
constexpr const wchar_t* kText = L"text between programs";
constexpr const wchar_t* kObjects = L"use of other programs' objects";
}  // namespace

BSTR SysAllocString(LPCWSTR text) {
  if (!text) return nullptr;
  const std::size_t size = std::wcslen(text) + 1;
  const BSTR copy = new wchar_t[size];
  std::wmemcpy(copy, text, size);
  Machine::current().ledger.take(kText);
  return copy;
}

void SysFreeString(BSTR text) {
  // Null was never entered by SysAllocString, so freeing it leaves the ledger alone.
  if (text) Machine::current().ledger.give(kText);
  delete[] text;
}

HRESULT VariantClear(VARIANT* value) {
  if (value->vt == VT_BSTR) SysFreeString(value->bstrVal);
  if ((value->vt == VT_UNKNOWN || value->vt == VT_DISPATCH) && value->punkVal) value->punkVal->Release();
  delete value->parray;
  *value = {};
  return S_OK;
}

HRESULT CoInitializeEx(void*, DWORD way) {
  Machine& machine = Machine::current();
  const auto status = static_cast<HRESULT>(machine.calls.answer(
      way == COINIT_MULTITHREADED ? L"CoInitializeEx many threads" : L"CoInitializeEx one thread", S_OK));
  // A failed start must not be followed by CoUninitialize, so it isn't entered. S_FALSE is a
  // success and needs its own CoUninitialize like S_OK.
  if (SUCCEEDED(status)) machine.ledger.take(kObjects);
  return status;
}

void CoUninitialize() { Machine::current().ledger.give(kObjects); }
