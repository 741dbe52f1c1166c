/*
 * Recognises temporary files by the pattern of their names and deletes old ones that nothing names
 * any more.
 */
#include "host/clipboard/left_files.h"

#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "win/files.h"

bool FileNames::contain(std::wstring_view name) const {
  // The size comes first, so that the three parts can't overlap: KC, 32 digits and .dwg make 38
  // characters.
  return name.size() == start.size() + digits + end.size() && name.starts_with(start) &&
         name.ends_with(end) &&
         name.substr(start.size(), digits).find_first_not_of(L"0123456789ABCDEF") == name.npos;
}

void removeLeftFiles(const FileNames& names, const std::function<bool(std::wstring_view path)>& isNamed) {
  constexpr std::int64_t kHour = 3600;
  wchar_t folder[MAX_PATH];
  if (GetTempPathW(MAX_PATH, folder) == 0) return;
  Files& files = Machine::current().files;
  const std::int64_t now = Machine::current().clock.universalDate();
  for (const Files::Entry& entry : files.list(folder)) {
    if (entry.isFolder || !names.contain(entry.name)) continue;
    const std::wstring path = folder + entry.name;
    const auto written = files.lastWriteTime(path);
    // A file whose time can't be read stays, as does one that is exactly 3600 old; isNamed is
    // asked last.
    if (written && now - *written > kHour && !isNamed(path)) files.remove(path);
  }
}
