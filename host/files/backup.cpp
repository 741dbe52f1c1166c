#include "host/files/backup.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"

namespace {

constexpr const wchar_t* kBackup = L".bak";

// One that is open, or was saved so that it has a backup itself.
bool isWorkedIn(const std::wstring& backup) {
  const Host& host = Host::current();
  return host.documents.findFile(backup) || host.machine.files.exists(backup + kBackup);
}

// "plan (2).bak" may keep what "plan (2).dwg" was, and "Plan.bak", which is found as "plan.bak" too, what
// "Plan.dwg" was.
bool isOfAnother(const std::wstring& backup, const std::wstring& file) {
  Files& files = Host::current().machine.files;
  KxString drawing = text::fromFileName(files.real(backup));
  kxutPathRenameExtension(drawing, L".dwg");
  return files.exists(drawing.view()) && !files.isSame(drawing.view(), file);
}

}  // namespace

std::wstring backupOf(const std::wstring& file) {
  constexpr std::wstring_view kDrawing = L".dwg";
  const std::wstring stem =
      text::hasExtension(file, kDrawing) ? file.substr(0, file.size() - kDrawing.size()) : file;
  std::wstring backup = stem + kBackup;
  for (int n = 2; isWorkedIn(backup) || isOfAnother(backup, file); ++n)
    backup = text::format(L"%s (%d)%s", stem, n, kBackup);
  return backup;
}

Backup::Backup(const std::wstring& file) : file_(file) {
  Host& host = Host::current();
  std::string contents;
  if (host.variables.integer(L"ISAVEBAK") && host.machine.files.read(file, contents) == FileStatus::Ok)
    contents_ = std::move(contents);
}

bool Backup::keep() const {
  if (!contents_) return true;
  return Host::current().machine.files.replace(backupOf(file_), *contents_, file_) == FileStatus::Ok;
}
