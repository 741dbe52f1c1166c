/*
 * Takes the files of a drop list one by one: a .dwg is inserted by sending the command with its
 * path, any other file goes to the object registered for interactive OLE drops.
 */
#include "host/clipboard/file_drop.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/menu_macro.h"
#include "kxcore/ole_drop_file.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/drop_files.h"

namespace {

// It is typed for the user, so that a line break in it would begin another command.
bool hasControlCharacter(std::wstring_view name) {
  // A line feed (0A) and the character 85 count, a no-break space (A0) doesn't.
  return std::any_of(name.begin(), name.end(),
                     [](wchar_t c) { return c < L' ' || (c >= L'\x7F' && c < L'\xA0'); });
}

}  // namespace

void FileDropHandler::dropFiles(const std::vector<BYTE>& list) {
  for (const std::wstring& file : filesOfDropList(list)) {
    if (kxutPathFindExtension(file.c_str()).compareNoCase(L".dwg") == 0) {
      if (hasControlCharacter(file))
        kxutPrintf(L"A drawing with a line break or the like in its name can't be inserted.\n");
      else
        kxedSendCommand((L"_INSERT\n" + file + L"\n").c_str());
      continue;
    }
    // When no object of this type is registered, the cast gives null and the file is passed over.
    auto* objects = dynamic_cast<CVrOleDropFileInteractive*>(
        Host::current().system.namedObjects.get(CVrOleDropFileInteractive::kName));
    if (objects) objects->dropFile(file);
  }
}
