/*
 * Copies texts into buffers of their own and frees them, keeping count in the ledger.
 */
#include "kxbase/string.h"

#include <cwchar>

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kOwnedText = L"owned text";
}

wchar_t* kxutNewString(const wchar_t* text) {
  if (!text) return nullptr;
  // With room for the closing zero.
  const std::size_t size = std::wcslen(text) + 1;
  Machine::current().ledger.take(kOwnedText);
  return std::wmemcpy(new wchar_t[size], text, size);
}

// Sets the caller's pointer to null, so that a second call does nothing.
void kxutDelBuffer(wchar_t*& text) {
  if (text) Machine::current().ledger.give(kOwnedText);
  delete[] text;
  text = nullptr;
}
