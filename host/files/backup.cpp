#include "host/files/backup.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::wstring backupOf(const std::wstring& file) {
  KxString name = file;
  kxutPathRenameExtension(name, L".bak");
  return std::wstring(name.view());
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
