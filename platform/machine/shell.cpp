#include "win/shell.h"

#include "platform/machine/machine.h"

HINSTANCE ShellExecuteW(HWND, LPCWSTR operation, LPCWSTR file, LPCWSTR parameters, LPCWSTR, int show) {
  CallLog& calls = Machine::current().calls;
  calls.add(L"ShellExecuteW", L"%s, %s, %s, %d", operation, file, parameters, show);
  return reinterpret_cast<HINSTANCE>(calls.answer(L"ShellExecuteW", 42));
}
