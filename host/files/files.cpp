#include "kxcore/files.h"

#include "host/files/named_file.h"
#include "host/host.h"
#include "kxcore/extras.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

bool kxutPathExists(const wchar_t* path) {
  return path && *path && Host::current().machine.files.exists(path);
}

bool kxutGetUserDocumentDir(KxString& folder) {
  folder = Host::current().documentsFolder;
  return !folder.isEmpty();
}

bool GetCurntWorkingDirectory(KxString& folder) {
  folder = Host::current().machine.files.currentFolder;
  return !folder.isEmpty();
}

KxString kxutNewFilePath(const wchar_t* typed) {
  Files& files = Host::current().machine.files;
  return files.fullName(newFileNamed(files.currentFolder, typed ? typed : L""));
}
