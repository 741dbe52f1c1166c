#include "host/clipboard/file_drop.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/menu_macro.h"
#include "kxcore/ole_drop_file.h"
#include "kxcore/paths.h"
#include "platform/machine/drop_files.h"

void FileDropHandler::dropFiles(const std::vector<BYTE>& list) {
  for (const std::wstring& file : filesOfDropList(list)) {
    if (kxutPathFindExtension(file.c_str()).compareNoCase(L".dwg") == 0) {
      kxedSendCommand((L"_INSERT\n" + file + L"\n").c_str());
      continue;
    }
    auto* objects = dynamic_cast<CVrOleDropFileInteractive*>(
        Host::current().system.namedObjects.get(CVrOleDropFileInteractive::kName));
    if (objects) objects->dropFile(file);
  }
}
