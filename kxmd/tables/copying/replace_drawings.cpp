/*
 * Names temporary drawings for whole copied tables, and deletes those left behind. The names are
 * made and recognized by the same pattern, K$C with eight hexadecimal digits and .DWG, so both
 * sides have to change together. Deletion spares the drawing that the copy record names and any
 * written within the last hour.
 */
#include <cstdint>
#include <memory>

#include "strings/characters.h"
#include "strings/format.h"
#include "tables/copying/copy_record.h"
#include "win/file_search.h"
#include "win/files.h"
#include "win/guid.h"

namespace {

constexpr std::wstring_view kStart = L"K$C", kEnd = L".DWG";
constexpr std::size_t kDigits = 8;

// Upper and lower case count here: the digits and the ending must be capitals, as %08X and kEnd
// produce them.
bool isReplaceDrawing(std::wstring_view name) {
  return name.size() == kStart.size() + kDigits + kEnd.size() && name.starts_with(kStart) &&
         name.ends_with(kEnd) &&
         name.substr(kStart.size(), kDigits).find_first_not_of(L"0123456789ABCDEF") == name.npos;
}

std::uint64_t steps(const FILETIME& time) {
  return std::uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime;
}

// Another session may be about to name it.
bool isNew(const FILETIME& written) {
  // FILETIME counts in steps of 100 nanoseconds, so 3600 seconds are 36,000,000,000 steps.
  constexpr std::uint64_t kHour = 36'000'000'000;
  FILETIME now;
  GetSystemTimeAsFileTime(&now);
  // The hour is added to the older side, as a difference of unsigned numbers would wrap for a file
  // dated in the future. Such a file counts as new.
  return steps(now) <= steps(written) + kHour;
}

}  // namespace

KxString newReplaceDrawing() {
  wchar_t folder[MAX_PATH];
  GUID unique;
  if (!GetTempPathW(MAX_PATH, folder) || CoCreateGuid(&unique) != 0) return {};
  return text::format(L"%s%s%08X%s", folder, kStart, unique.Data1, kEnd);
}

void removeLeftReplaceDrawings() {
  wchar_t folder[MAX_PATH];
  if (!GetTempPathW(MAX_PATH, folder)) return;
  KxString clipDrawing, named;
  TableCellRange range;
  // The answer isn't needed: even from an incomplete record, the path that was found is spared.
  readTableCopyRecord(clipDrawing, named, range);
  WIN32_FIND_DATAW found;
  const HANDLE search = FindFirstFileW(text::format(L"%s*", folder).c_str(), &found);
  if (search == INVALID_HANDLE_VALUE) return;
  const std::unique_ptr<void, decltype(&FindClose)> closed(search, &FindClose);
  do {
    const KxString path = text::format(L"%s%s", folder, found.cFileName);
    const bool isFolder = (found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
    if (!isFolder && isReplaceDrawing(found.cFileName) && !isNew(found.ftLastWriteTime) &&
        path.compareNoCase(named.view()) != 0)
      DeleteFileW(path);
  } while (FindNextFileW(search, &found));
}
