/*
 * Finds the command that a keyboard message stands for in a module's table of keys, and sends it
 * to a window. A table stays with its module and is handed out by address, so loading and
 * destroying one only makes entries in the ledger. The keys are tried in their order and the first
 * match wins.
 */
#include "platform/machine/accelerators.h"

#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "win/keys.h"

namespace {

constexpr const wchar_t* kTable = L"accelerator table";

// A key with FVIRTKEY answers to key-down messages alone, one without it to characters alone. For
// characters Shift and Control are ignored, since they have already shaped the character itself.
bool matches(const ACCEL& key, const MSG& message) {
  const bool isCharacter = message.message == WM_CHAR || message.message == WM_SYSCHAR;
  if (key.key != message.wParam || isCharacter == ((key.fVirt & FVIRTKEY) != 0)) return false;
  const auto isAsHeld = [&](BYTE flag, int code) {
    // A negative state means that the key is down. Both sides must agree, so Ctrl+S doesn't match
    // while Shift is held too.
    return ((key.fVirt & flag) != 0) == (GetKeyState(code) < 0);
  };
  return isAsHeld(FALT, VK_MENU) &&
         (isCharacter || (isAsHeld(FSHIFT, VK_SHIFT) && isAsHeld(FCONTROL, VK_CONTROL)));
}

}  // namespace

HACCEL LoadAcceleratorsW(HINSTANCE module, UINT id) {
  Machine& machine = Machine::current();
  Modules::Module* found = machine.modules.find(module);
  if (!found || !found->accelerators.contains(id)) return nullptr;
  machine.ledger.take(kTable);
  return &found->accelerators[id];
}

BOOL DestroyAcceleratorTable(HACCEL table) {
  if (table) Machine::current().ledger.give(kTable);
  return table != nullptr;
}

std::optional<WORD> acceleratorCommand(HACCEL table, const MSG& message) {
  const UINT kind = message.message;
  if (!table || (kind != WM_KEYDOWN && kind != WM_SYSKEYDOWN && kind != WM_CHAR && kind != WM_SYSCHAR))
    return std::nullopt;
  for (const ACCEL& key : table->keys)
    if (matches(key, message)) return key.cmd;
  return std::nullopt;
}

int TranslateAcceleratorW(HWND window, HACCEL table, MSG* message) {
  const auto command = acceleratorCommand(table, *message);
  // The 1 in the high word marks a command that comes from a key, not from a menu.
  if (command) SendMessageW(window, WM_COMMAND, MAKEWPARAM(*command, 1), 0);
  return command.has_value();
}
