#include "win/process.h"

#include "platform/machine/machine.h"

DWORD GetCurrentProcessId() { return kThisProcess; }

DWORD GetWindowThreadProcessId(HWND handle, DWORD* process) {
  const auto window = Machine::current().windows.find(handle);
  if (!window) return 0;
  if (process) *process = window->process;
  return window->process + 4;  // each process has one thread
}
