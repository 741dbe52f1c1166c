#include "host/files/backup.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

Backup::Backup(const std::wstring& file) : file_(file) {
  Host& host = Host::current();
  std::string contents;
  if (host.variables.integer(L"ISAVEBAK") && host.machine.files.read(file, contents) == FileStatus::Ok)
    contents_ = std::move(contents);
}

void Backup::keep() const {
  if (!contents_) return;
  KxString name = file_;
  kxutPathRenameExtension(name, L".bak");
  if (Host::current().machine.files.replace(name.view(), *contents_, file_) != FileStatus::Ok)
    kxedAlert(text::format(L"The earlier drawing can't be kept in %s.", name).c_str());
}
