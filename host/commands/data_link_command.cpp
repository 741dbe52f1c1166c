#include "host/commands/data_link_command.h"

#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/links/link_updates.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "kxdb/table.h"

namespace {

std::vector<KxDbObjectId> linkOfAskedName(const KxDbDatabase& drawing) {
  KxString name;
  if (kxedGetString(true, L"Enter name of data link: ", name) != RTNORM) return {};
  for (const KxDbObjectId& id : linksOf(drawing))
    if (KxDbObjectPointer<KxDbDataLink>(id)->name().compareNoCase(name.view()) == 0) return {id};
  kxutPrintf(L"There is no data link of this name.\n");
  return {};
}

std::vector<KxDbObjectId> askLinks(const KxDbDatabase& drawing) {
  KxGePoint3d point;
  kxedInitGet(0, L"Data linKs Last");
  const int status = kxedGetPoint(nullptr, L"Select table or [Data link/all data linKs]: ", point);
  const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
  if (keyword == L"Data") return linkOfAskedName(drawing);
  if (keyword == L"linKs") return linksOf(drawing);
  if (status != RTNORM && status != RTKWORD) return {};
  KxDbObjectId table = entityAt(drawing, point);
  if (keyword == L"Last") {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId());
    table = space->entityIds().isEmpty() ? KxDbObjectId() : space->entityIds().last();
  }
  std::vector<KxDbObjectId> links = linksOf(table);
  if (links.empty()) kxutPrintf(L"No table with linked cells was selected.\n");
  return links;
}

void updateDataLinks() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxString keyword;
  kxedInitGet(0, L"Update Write");
  const int status =
      drawing ? kxedGetKword(L"Enter an option [Update data link/Write data link] <Update>: ", keyword)
              : RTCAN;
  if (status != RTNORM && status != RTNONE) return;
  exchangeData(askLinks(*drawing), keyword == L"Write" ? LinkDirection::ToFile : LinkDirection::FromFile);
}

}  // namespace

void addDataLinkCommand(Commands& commands) {
  addOwnCommands(commands, {{L"DATALINKUPDATE", updateDataLinks}});
}
