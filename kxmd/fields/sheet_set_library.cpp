/*
 * Gives access to sheet set databases, reusing those that the application has open and opening
 * others on demand. All of them share one list: the host's come first, and ofHost_ marks where the
 * library's own begin. That boundary decides what the destructor closes.
 */
#include "fields/sheet_set_library.h"

#include <algorithm>

#include "afx/file.h"
#include "kxbase/registry.h"
#include "kxcore/paths.h"
#include "sheetset/open_sheet_sets.h"

namespace {

const CVrSheetSetMgr* openSheetSets() {
  CVrSystem* system = CVrSystem::instance();
  CVrNamedObjects* objects = system ? system->vrNamedObjects() : nullptr;
  return objects ? static_cast<CVrSheetSetMgr*>(objects->get(CVrSheetSetMgr::kName)) : nullptr;
}

// The extension is tested first, so other files aren't opened at all. The trial handle closes on
// return, before the real opening.
bool isReadableSheetSet(const KxString& file) {
  CFile readable;
  return kxutPathFindExtension(file).compareNoCase(L".dst") == 0 && readable.Open(file, CFile::modeRead);
}

}  // namespace

SMTools* hostSheetSetTools() { return SMTools::cast(kxrxSysRegistry()->at(SMTools::kName)); }

SheetSetLibrary::SheetSetLibrary()
    : tools(hostSheetSetTools()), manager_(tools ? tools->getSheetSetManager() : nullptr) {
  if (const CVrSheetSetMgr* open = tools ? openSheetSets() : nullptr) open->getOpenDatabases(databases_);
  ofHost_ = databases_.length();
}

SheetSetLibrary::~SheetSetLibrary() {
  // With two databases at the start and one opened later, only index 2 is closed. This runs before
  // manager_ is released, as closing needs the manager.
  for (int i = ofHost_; i < databases_.length(); ++i) tools->closeDatabase(manager_.get(), databases_[i]);
}

SMDatabase* SheetSetLibrary::current() const {
  SMDatabase* database = nullptr;
  if (const CVrSheetSetMgr* open = tools ? openSheetSets() : nullptr) open->getCurrentDatabase(database);
  return database;
}

SMDatabase* SheetSetLibrary::find(const KxString& file) const {
  const auto found = std::find_if(databases_.begin(), databases_.end(), [&](const SMDatabase* database) {
    return tools->getDatabaseFileName(database).compareNoCase(file.view()) == 0;
  });
  return found == databases_.end() ? nullptr : *found;
}

SMDatabase* SheetSetLibrary::open(const KxString& file) {
  // Avoids opening a file twice. Without tools the list is empty, so find never reaches the null
  // pointer.
  if (SMDatabase* known = find(file)) return known;
  if (!manager_ || !isReadableSheetSet(file)) return nullptr;
  try {
    SMDatabase* database = tools->openDatabase(manager_.get(), file);
    if (database) databases_.append(database);
    return database;
  } catch (...) {  // the host doesn't say what it throws for a damaged file
    return nullptr;
  }
}
