/*
 * Asks for cells, data links, formulas and blocks, and applies the answers to a table. Only
 * askCells checks a range against the table, so the functions that change cells rely on ranges
 * that lie within it. askLink finds or makes a data link but just returns it together with the
 * table and the cells. New links, and old ones that may have a wrong file, both get their
 * connection through connect.
 */
#include "host/commands/cell_operations.h"

#include <algorithm>

#include "host/commands/block_commands.h"
#include "host/commands/typed_names.h"
#include "host/files/named_file.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/keywords.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/fields/typed_formula.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/references/link_connection.h"
#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/linked_files.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/link_file.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::optional<KxString> askText(const wchar_t* prompt, bool allowsBlanks) {
  KxString text;
  // Any status but RTNORM gives none. askLink, askFormula and askCellBlock turn that into an empty
  // text, so that cancelling and an empty answer end them alike.
  return kxedGetString(allowsBlanks, prompt, text) == RTNORM ? std::optional(text) : std::nullopt;
}

// A cell such as B3, or two with a colon between them.
std::optional<KxCellRange> askCells(const KxDbTable& table, const wchar_t* prompt) {
  const auto typed = askText(prompt);
  if (!typed) return std::nullopt;
  const auto range = parseCells(halfWidth(typed->view()));
  // The bottom right corner is enough to test, because a table that has it also has the cells
  // above it and to its left.
  if (range && table.has(range->bottomRow, range->rightColumn)) return range;
  kxutComplain(L"The table has no such cells.\n");
  return std::nullopt;
}

// What a linked cell gets can be written to its file, if that is of such a kind.
bool isCellLocked(const KxDbTable& table, const KxCellRange& cell) {
  // Only the first cell of the range is looked at. One that can't be edited and has no link, or a
  // link to a file of no known kind, counts as locked.
  if (table.isContentEditable(cell.topRow, cell.leftColumn)) return false;
  const KxDbObjectPointer<KxDbDataLink> link(table.getDataLink(cell.topRow, cell.leftColumn));
  const auto source = link ? LinkSource::of(*link) : std::nullopt;
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  return !kind || !kind->canBeWritten();
}

namespace {

KxDbObjectPointer<KxDbDictionary> dataLinks(const KxDbDatabase& drawing) {
  // Opened for writing, because a missing dictionary of links is added to it below.
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
  KxDbDictionary* links = nullptr;
  if (named->getAt(kKxDbDataLinks, links, KxDb::kForWrite) == Kstx::eOk)
    return KxDbObjectPointer<KxDbDictionary>(links);
  KxDbObjectPointer<KxDbDictionary> made(new KxDbDictionary);
  named->setAt(kKxDbDataLinks, made.get());
  return made;
}

// The file counts from the drawing. One that isn't there, and a name with "./", count from where the user is.
void connect(KxDbDataLink& link, const KxString& typed) {
  const auto fileIn = [](const KxString& connection) {
    return connection.view().substr(0, lengthOfFile(connection.view()));
  };
  // The typed text has to be in the link first, since wholeConnection works from the link.
  link.setConnectionString(typed);
  KxString whole = wholeConnection(link);
  std::wstring file = Machine::current().files.fromStart(fileIn(typed));
  // The search is the last resort. If it finds nothing either, the connection that counts from the
  // drawing stays.
  if (file.empty() && !Machine::current().files.exists(fileIn(whole)))
    file = findNamedFile(fileIn(typed), L"");
  // The sheet and range are carried over. If the file part of data.xlsx!Sheet1!A1:C5 is its first
  // 9 characters, !Sheet1!A1:C5 goes behind the path that was found.
  if (!file.empty()) whole = file + std::wstring(typed.view().substr(fileIn(typed).size()));
  link.setConnectionString(whole);
  // What is remembered of the former file and its last exchange is cleared, so that it isn't taken
  // for something about the new one.
  link.setLastFile({});
  link.setUpdateStatus({});
  link.setFileWay({});
}

constexpr const wchar_t* kFilePrompt = L"Enter file[!sheet[!range]]: ";

// A link that couldn't be read may have got a wrong file. Enter keeps it. False when the user cancels.
bool askUnreadFile(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDataLink> link(id, KxDb::kForWrite);
  if (!link) return false;
  int direction = 0;  // of the last exchange, if there was one
  link->getUpdateStatus(&direction, nullptr, nullptr);
  const auto source = LinkSource::of(*link);
  const bool isThere = source && !source->isNamesake && Machine::current().files.isFile(source->file);
  // The question is left out only when the file is there and no mere namesake, data has been
  // exchanged before, and the update status is 0.
  if (isThere && direction != 0 && kxdbGetDatalinkUpdateStatus(link.get()) == 0) return true;
  kxutPrintf(L"Data link %s may need another file than %s. Enter keeps this one.\n", link->name(),
             link->connectionString());
  KxString file;
  const int status = kxedGetString(true, kFilePrompt, file);
  if (status == RTNORM && !file.isEmpty()) connect(*link, file);
  return status == RTNORM || status == RTNONE;
}

}  // namespace

