#include "platform/machine/machine.h"
#include "win/files.h"

UINT GetTempFileNameW(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR path) {
  constexpr UINT kMost = 0xFFFF;
  Files& files = Machine::current().files;
  const std::wstring start = std::wstring(folder) + L"\\" + std::wstring(prefix).substr(0, 3);
  for (UINT number = unique ? unique : 1; number <= kMost; ++number) {
    const std::wstring name = text::format(L"%s%X.tmp", start, number);
    if (name.size() >= MAX_PATH) return 0;
    if (!unique && files.exists(name)) continue;
    if (!unique && files.replace(name, "") != FileStatus::Ok) return 0;
    name.copy(path, MAX_PATH);
    path[name.size()] = L'\0';
    return number;
  }
  return 0;
}

BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags) {
  Files& files = Machine::current().files;
  if (!(flags & MOVEFILE_REPLACE_EXISTING) && files.exists(to)) return FALSE;
  return files.move(from, to) == FileStatus::Ok;
}

BOOL DeleteFileW(LPCWSTR path) { return Machine::current().files.remove(path) == FileStatus::Ok; }
