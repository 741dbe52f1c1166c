/*
 * Lists a folder in the manner of the Windows search calls. FindFirstFileW reads all entries at
 * once into a Search, whose address is the handle. FindNextFileW hands them out one by one, and
 * FindClose frees the Search, so a handle must not be used after it. Entries that are added during
 * a search don't turn up in it.
 */
#include "win/file_search.h"

#include <memory>

#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/copy_text.h"

namespace {

struct Search {
  std::wstring folder;
  std::vector<Files::Entry> entries;
  std::size_t next = 0;
};

FILETIME fileTime(std::int64_t secondsSince1970) {
  // A FILETIME counts steps of 100 nanoseconds from 1601, so second 0 of 1970 becomes
  // 116,444,736,000,000,000.
  constexpr std::int64_t kFrom1601 = 11'644'473'600, kStepsPerSecond = 10'000'000;
  const auto steps = static_cast<std::uint64_t>((secondsSince1970 + kFrom1601) * kStepsPerSecond);
  return {static_cast<DWORD>(steps), static_cast<DWORD>(steps >> 32)};
}

}  // namespace

void GetSystemTimeAsFileTime(FILETIME* time) { *time = fileTime(Machine::current().clock.universalDate()); }

HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* found) {
  const std::wstring_view asked(pattern);
  // Only the whole content of a folder can be asked for, not a pattern such as "*.dwg".
  if (!asked.ends_with(L"\\*")) return INVALID_HANDLE_VALUE;
  // Takes off the star but keeps the separator, because FindNextFileW puts the names right behind
  // it.
  const std::wstring folder(asked.substr(0, asked.size() - 1));
  auto search = std::make_unique<Search>(Search{folder, Machine::current().files.list(folder)});
  // The caller owns the search only when there is a first entry. Otherwise it is freed here, and
  // there is no handle to close.
  return FindNextFileW(search.get(), found) ? search.release() : INVALID_HANDLE_VALUE;
}

BOOL FindNextFileW(HANDLE handle, WIN32_FIND_DATAW* found) {
  auto& search = *static_cast<Search*>(handle);
  while (search.next < search.entries.size()) {
    const Files::Entry& entry = search.entries[search.next++];
    const auto written = Machine::current().files.lastWriteTime(search.folder + entry.name);
    // Passes over entries that have vanished since the list was made and names that don't fit with
    // their 0. The position has moved on already, so the loop can't stick to one of them.
    if (!written || entry.name.size() >= std::size(found->cFileName)) continue;
    found->dwFileAttributes = entry.isFolder ? FILE_ATTRIBUTE_DIRECTORY : 0;
    found->ftLastWriteTime = fileTime(*written);
    text::copyTo(found->cFileName, std::size(found->cFileName), entry.name);
    return TRUE;
  }
  return FALSE;
}

BOOL FindClose(HANDLE search) {
  delete static_cast<Search*>(search);
  return TRUE;
}
