/*
 * Keeps the sheet sets that are open and connects them to the host. Those that the user opens with
 * LOADSHEETS and those lent through the tools stand in separate lists, so closing a lent one
 * leaves the user's alone. addSheetSets makes the object that sheetSets() hands out, so it has to
 * run before the first use of that.
 */
#include "host/sheetset/sheet_sets.h"

#include <algorithm>

#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/foreign_letters.h"
#include "host/kxcore/system.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/sheetset/field_evaluator.h"
#include "host/sheetset/tools.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"

namespace {

std::unique_ptr<SheetSets> current;

void loadSheets() {
  KxString name, path;
  if (kxedGetString(1, L"Enter name of sheet set file: ", name) != RTNORM || name.isEmpty()) return;
  if (kxutPathFindExtension(name).isEmpty()) name += L".dst";
  if (kxedFindFile(name, path) != RTNORM) {
    kxedComplain(L"File not found.\n");
    return;
  }
  try {
    kxutPrintf(L"Sheet set \"%s\" is open.\n", sheetSets().open(path.kszPtr()).sheetSet.text(L"Name"));
  } catch (const SheetSetError& error) {
    kxutComplain(L"%s\n", error.reason);
  }
}

}  // namespace

void SheetSets::getOpenDatabases(KxArray<SMDatabase*>& databases) const {
  for (const auto& database : open_) databases.append(database.get());
}

void SheetSets::getCurrentDatabase(SMDatabase*& database) const {
  // The one opened or reopened last, as open() appends; null when none is open.
  database = open_.empty() ? nullptr : open_.back().get();
}

const SMDatabase& SheetSets::open(const std::wstring& path) {
  // Read before the old one goes, so a file that fails to read leaves the open one in place. Once
  // it is replaced, pointers to the old one from getOpenDatabases are dead.
  auto database = readSheetSet(path);
  std::erase_if(
      open_, [&](const auto& known) { return Machine::current().files.isSame(known->file, database->file); });
  return *open_.emplace_back(std::move(database));
}

SMDatabase* SheetSets::lend(const std::wstring& path) {
  // When the reading throws, neither the list nor the ledger gets an entry. Each call makes a
  // database of its own, even for the same path, and each needs its own takeBack.
  SMDatabase* database = lent_.emplace_back(readSheetSet(path)).get();
  Machine::current().ledger.take(L"sheet set");
  return database;
}

void SheetSets::takeBack(const SMDatabase* database) {
  // The search goes by address, so a database from open(), or one given back already, isn't found
  // and is recorded as a fault.
  if (std::erase_if(lent_, [&](const auto& known) { return known.get() == database; }))
    Machine::current().ledger.give(L"sheet set");
  else
    Machine::current().faults.add(L"A sheet set was closed that its closer had not opened.");
}

void SheetSets::tellOfForeign(Letters letters, const std::wstring& path) {
  // With the right letters the path is forgotten, so a file that turns foreign again is told
  // again.
  if (letters == Letters::Right)
    foreign_.erase(path);
  else if (foreign_.insert(path).second)
    ::tellOfForeign(letters, path);
}

SheetSets& sheetSets() { return *current; }

void addSheetSets() {
  current = std::make_unique<SheetSets>();
  Host& host = Host::current();
  host.rx.registry.atPut(SMTools::kName, &sheetSetTools());
  // The manager still belongs to current; the host gets a bare pointer to it.
  host.system.namedObjects.add(CVrSheetSetMgr::kName, current.get());
  host.fieldEvaluators.byName[L"AcSm"] = evaluateSheetSetField;
}

void addSheetSetCommand(Commands& commands) { addOwnCommands(commands, {{L"LOADSHEETS", loadSheets}}); }
