#include "host/links/own_changes.h"

#include <algorithm>
#include <set>

#include "host/kxdb/entities/exchanged_texts.h"
#include "host/links/cells_around.h"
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
  const SheetTexts asThen = differencesSince(last, link, cells, table);
  std::erase_if(changes, [&](const auto& cell) { return !asThen.contains(cell.first); });
  return changes;
}

}  // namespace

OwnChanges::OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
                       const SheetReading& file, LinkDirection direction)
    : link_(link), source_(source), isRead_(direction == LinkDirection::FromFile) {
  // Tables of earlier drawings know nothing themselves.
  const bool isKnown = fingerprint(file.sheet.texts) == link.knownContents();
  forEachRange(tables, link.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    if (linked.exchanged || isKnown)
      addKnown(*table, linked, linked.exchanged ? *linked.exchanged->texts : file.sheet.texts, file);
    else if (!isRead_)  // it has yet to show the file
      for (const auto& [place, text] : LinkedCells(source, linked).differencesFrom(file.sheet, *table))
        add(table->objectId(), place, text, true, file.sheet);
  });
}

void OwnChanges::add(KxDbObjectId table, const std::pair<int, int>& place, const std::wstring& text,
                     bool isContested, const LinkedSheet& sheet) {
  byTable[table].emplace(place, text);
  if (texts.emplace(place, text).first->second != text || isContested)
    contested[place] = textAt(sheet.texts, place);
}

void OwnChanges::addKnown(const KxDbTable& table, const KxDbTableLink& linked, const SheetTexts& last,
                          const SheetReading& file) {
  const LinkedCells cells(source_, linked);
  const KxCellRange shown = cells.needed();
  const CellsAround around(table, linked.range, shown);
  const bool isLinkedAgain = linked.exchanged && linked.exchanged->isLinkedAgain;
  SheetTexts before = isLinkedAgain ? SheetTexts() : writtenFrom(link_, table.objectId());
  before.insert(last.begin(), last.end());
  SheetMoves moves(before, file.whole, shown, around.used());
  if (!around.mayMove(moves)) moves.stay();
  ranges_[{table.objectId(), {linked.range.topRow, linked.range.leftColumn}}] = {moves, shown,
                                                                                 moves.moved(last)};

  const SheetTexts different = LinkedCells(source_, linked, moves).differencesFrom(file.sheet, table);
  SheetTexts changes = isLinkedAgain ? SheetTexts() : changesSince(last, file.sheet, link_, cells, table);
  std::erase_if(changes, [&](const auto& cell) {
    const auto now = moves.to(cell.first);
    return now && !different.contains(*now);
  });
  const std::vector<std::wstring> sentences = around.homeless(moves, changes, before, file.whole);
  homeless.insert(homeless.end(), sentences.begin(), sentences.end());
  for (const std::wstring& sentence : around.doubtful(moves, before, file.whole))
    doubtful.push_back(sentence);

  const SheetTexts own = moves.moved(changes), known = moves.moved(last),
                   written = moves.moved(writtenFrom(link_, table.objectId()));
  for (const auto& [place, text] : different) {
    const std::wstring now = textAt(file.sheet.texts, place);
    const auto ours = written.find(place);
    const bool isOurs = ours != written.end() && ours->second == now;
    // What U has taken back in the table alone is to leave the file too; reading brings it back.
    if (own.contains(place) || (isOurs && !isRead_))
      add(table.objectId(), place, text, !moves.isSureOf(place) || (!isOurs && textAt(known, place) != now),
          file.sheet);
  }
}

void OwnChanges::follow(const LinkedTables& tables) const {
  forEachRange(tables, link_.objectId(),
               [&](const auto& table, const KxDbTableLink& linked) { follow(*table, linked); });
}

void OwnChanges::follow(KxDbTable& open, const KxDbTableLink& linked) const {
  const auto found = ranges_.find({open.objectId(), {linked.range.topRow, linked.range.leftColumn}});
  if (found == ranges_.end()) return;
  const auto& [moves, shown, known] = found->second;
  if (areInPlace(moves.rows()) && areInPlace(moves.columns())) return;
  CellsAround(open, linked.range, shown).follow(open, moves);
  const bool isLinkedAgain = linked.exchanged && linked.exchanged->isLinkedAgain;
  open.setExchanged(linked.range, std::make_shared<const ExchangedTexts>(known, isLinkedAgain));
}

bool OwnChanges::hasMoved(KxDbObjectId table) const {
  return std::any_of(ranges_.begin(), ranges_.end(), [&](const auto& range) {
    return range.first.first == table && range.second.moves.areFilledMoved();
  });
}

SheetTexts differencesSince(const SheetTexts& last, const KxDbDataLink& link, const LinkedCells& cells,
                            const KxDbTable& table) {
  const ListNumbers writing{.decimal = static_cast<wchar_t>(link.lastFile().decimal)};
  return cells.differencesFrom(earlier(last, writing), table);
}

SheetTexts writtenFrom(const KxDbDataLink& link, KxDbObjectId table) {
  for (const KxDbWrittenTexts& written : link.fileChanges().ofTables)
    if (written.table == table) return *written.texts->texts;
  return {};
}

void setWritten(KxDbDataLink& open, KxDbObjectId table, const SheetTexts& texts) {
  KxDbFileChanges changes;
  for (const KxDbWrittenTexts& written : open.fileChanges().ofTables)
    if (!(written.table == table)) changes.ofTables.append(written);
  if (!texts.empty()) changes.ofTables.append({table, std::make_shared<const ExchangedTexts>(texts)});
  open.setFileChanges(changes);
}
