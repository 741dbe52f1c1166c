/*
 * Answers Windows calls for temporary names, moving, copying and deleting with the current
 * machine's Files. The paths go on as they come, and what Files reports is narrowed to success or
 * failure.
 */
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"
#include "strings/format.h"
#include "win/files.h"

namespace {

// Answers the length without the 0 behind it.
UINT copyPath(std::wstring_view path, LPWSTR buffer, UINT size) {
  // The path must fit together with its 0; otherwise the answer is 0 and the buffer stays
  // untouched.
  return path.size() < size ? static_cast<UINT>(text::copyTo(buffer, size, path)) : 0;
}

}  // namespace

DWORD GetTempPathW(DWORD size, LPWSTR path) {
  constexpr const wchar_t* kFolder = L"C:\\Temp";
  Files& files = Machine::current().files;
  if (!files.isFolder(kFolder) && files.makeFolder(kFolder) != FileStatus::Ok) return 0;
  return copyPath(std::wstring(kFolder) + L"\\", path, size);
}

UINT GetSystemDirectoryW(LPWSTR path, UINT size) { return copyPath(L"C:\\Windows\\System32", path, size); }

UINT GetTempFileNameW(LPCWSTR folder, LPCWSTR prefix, UINT unique, LPWSTR path) {
  constexpr UINT kMost = 0xFFFF;
  Files& files = Machine::current().files;
  const bool endsWithSeparator = std::wstring_view(folder).ends_with(L'\\');
  // At most three characters of the prefix count. "C:\Temp" and "plan" with the number 10 give
  // "C:\Temp\plaA.tmp".
  const std::wstring start =
      folder + std::wstring(endsWithSeparator ? L"" : L"\\") + std::wstring(prefix).substr(0, 3);
  // A number that is given is used in the first pass, without a look at the disk and without
  // making a file. With 0 the numbers are tried from 1 on, and the empty file made for the first
  // free name keeps it taken for the next caller.
  for (UINT number = unique ? unique : 1; number <= kMost; ++number) {
    const std::wstring name = text::format(L"%s%X.tmp", start, number);
    // MAX_PATH counts the closing 0 too, so the name itself must be shorter.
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

BOOL CopyFileW(LPCWSTR from, LPCWSTR to, BOOL onlyNew) {
  Files& files = Machine::current().files;
  std::string contents;
  // The source is read in full before the target is touched, so a failed read leaves the target as
  // it was. The source is also named as the file whose users may use the copy.
  return !(onlyNew && files.exists(to)) && files.read(from, contents) == FileStatus::Ok &&
         files.replace(to, contents, from) == FileStatus::Ok;
}

BOOL DeleteFileW(LPCWSTR path) { return Machine::current().files.remove(path) == FileStatus::Ok; }
