#include "access/replacing_save.h"

#include "access/local_message.h"
#include "kxbase/status.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "strings/format.h"
#include "win/files.h"

namespace {

constexpr int kMostBackups = 500;

// Empty when all are taken.
KxString freeBackupName(const KxString& path) {
  const KxString extension = kxutPathFindExtension(path);
  const std::wstring_view base = path.view().substr(0, path.view().size() - extension.view().size());
  for (int number = 1; number <= kMostBackups; ++number) {
    const KxString name = text::format(L"%s_%d%s", std::wstring(base), number, extension);
    if (!kxutPathExists(name)) return name;
  }
  return {};
}

}  // namespace

ReplacingSave saveReplacing(KxDbDatabase& drawing, const KxString& path) {
  KxString backup;
  if (kxutPathExists(path)) {
    backup = freeBackupName(path);
    // Another name needs no room on the disk.
    if (backup.isEmpty() || !MoveFileExW(path, backup, 0)) return {};
  }
  if (drawing.saveAs(path) == Kstx::eOk) {
    if (!backup.isEmpty()) DeleteFileW(backup);
    return {.isSaved = true, .leftBackup = {}};
  }
  DeleteFileW(path);
  const bool isBack = backup.isEmpty() || MoveFileExW(backup, path, 0);
  return {.isSaved = false, .leftBackup = isBack ? KxString() : backup};
}

void tellOfBackup(const ReplacingSave& save) {
  if (!save.leftBackup.isEmpty())
    kxutPrintf(messageText(45080, L"\nThe earlier file is now named %s."), save.leftBackup);
}
