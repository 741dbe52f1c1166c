/*
 * Lists the data links of a drawing, exchanges their data with the files in either direction, and
 * writes a table to a list file. For an exchange, askLinks turns a picked table, a name or a
 * keyword into link ids, which go to exchangeData with the direction. An empty list stands both
 * for giving up and for finding nothing, and where nothing was found the asking function has
 * already said so.
 */
#include "host/commands/data_link_command.h"

#include "host/commands/own_commands.h"
#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/number_signs.h"
#include "host/kxdb/references/link_connection.h"
#include "host/links/link_updates.h"
#include "host/links/pasted_link.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/list_file.h"

namespace {

std::vector<KxDbObjectId> linkOfAskedName(const KxDbDatabase& drawing) {
  KxString name;
  if (kxedGetString(true, L"Enter name of data link: ", name) != RTNORM) return {};
  // Upper and lower case don't matter, and the first link that fits is taken.
  for (const KxDbObjectId& id : linksOf(drawing))
    if (KxDbObjectPointer<KxDbDataLink>(id)->name().compareNoCase(name.view()) == 0) return {id};
  kxutComplain(L"There is no data link of this name.\n");
  return {};
}

std::vector<KxDbObjectId> askLinks(const KxDbDatabase& drawing) {
  KxGePoint3d point;
  // The capitals are the short forms, so K is enough for linKs while ALL is typed in full. Last
  // works although the prompt doesn't name it.
  kxedInitGet(0, L"Data linKs ALL Last");
  const int status = askForObjectAt(L"Select table or [Data link/all data linKs]: ", point);
  const std::wstring keyword = status == RTKWORD ? Host::current().prompts.lastInput : L"";
  if (keyword == L"Data") return linkOfAskedName(drawing);
  if (keyword == L"linKs" || keyword == L"ALL") {
    if (linksOf(drawing).empty()) kxutPrintf(L"The drawing has no data links.\n");
    return linksOf(drawing);
  }
  // Other statuses end without a word. An empty Enter goes on with no table, so that the user gets
  // the hint about ALL below.
  if (status != RTNORM && status != RTKWORD && status != RTNONE) return {};
  KxDbObjectId table = status == RTNORM ? entityOrTableAt(drawing, point, Selection::isOfKind<KxDbTable>,
                                                          lastAim(drawing, point))
                                        : KxDbObjectId();
  // Takes the newest entity whatever it is. If it is no table with links, the list stays empty and
  // the complaint follows.
  if (keyword == L"Last") table = newestEntity(drawing);
  std::vector<KxDbObjectId> links = linksOf(table);
  if (links.empty())
    kxutComplain(L"No table with linked cells was selected. ALL stands for all data links.\n");
  return links;
}

void updateDataLinks() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  KxString keyword;
  kxedInitGet(0, L"Update Write");
  // No drawing counts as cancelled, so the drawing is only used below when there is one.
  const int status =
      drawing ? kxedGetKword(L"Enter an option [Update data link/Write data link] <Update>: ", keyword)
              : RTCAN;
  if (status != RTNORM && status != RTNONE) return;
  // Enter leaves the keyword empty, which isn't Write, so reading from the files is the default.
  exchangeData(askLinks(*drawing), keyword == L"Write" ? LinkDirection::ToFile : LinkDirection::FromFile);
}

void listDataLinks() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const std::vector<KxDbObjectId> links = drawing ? linksOf(*drawing) : std::vector<KxDbObjectId>();
  if (links.empty()) kxutPrintf(L"The drawing has no data links. TABLE Link makes one.\n");
  for (const KxDbObjectId& id : links) {
    const KxDbObjectPointer<KxDbDataLink> link(id);
    kxutPrintf(L"%s: %s\n", link->name(), sourceText(*link));
  }
}

// As the session's user writes lists.
std::vector<std::vector<std::wstring>> textsOf(const KxDbTable& table) {
  // The rows are there from the start and only the columns are added: three rows of two columns
  // give three lists of two texts.
  std::vector<std::vector<std::wstring>> rows(static_cast<std::size_t>(table.numRows()));
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column)
      rows[static_cast<std::size_t>(row)].push_back(textForList(table, row, column, text::ownNumberSigns()));
  return rows;
}

void exportTable() {
  const std::vector<KxDbObjectId> chosen =
      Host::current().selection.ask(true, L"Select table: ", Selection::isOfKind<KxDbTable>);
  // Only the first chosen table is written. An empty choice becomes a null id, which the test
  // below catches.
  const KxDbObjectPointer<KxDbTable> table(chosen.empty() ? KxDbObjectId() : chosen.front());
  if (!table) {
    kxutComplain(L"No table was selected.\n");
    return;
  }
  FileQuestion question{
      .caption = L"Export table", .extension = L".csv", .offered = L"table.csv", .saves = true};
  const auto file = chooseFile(question);
  if (!file) return;
  // A failure to write comes as an exception and becomes a complaint, so the success message
  // appears only after writing.
  try {
    writeNewList(*file, textsOf(*table));
    kxutPrintf(L"The table was written to %s.\n", Machine::current().files.shown(*file));
  } catch (const std::exception& error) {
    kxutComplain(L"The table can't be written: %s.\n", text::fromUtf8(error.what()));
  }
}

}  // namespace

void addDataLinkCommand(Commands& commands) {
  // Hands the function that completes a pasted link to the session's PastedLinks, which can then
  // call it without knowing this command.
  Host::current().part<PastedLinks>().complete = completePastedLink;
  addOwnCommands(
      commands,
      {{L"DATALINK", listDataLinks}, {L"DATALINKUPDATE", updateDataLinks}, {L"TABLEEXPORT", exportTable}});
}
