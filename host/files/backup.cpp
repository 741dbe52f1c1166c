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

}  // namespace

std::wstring backupOf(const std::wstring& file) {
  if (text::hasExtension(file, L".dwg")) {
    KxString name = file;
    kxutPathRenameExtension(name, kBackup);
    if (const std::wstring backup(name.view()); !isWorkedIn(backup)) return backup;
  }
  return file + kBackup;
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
