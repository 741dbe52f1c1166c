#include "host/files/recovery.h"

#include "host/host.h"
#include "host/kxdb/drawing_file.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"

namespace {

constexpr const wchar_t* kFolder = L"C:\\Recovered";

// A name that no kept drawing has yet.
std::wstring freeName(const Document& document) {
  KxString folder, name;
  kxutSplitPath(document.name.c_str(), folder, name);
  kxutPathRenameExtension(name, L"");
  for (int i = 1;; ++i) {
    const std::wstring path = i == 1 ? text::format(L"%s\\%s.dwg", kFolder, name)
                                     : text::format(L"%s\\%s (%d).dwg", kFolder, name, i);
    if (!Host::current().machine.files.exists(path)) return path;
  }
}

}  // namespace

void keepUnsavedDrawings() {
  Files& files = Host::current().machine.files;
  for (const auto& document : Host::current().documents.all()) {
    if (!document->isModified()) continue;
    files.makeFolder(kFolder);
    const std::wstring path = freeName(*document);
    if (writeDrawing(*document->database, path) == Kstx::eOk)
      kxutPrintf(L"%s was not saved. Its changes are kept in %s.\n", document->name, path);
    else
      Host::current().machine.faults.add(
          text::format(L"%s was not saved, and can't be kept", document->name));
  }
}

void forgetKeptDrawing(const std::wstring& path) {
  if (text::equalNoCase(path.substr(0, path.rfind(L'\\')), kFolder))
    Host::current().machine.files.remove(path);
}

void mentionKeptDrawings() {
  if (!Host::current().machine.files.list(kFolder).empty())
    kxutPrintf(L"An earlier session kept drawings that were not saved. DRAWINGRECOVERY lists them.\n");
}

void showKeptDrawings() {
  const auto kept = Host::current().machine.files.list(kFolder);
  if (kept.empty()) kxutPrintf(L"No drawings are waiting to be recovered.\n");
  for (const Files::Entry& entry : kept) kxutPrintf(L"%s\\%s\n", kFolder, entry.name);
}
