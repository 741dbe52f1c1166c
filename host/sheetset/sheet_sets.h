#pragma once

#include <set>

#include "host/sheetset/sheet_set.h"
#include "sheetset/open_sheet_sets.h"

class Commands;
class KxDbField;
enum class Letters;

// The sheet sets that are open: the user's and those that others have opened.
class SheetSets : public CVrSheetSetMgr {
 public:
  void getOpenDatabases(KxArray<SMDatabase*>& databases) const override;
  void getCurrentDatabase(SMDatabase*& database) const override;

  // For the user. One that is open already is read anew.
  const SMDatabase& open(const std::wstring& path);

  // For others.
  SMDatabase* lend(const std::wstring& path);
  void takeBack(const SMDatabase* database);

  // Fields read their sheet set again and again, so it is told once of each.
  void tellOfForeign(Letters letters, const std::wstring& path);

 private:
  std::set<std::wstring> foreign_;
  std::vector<std::unique_ptr<SMDatabase>> open_;  // in the order in which they were opened last
  std::vector<std::unique_ptr<SMDatabase>> lent_;
};

// Of the host that lives now.
SheetSets& sheetSets();

// The tools, the list of open sheet sets and the fields that show them.
void addSheetSets();
// Opens them.
void addSheetSetCommand(Commands& commands);
