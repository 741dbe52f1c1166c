#include "win/process.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/file_names.h"
#include "win/threads.h"

DWORD GetCurrentProcessId() { return kThisProcess; }
DWORD GetCurrentThreadId() { return kThisProcess + 4; }

DWORD GetWindowThreadProcessId(HWND handle, DWORD* process) {
  const auto window = Machine::current().windows.find(handle);
  if (!window) return 0;
  if (process) *process = window->process;
  return window->process + 4;  // each process has one thread
}

namespace {

// Blanks end an argument unless they stand between quotes.
std::vector<std::wstring> argumentsIn(std::wstring_view line) {
  std::vector<std::wstring> arguments;
  bool isQuoted = false, isOpen = false;
  for (const wchar_t c : line) {
    if (c == L'"') isQuoted = !isQuoted;
    const bool isBlank = (c == L' ' || c == L'\t') && !isQuoted;
    if (!isBlank && !isOpen) arguments.emplace_back();
    isOpen = !isBlank;
    if (!isBlank && c != L'"') arguments.back() += c;
  }
  return arguments;
}

std::string forThisMachine(const std::wstring& argument) {
  const bool hasDrive = argument.size() > 2 && argument[1] == L':' && argument[2] == L'\\';
  const std::string file = hasDrive ? Machine::current().files.real(argument) : std::string();
  return file.empty() ? text::toFileName(argument) : file;
}

// What the user types next isn't for the program unless he sits at a terminal.
pid_t start(std::vector<std::string> arguments) {
  std::vector<char*> pointers;
  for (std::string& argument : arguments) pointers.push_back(argument.data());
  pointers.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  if (!isatty(STDIN_FILENO)) posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  pid_t process = 0;
  const int error = posix_spawnp(&process, pointers[0], &files, nullptr, pointers.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  return error == 0 ? process : 0;
}

DWORD waitForEnd(void* process) {
  siginfo_t end;
  waitid(P_PID, static_cast<id_t>(reinterpret_cast<std::uintptr_t>(process)), &end, WEXITED | WNOWAIT);
  return 0;
}
DWORD takeEnd(void* process) {
  waitpid(static_cast<pid_t>(reinterpret_cast<std::uintptr_t>(process)), nullptr, 0);
  return 0;
}

}  // namespace

BOOL CreateProcessW(LPCWSTR, LPWSTR commandLine, void*, void*, BOOL, DWORD, void*, LPCWSTR, STARTUPINFOW*,
                    PROCESS_INFORMATION* process) {
  std::vector<std::string> arguments;
  for (const std::wstring& argument : argumentsIn(commandLine)) arguments.push_back(forThisMachine(argument));
  const pid_t started = arguments.empty() ? 0 : start(arguments);
  if (!started) return FALSE;
  void* const id = reinterpret_cast<void*>(static_cast<std::uintptr_t>(started));
  process->hProcess = CreateThread(takeEnd, id);
  process->hThread = CreateThread(waitForEnd, id);
  return TRUE;
}
