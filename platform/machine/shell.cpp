/*
 * Records what a program asks the shell to open and shows it to the user as an alert, and looks up
 * paths among the machine's files.
 */
#include "win/shell.h"

#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"

HINSTANCE ShellExecuteW(HWND, LPCWSTR operation, LPCWSTR file, LPCWSTR parameters, LPCWSTR, int show) {
  CallLog& calls = Machine::current().calls;
  calls.add(L"ShellExecuteW", L"%s, %s, %s, %d", operation, file, parameters, show);
  // Callers take an answer above 32 for success. The log may hold another answer, and with 32 or
  // less no alert is shown.
  constexpr long long kDone = 42, kLastError = 32;
  const long long answer = calls.answer(L"ShellExecuteW", kDone);
  // Here nothing can open it, but the user sees what he would get.
  if (answer > kLastError)
    Machine::current().transcript.show(Channel::Alert, text::format(L"Opens %s\n", file));
  return reinterpret_cast<HINSTANCE>(answer);
}

BOOL PathFileExistsW(LPCWSTR path) { return path && *path && Machine::current().files.exists(path); }
