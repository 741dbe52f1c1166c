#include "host/files/log_file.h"

#include <memory>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "win/file_stream.h"

void writeLogFile(Host& host, const Transcript::Entry& entry) {
  const Document* document = host.documents.current();
  if (!isOnCommandLine(entry.channel) || host.variables.integer(L"LOGFILEMODE") == 0 || !document) return;
  KxString folder, name, path;
  kxutSplitPath(document->documentName(), folder, name);
  kxutPathRenameExtension(name, L".log");
  kxutCombinePath(host.documentsFolder.c_str(), name, path);
  host.machine.files.makeFolder(host.documentsFolder);
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(_wfopen(path, L"ab"), std::fclose);
  if (file) std::fputs(text::toUtf8(entry.text).c_str(), file.get());
}
