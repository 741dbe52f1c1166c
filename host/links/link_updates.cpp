#include "host/links/link_updates.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <stdexcept>

#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/links/linked_cells.h"
#include "kxcore/print.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "platform/machine/clock.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "strings/characters.h"

namespace {

using Tables = std::vector<KxDbObjectPointer<KxDbTable>>;

Tables tablesOf(const KxDbDataLink& link, KxDb::OpenMode mode) {
  Tables tables;
  for (const KxDbObjectId& id : link.tableIds()) {
    if (id.isErased()) continue;
    tables.emplace_back(id, mode);
    if (!tables.back())
      throw std::runtime_error(tables.back().status() == Kstx::eOnLockedLayer
                                   ? "a table is on a locked layer"
                                   : "a table can't be changed now");
  }
  return tables;
}

std::int64_t fingerprint(const SheetTexts& texts) {
  std::wstring all;
  for (const auto& [place, text] : texts)
    if (!text.empty()) all += text::format(L"%d %d %s\x1F", place.first, place.second, text);
  return static_cast<std::int64_t>(std::hash<std::wstring>()(all) | 1);
}

// None when the file or a table can't be had, which the exchange says.
std::optional<std::int64_t> contentsNow(const KxDbDataLink& link, const LinkSource& source,
                                        const LinkedFileKind& kind) {
  try {
    const KxCellRange range = LinkedCells(source, link.objectId()).neededFor(tablesOf(link, KxDb::kForRead));
    return fingerprint(kind.read(source.file, source.sheet, range).texts);
  } catch (const std::runtime_error&) {
    return std::nullopt;
  }
}

// Cells that were filled earlier, or never, would replace what others have written since. None when the user
// doesn't want that.
std::unique_ptr<FileTurn> turnToWrite(const KxDbDataLink& link, const LinkSource& source,
                                      const LinkedFileKind& kind) {
  for (std::int64_t known = link.knownContents();;) {
    auto turn = std::make_unique<FileTurn>(Machine::current().files.real(source.file));
    const auto now = contentsNow(link, source, kind);
    if (!turn->isOurs() || !now || *now == known) return turn;
    known = *now;
    turn.reset();
    if (!confirmUnforeseen(
            text::format(L"The cells of data link %s were not updated since %s has changed. Do you want "
                         L"to replace what differs in the file?",
                         link.name(), source.file)))
      return nullptr;
  }
}

struct Exchange {
  std::size_t missing = 0;   // formulas of the file without results that could be taken
  std::wstring lastUnshown;  // the furthest cell of the file that no table has a place for
};

// Lists grow. Cells far away are notes of others.
KxCellRange withRoomToGrow(KxCellRange range, const LinkSource& source) {
  constexpr int kRows = 1000, kColumns = 100;
  range.bottomRow += kRows;
  range.rightColumn += kColumns;
  return source.cut(range);
}

// Answers the lower right corner of what it takes away, if there is any text.
std::wstring cutTo(const KxCellRange& range, LinkedSheet& sheet) {
  const auto isOutside = [&](const std::pair<int, int>& place) {
    return place.first > range.bottomRow || place.second > range.rightColumn;
  };
  int row = -1, column = -1;
  for (const auto& [place, text] : sheet.texts) {
    if (text.empty() || !isOutside(place)) continue;
    row = std::max(row, place.first);
    column = std::max(column, place.second);
  }
  std::erase_if(sheet.texts, [&](const auto& cell) { return isOutside(cell.first); });
  std::erase_if(sheet.withoutResults, isOutside);
  return row < 0 ? L"" : cellName(row, column);
}

Exchange exchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind,
                  LinkDirection direction) {
  const LinkedCells cells(source, link.objectId());
  const bool isFromFile = direction == LinkDirection::FromFile;
  const Tables tables = tablesOf(link, isFromFile ? KxDb::kForWrite : KxDb::kForRead);
  const KxCellRange range = cells.neededFor(tables);
  LinkedSheet sheet =
      kind.read(source.file, source.sheet, isFromFile ? withRoomToGrow(range, source) : range);
  const std::wstring lastUnshown = cutTo(range, sheet);
  SheetTexts changes;
  for (const auto& table : tables) {
    if (isFromFile) {
      cells.fill(*table, sheet);
      table->recompute(true);
    } else {
      changes.merge(cells.changesIn(*table, sheet));
    }
  }
  if (!changes.empty()) {
    kind.write(source.file, changes);
    sheet = kind.read(source.file, source.sheet, range);
  }
  link.setKnownContents(fingerprint(sheet.texts));
  return {sheet.withoutResults.size(), lastUnshown};
}

