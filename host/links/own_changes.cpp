#include "host/links/own_changes.h"

#include "host/host.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/links/comma_separated.h"
#include "host/links/linked_cells.h"
#include "kxdb/data_link.h"
#include "strings/format.h"

namespace {

std::int64_t fingerprint(const SheetTexts& texts) {
  std::wstring all;
  for (const auto& [place, text] : texts)
    if (!text.empty()) all += text::format(L"%d %d %s\x1F", place.first, place.second, text);
  return static_cast<std::int64_t>(std::hash<std::wstring>()(all) | 1);
}

std::wstring textAt(const SheetTexts& texts, const std::pair<int, int>& place) {
  const auto found = texts.find(place);
  return found == texts.end() ? std::wstring() : found->second;
}

// What a list held, with its numbers written so.
LinkedSheet earlier(const SheetTexts& texts, const ListNumbers& writing) {
  LinkedSheet sheet{.texts = texts, .numbers = {}, .withoutResults = {}, .writing = writing};
  if (writing.decimal) readNumbers(sheet);
  return sheet;
}

// Where the list has told only now what 1.250 means in it, a cell that shows it as it was read then is no
// change.
SheetTexts changesSince(const SheetTexts& last, const LinkedSheet& now, const KxDbDataLink& link,
                        const LinkedCells& cells, const KxDbTable& table) {
  SheetTexts changes = cells.differencesFrom(earlier(last, now.writing), table);
  const auto decimal = static_cast<wchar_t>(link.lastFile().decimal);
  if (changes.empty() || decimal == 0 || decimal == now.writing.decimal) return changes;
  const SheetTexts asThen = cells.differencesFrom(earlier(last, {.decimal = decimal}), table);
  std::erase_if(changes, [&](const auto& cell) { return !asThen.contains(cell.first); });
  return changes;
}

}  // namespace

OwnChanges::OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
                       const LinkedSheet& sheet, LinkDirection direction) {
  const bool isRead = direction == LinkDirection::FromFile;
  // Tables of earlier drawings know nothing themselves.
  const SheetTexts* const ofAll = fingerprint(sheet.texts) == link.knownContents() ? &sheet.texts : nullptr;
  forEachRange(tables, link.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    const LinkedCells cells(source, linked);
    const SheetTexts* const last = linked.exchanged ? &*linked.exchanged->texts : ofAll;
    if (isRead && !last) return;  // it has yet to show the file
    const SheetTexts different = cells.differencesFrom(sheet, *table);
    if (different.empty()) return;
    const SheetTexts& written = Host::current().part<WrittenTexts>().byTable[table->objectId()];
    const SheetTexts own = last ? changesSince(*last, sheet, link, cells, *table) : different;
    const auto isWritten = [&](const std::pair<int, int>& place) {
      return written.contains(place) && written.at(place) == textAt(sheet.texts, place);
    };
    const auto isForeignAt = [&](const std::pair<int, int>& place) {
      return !isWritten(place) && (!last || textAt(*last, place) != textAt(sheet.texts, place));
    };
    const int firstColumn = cells.needed().leftColumn;
    for (const auto& [place, text] : different) {
      const std::wstring now = textAt(sheet.texts, place);
      // What U has taken back in the table alone is to leave the file too; reading brings it back.
      if (!own.contains(place) && (isRead || !isWritten(place))) continue;
      byTable[table->objectId()].emplace(place, text);
      // Where a row begins with something else, lines were put in or sorted: it may be that of another part.
      const bool isMoved = isForeignAt({place.first, firstColumn}), isForeign = isMoved || isForeignAt(place);
      areLinesMoved = areLinesMoved || isMoved;
      if (texts.emplace(place, text).first->second != text || isForeign) contested[place] = now;
    }
  });
}
