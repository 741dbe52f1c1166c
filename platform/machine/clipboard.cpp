#include "platform/machine/clipboard.h"

#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kOpenClipboard = L"open clipboard";

Clipboard& clipboard() { return Machine::current().clipboard; }

}  // namespace

BOOL OpenClipboard(HWND window) {
  if (clipboard().isOpen) return FALSE;
  clipboard().isOpen = true;
  clipboard().opener = window;
  Machine::current().ledger.take(kOpenClipboard);
  return TRUE;
}

BOOL CloseClipboard() {
  if (!clipboard().isOpen) return FALSE;
  clipboard().isOpen = false;
  Machine::current().ledger.give(kOpenClipboard);
  return TRUE;
}

BOOL EmptyClipboard() {
  if (!clipboard().isOpen) return FALSE;
  for (const auto& [format, memory] : clipboard().contents) Machine::current().memory.remove(memory);
  clipboard().contents.clear();
  clipboard().owner = clipboard().opener;
  return TRUE;
}

HGLOBAL SetClipboardData(UINT format, HGLOBAL memory) {
  Machine& machine = Machine::current();
  if (!clipboard().isOpen || !machine.memory.find(memory)) return nullptr;
  HGLOBAL& place = clipboard().contents[format];
  machine.memory.remove(place);
  place = memory;
  machine.ledger.give(kOwnedMemory);
  return memory;
}

HGLOBAL GetClipboardData(UINT format) {
  const auto found = clipboard().contents.find(format);
  return clipboard().isOpen && found != clipboard().contents.end() ? found->second : nullptr;
}

HWND GetClipboardOwner() {
  return Machine::current().windows.find(clipboard().owner) ? clipboard().owner : nullptr;
}
