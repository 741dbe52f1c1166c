/*
 * Finds the sheet set file that a drawing belongs to. The paths of the open sheet sets and of the
 * .dst files in the drawing's folder are gathered as candidates, and the first whose file has a
 * sheet for the drawing wins. Each candidate is read from disk for this, so an open one is judged
 * by what its file says now.
 */
#include "host/host.h"
#include "host/sheetset/sheet_sets.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// A file that can't be read or parsed counts as not holding the drawing, so one broken neighbor
// doesn't end the search.
bool holds(const std::wstring& path, const KxString& drawing) {
  try {
    return !readSheetSet(path)->sheetsOf(drawing.view()).empty();
  } catch (const SheetSetError&) {
    return false;
  }
}

}  // namespace

// One that the user has open, or else one that lies beside the drawing.
bool kxutGetSheetSetPath(const KxDbDatabase* drawing, KxString& path) {
  const KxString file = drawing ? drawing->getFilename() : KxString();
  if (file.isEmpty()) return false;
  KxArray<SMDatabase*> open;
  sheetSets().getOpenDatabases(open);
  std::vector<std::wstring> candidates;
  // Inserting at the front turns the order round: opened as a, then b, they are tried as b, a, and
  // before those of the folder.
  for (const SMDatabase* database : open) candidates.insert(candidates.begin(), database->file);
  const KxString folder = folderOf(file);
  for (const Files::Entry& entry : Host::current().machine.files.list(folder.view())) {
    KxString beside;
    kxutCombinePath(folder, entry.name.c_str(), beside);
    const bool isSheetSet = kxutPathFindExtension(beside).compareNoCase(L".dst") == 0;
    if (isSheetSet && !entry.isFolder) candidates.push_back(beside.kszPtr());
  }
  const auto found = std::find_if(candidates.begin(), candidates.end(),
                                  [&](const std::wstring& candidate) { return holds(candidate, file); });
  if (found == candidates.end()) return false;
  path = *found;
  return true;
}