// The time stays that of the last success, from which others see that the file has changed since.
KxDbDataLinkUpdate outcome(const KxDbDataLink& link, LinkDirection direction, const std::wstring& error) {
  KxDbDataLinkUpdate update;
  update.direction = static_cast<int>(direction);
  update.status = error.empty() ? 0 : 1;
  update.error = error;
  if (error.empty())
    update.time = Machine::current().clock.universalDate();
  else
    link.getUpdateStatus(nullptr, &update.time, nullptr);
  return update;
}

// Whether all went well.
bool exchange(KxDbObjectId id, LinkDirection direction) {
  const bool isFromFile = direction == LinkDirection::FromFile;
  const KxDbObjectPointer<KxDbDataLink> link(id);
  if (!link) return false;
  const auto source = LinkSource::of(*link);
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  if (!kind || (!isFromFile && !kind->canBeWritten())) {
    kxutComplain(L"Data link %s: this can't be %s here: %s\n", link->name(),
                 isFromFile ? L"read" : L"written", link->connectionString());
    return false;
  }
  if (!isFromFile && source->isNamesake) {
    kxutComplain(L"Data link %s isn't written: its file is gone, and %s only has the same name.\n",
                 link->name(), source->file);
    return false;
  }
  std::unique_ptr<FileTurn> turn;
  if (!isFromFile && !(turn = turnToWrite(*link, *source, *kind))) return false;
  if (link->upgradeOpen() != Kstx::eOk) return false;
  std::wstring error;
  Exchange done;
  try {
    if (turn && !turn->isOurs()) throw std::runtime_error("others have been writing the file for too long");
    done = exchange(*link, *source, *kind, direction);
  } catch (const std::runtime_error& reason) {
    error = text::fromUtf8(reason.what());
  }
  turn.reset();
  link->setUpdateStatus(outcome(*link, direction, error));
  if (error.empty())
    kxutPrintf(L"Data link %s: %s\n", link->name(), isFromFile ? L"updated." : L"written.");
  else
    kxutComplain(L"Data link %s failed, %s: %s\n", link->name(), error.c_str(), source->file.c_str());
  if (!done.lastUnshown.empty())
    kxutPrintf(L"The file has more than the linked cells can show: it goes on to %s.\n",
               done.lastUnshown.c_str());
  if (done.missing > 0)
    kxutPrintf(
        L"Formulas of the file that have no results yet: %d. Their cells keep their texts until a "
        L"spreadsheet "
        L"program has saved the file.\n",
        done.missing);
  return error.empty();
}

}  // namespace

void exchangeData(const std::vector<KxDbObjectId>& links, LinkDirection direction) {
  bool isDone = true;
  for (const KxDbObjectId& link : links) isDone &= exchange(link, direction);
  if (!isDone) Machine::current().user.hasFailed = true;
  // What follows relies on the files as they are written now.
  if (!isDone && direction != LinkDirection::FromFile) stopTyping(GoesOn::WithTheCommand);
  constexpr int kOnDemand = 32;
  if (!links.empty() && direction == LinkDirection::FromFile)
    vrdbEvaluateFields(links.front().database(), kOnDemand, true);
}

std::vector<KxDbObjectId> linksOf(KxDbObjectId id, const KxCellRange& range) {
  std::vector<KxDbObjectId> links;
  const KxDbObjectPointer<KxDbTable> table(id);
  if (!table) return links;
  for (const KxDbTableLink& linked : table->links())
    if ((range == KxCellRange() || doRangesMeet(linked.range, range)) &&
        std::find(links.begin(), links.end(), linked.link) == links.end())
      links.push_back(linked.link);
  return links;
}

std::vector<KxDbObjectId> linksOf(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId());
  KxDbObjectId id;
  if (!named || named->getAt(kKxDbDataLinks, id) != Kstx::eOk) return {};
  std::vector<KxDbObjectId> links;
  const KxDbObjectPointer<KxDbDictionary> dictionary(id);
  if (dictionary)
    for (const KxDbDictionaryEntry& entry : dictionary->entries())
      if (entry.id.objectClass() == KxDbDataLink::desc()) links.push_back(entry.id);
  return links;
}