CellsToLink askLink(KxDbTable& table, const KxCellRange& cells) {
  KxString name = askText(L"Enter name of data link: ", true).value_or(L"");
  if (withoutOuterBlanks(name).isEmpty()) return {};
  const auto linkNamed = [&](const KxString& wanted) {
    return entryOf(namedDictionary(*table.database(), kKxDbDataLinks), wanted);
  };
  // A link whose name has blanks around it can still be reached as typed. A new one gets the name
  // without them.
  if (linkNamed(name).isNull()) name = withoutOuterBlanks(name);
  KxDbObjectId id = linkNamed(name);
  if (!id.isNull()) {
    const std::vector<KxDbObjectId> inUse = linksOf(*table.database());
    // A link can stand in the dictionary without being listed by linksOf. The user is then told
    // which file it brings along, as he may have meant a new one.
    const bool isListed = std::find(inUse.begin(), inUse.end(), id) != inUse.end();
    if (!askUnreadFile(id)) return {};
    if (!isListed)
      kxutPrintf(L"%s goes on with %s, as before. Another file needs another name.\n", name,
                 KxDbObjectPointer<KxDbDataLink>(id)->connectionString());
  } else {
    // Asked before anything is made, so that giving up leaves no empty link in the drawing.
    const KxString file = askText(kFilePrompt, true).value_or(L"");
    if (file.isEmpty()) return {};
    const KxDbObjectPointer<KxDbDataLink> made(new KxDbDataLink);
    made->setName(name);
    made->setDataAdapterId(L"AcExcel");
    // The link joins the drawing before connect is called, which finds files relative to it, and
    // before its id is taken.
    dataLinks(*table.database())->setAt(name, made.get());
    connect(*made, file);
    id = made->objectId();
  }
  return {id, table.objectId(), cells};
}

void detachLinks(KxDbTable& table, const KxCellRange& cells) {
  // Both ends are included: B2:C4 is three rows of two columns, so six cells are gone through.
  for (int row = cells.topRow; row <= cells.bottomRow; ++row)
    for (int column = cells.leftColumn; column <= cells.rightColumn; ++column)
      table.removeDataLink(row, column);
}

void askFormula(KxDbTable& table, const KxCellRange& cells, const wchar_t* function) {
  if (!table.isContentEditable(cells.topRow, cells.leftColumn))
    return void(kxutComplain(L"The cell is locked.\n"));
  const KxString typed =
      askText(function ? L"Enter cells, such as B2:C4: " : L"Enter formula, such as B2*2 or B3: ", !function)
          .value_or(L"");
  if (typed.isEmpty()) return;
  // A leading equals sign is dropped here and put back when writing, so =B2*2 and B2*2 come to the
  // same. With the function Sum, B2:C4 is written as =Sum(B2:C4).
  const std::wstring formula(typed.view().substr(typed.view().starts_with(L'=') ? 1 : 0));
  const std::wstring whole = function ? text::format(L"%s(%s)", function, formula) : formula;
  // Read on trial first, so that a formula with a problem leaves the cell as it was.
  const TypedFormula read(whole);
  if (!read.problem.empty()) return void(kxutComplain(L"%s\n", read.problem));
  writeTyped(table, cells.topRow, cells.leftColumn, 0, L"=" + whole);
  table.growRows(cells.topRow, cells.topRow);
}

void askCellBlock(KxDbTable& table, const KxCellRange& cells) {
  const KxString name = askText(L"Enter name of block: ", true).value_or(L"");
  if (name.isEmpty()) return;
  const KxDbObjectId block = findBlock(*table.database(), name);
  if (block.isNull()) return void(kxutComplain(L"No block is named \"%s\".\n", name));
  for (int row = cells.topRow; row <= cells.bottomRow; ++row)
    for (int column = cells.leftColumn; column <= cells.rightColumn; ++column) {
      // Merged cells get the block once, in their first cell. If B2:C3 is merged, four cells are
      // visited and only B2 passes. A range that doesn't contain that first cell puts nothing
      // there.
      const KxCellRange merged = blockAt(table, row, column);
      const bool isFirst = merged.topRow == row && merged.leftColumn == column;
      if (isFirst && table.isContentEditable(row, column))
        table.setBlockTableRecordId(row, column, table.createContent(row, column, -1), block);
    }
}
