/*
 * Finds out what tables show that their list doesn't, and whether the list has changed in the same
 * cells. For a range whose last common texts are known, the rows of then are paired with those of
 * now, and all texts are carried to the present places before they are compared. The pairing of
 * each such range is kept, so that follow can later move the rows of the open tables in the same
 * way. Doubts are gathered on the way as sentences, and contested cells with the text of the file.
 */
#include "host/links/own_changes.h"

#include <algorithm>
#include <set>

#include "host/kxdb/entities/exchanged_texts.h"
#include "host/links/comma_separated.h"
#include "host/links/linked_cells.h"
#include "host/links/list_notation.h"
#include "host/links/moved_columns.h"
#include "host/links/row_questions.h"
#include "kxdb/data_link.h"
#include "strings/format.h"

namespace {

std::int64_t fingerprint(const SheetTexts& texts) {
  // Empty texts are left out, so a cell that was emptied counts like one that never was there.
  // Places and separators keep equal texts in other cells apart, and the set lowest bit keeps the
  // result from being 0.
  std::wstring all;
  for (const auto& [place, text] : texts)
    if (!text.empty()) all += text::format(L"%d %d %s\x1F", place.first, place.second, text);
  return static_cast<std::int64_t>(std::hash<std::wstring>()(all) | 1);
}

// What a list held, with its numbers written so.
LinkedSheet earlier(const SheetTexts& texts, const ListNumbers& writing) {
  LinkedSheet sheet{.texts = texts, .numbers = {}, .withoutResults = {}, .writing = writing};
  // Without a known sign before decimals, the texts are kept but no numbers are read from them.
  if (writing.decimal) readNumbers(sheet);
  return sheet;
}

// Where the list has told only now what 1.250 means in it, a cell that shows it as it was read then is no
// change.
SheetTexts changesSince(const SheetTexts& asRead, const SheetTexts& last, const LinkedSheet& now,
                        const KxDbDataLink& link, const LinkedCells& cells, const KxDbTable& table) {
  SheetTexts changes = cells.differencesFrom(earlier(last, now.writing), table);
  const auto decimal = static_cast<wchar_t>(link.lastFile().decimal);
  const bool isSame = decimal == now.writing.decimal && !now.writing.isWrittenAnew;
  // With no sign kept from then, or with the same notation as then, a second comparison could tell
  // nothing more.
  if (changes.empty() || decimal == 0 || isSame) return changes;
  const SheetTexts asThen = cells.differencesFrom(heldThen(asRead, link), table);
  // A change has to differ under both readings. If 1.250 was read as 1250 and now means 1.25, a
  // cell with 1250 differs from the present reading alone and is dropped.
  std::erase_if(changes, [&](const auto& cell) { return !asThen.contains(cell.first); });
  return changes;
}

}  // namespace

OwnChanges::OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
                       const SheetReading& file, LinkDirection direction)
    : link_(link), source_(source), isRead_(direction == LinkDirection::FromFile) {
  // Tables of earlier drawings know nothing themselves.
  const bool isKnown = fingerprint(file.sheet.texts) == link.knownContents();
  // A range without exchanged texts can still use those of the file if the file is the one that
  // the link knows. Otherwise nobody can say who changed what: for writing, all differences are
  // contested, and for reading none is noted.
  forEachRange(tables, link.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    if (linked.exchanged || isKnown)
      addKnown(*table, linked, linked.exchanged ? *linked.exchanged->texts : file.sheet.texts, file);
    else if (!isRead_)  // it has yet to show the file
      for (const auto& [place, text] : LinkedCells(source, linked).differencesFrom(file.sheet, *table))
        add(table->objectId(), place, text, true, file.sheet);
  });
  // This waits until all ranges have been visited, so that one sentence covers the numbers of all
  // of them.
  if (!countedAnew_.empty()) aboutMeaning.push_back(toldOf(countedAnew_, file.sheet.writing));
}

void OwnChanges::add(KxDbObjectId table, const std::pair<int, int>& place, const std::wstring& text,
                     bool isContested, const LinkedSheet& sheet) {
  byTable[table].emplace(place, text);
  // The first text of a place is kept. If one table says 5 and another 6, emplace returns the 5,
  // the comparison fails and the place is contested, while byTable has both.
  if (texts.emplace(place, text).first->second != text || isContested)
    contested[place] = textAt(sheet.texts, place);
}

namespace {

// As the file had them. A row is also known by the words that the table shows, where these are others.
ListRows rowsBefore(const SheetTexts& listed, const SheetTexts& shown, const CellPlaces& numbers,
                    const KxCellRange& cells) {
  ListRows rows = listRows(listed, numbers, cells);
  // Rows below the range are cut off here, so that the result has one row for each row of the
  // range. RowMoves takes its number of places from that.
  rows.resize(static_cast<std::size_t>(cells.bottomRow - cells.topRow + 1));
  const ListRows present = listRows(shown, numbers, cells);
  for (std::size_t row = 0; row < rows.size(); ++row)
    if (present[row].hasWords() && present[row].words != rows[row].words)
      rows[row].typed = present[row].words;
  return rows;
}

ListRows rowsNow(const SheetReading& file, const KxCellRange& cells) {
  CellPlaces numbers;
  for (const auto& [place, number] : file.sheet.numbers) numbers.insert(place);
  // The whole sheet is used, not only what the cells have room for, so that rows which have gone
  // below the range can still be seen.
  return listRows(file.whole, numbers, cells);
}

// By the places that their rows have now.
SheetTexts moved(const SheetTexts& texts, const RowMoves& moves, int firstRow, bool isFoundOnly) {
  // With firstRow 3, a text in row 5 belongs to row 2 of the list; if that is at 4 now, the text
  // goes to row 7. With isFoundOnly, texts of rows that were merely given some free place are
  // dropped.
  SheetTexts moved;
  for (const auto& [place, text] : texts)
    if (const int row = place.first - firstRow; !isFoundOnly || moves.isFound(row))
      moved[{firstRow + moves.to(row), place.second}] = text;
  return moved;
}

}  // namespace

// The order matters: the rows are paired first, then questions are asked, which may undo the
// moves, and only then are texts carried to their new places and compared.
void OwnChanges::addKnown(const KxDbTable& table, const KxDbTableLink& linked, const SheetTexts& asRead,
                          const SheetReading& file) {
  const auto inPresentNotation = [&](const SheetTexts& then) {
    const ListNumbers& writing = file.sheet.writing;
    return writing.isWrittenAnew ? asWrittenNow(then, file.whole, writing, link_) : then;
  };
  const SheetTexts last = inPresentNotation(asRead);
  const LinkedCells cells(source_, linked);
  const KxCellRange shown = cells.needed();
  const int firstRow = shown.topRow, count = shown.bottomRow - firstRow + 1;
  const SheetTexts changes = changesSince(asRead, last, file.sheet, link_, cells, table),
                   written = writtenFrom(link_, table.objectId());
  SheetTexts listed = inPresentNotation(written), inTable = changes;
  // Inserting keeps what is there already, so written texts and changes win over the last common
  // ones, which fill the gaps.
  listed.insert(last.begin(), last.end());
  inTable.insert(last.begin(), last.end());
  const ListRows before = rowsBefore(listed, inTable, cells.numbersShownAs(listed, table), shown),
                 now = rowsNow(file, shown);

  const RowsBeside beside(table, linked.range, count);
  // A row is used if the table has something beside it or a change in it. The search keeps such
  // rows together with their surroundings even where the list has nothing in them.
  std::vector<bool> isUsed;
  for (int row = 0; row < count; ++row) isUsed.push_back(beside.isAnythingBeside(row));
  for (const auto& [place, text] : changes) isUsed[static_cast<std::size_t>(place.first - firstRow)] = true;
  RowMoves moves(before, now, isUsed);
  // The texts go in as they were, not in the present notation, because countedAnew compares what
  // they meant then with what they mean now.
  SheetTexts lastInFile = written;
  lastInFile.insert(asRead.begin(), asRead.end());
  countedAnew_.merge(countedAnew(moved(lastInFile, moves, firstRow, false), file.sheet, link_));
  const std::wstring column = movedColumn(before, shown, file, moves, link_.lastFile());
  if (moves.haveChanged() || !column.empty()) {
    std::set<int> changed;
    // A change that the file already has at the new place of its row needs no question.
    for (const auto& [place, text] : changes)
      if (const int row = place.first - firstRow;
          textAt(file.whole, {firstRow + moves.to(row), place.second}) != text)
        changed.insert(row);
    const RowQuestions questions(table, beside, before, now, moves, changed);
    // This may reset the moves, so the differences below must be taken after it.
    if (moves.haveChanged()) askAboutRows(beside, questions, before, moves);
    if (!column.empty() && questions.isListNeeded()) addColumn(column, file.sheet.columns);
  }

  // Changes of rows that weren't found are left out of own, as there is no place in the file that
  // they surely belong to.
  const SheetTexts different = LinkedCells(source_, linked, moves).differencesFrom(file.sheet, table),
                   own = moved(changes, moves, firstRow, true), known = moved(last, moves, firstRow, true),
                   ours = moved(written, moves, firstRow, true);
  for (const auto& [place, text] : different) {
    const std::wstring inFile = textAt(file.sheet.texts, place);
    const auto found = ours.find(place);
    // Last 5, table 7, file 5 is a plain change. With 6 in the file, both have changed and the
    // place is contested, unless the 6 is what this table has written itself.
    const bool isOurs = found != ours.end() && found->second == inFile;
    // What U has taken back in the table alone is to leave the file too; reading brings it back.
    if (own.contains(place) || (isOurs && !isRead_))
      add(table.objectId(), place, text, !isOurs && textAt(known, place) != inFile, file.sheet);
  }
  // Here the rows that weren't found are kept too, unlike above, since these texts become the
  // exchanged ones of the whole range.
  ranges_[{table.objectId(), {linked.range.topRow, linked.range.leftColumn}}] = {
      moves, before, moved(last, moves, firstRow, false)};
}

// Links of earlier drawings don't know how many columns there were, and can't ask.
void OwnChanges::addColumn(const std::wstring& moved, int columns) {
  const int before = link_.lastFile().columns;
  std::vector<std::wstring>& sentences = before ? aboutMeaning : told;
  const std::wstring sentence =
      before ? text::format(L"It has %d columns in place of %d, and %s", columns, before, moved)
             : L"Columns may have moved: " + moved;
  // Several ranges can show the same column of the list, and would repeat the sentence.
  if (std::find(sentences.begin(), sentences.end(), sentence) == sentences.end())
    sentences.push_back(sentence);
}

void OwnChanges::askAboutRows(const RowsBeside& beside, const RowQuestions& questions, const ListRows& before,
                              RowMoves& moves) {
  // If the rows can't move, the moves are reset for the caller as well. The questions are still
  // asked.
  if (!beside.mayMove(moves, before)) {
    moves.stay();
    if (questions.isListNeeded())
      aboutRows.push_back(L"Merged cells would be torn, so that all beside the list stays in its place.");
  }
  for (const std::wstring& sentence : questions.sentences()) aboutRows.push_back(sentence);
  bare.merge(questions.bareRows());
}

void OwnChanges::follow(const LinkedTables& tables) const {
  forEachRange(tables, link_.objectId(),
               [&](const auto& table, const KxDbTableLink& linked) { follow(*table, linked); });
}

void OwnChanges::follow(KxDbTable& open, const KxDbTableLink& linked) const {
  const auto found = ranges_.find({open.objectId(), {linked.range.topRow, linked.range.leftColumn}});
  // Ranges whose last common texts weren't known have no entry, and their rows stay as they are.
  if (found == ranges_.end()) return;
  const auto& [moves, before, known] = found->second;
  RowsBeside(open, linked.range, static_cast<int>(before.size())).move(open, moves, before);
  // A range without exchanged texts gets them only if a row has moved; one that has them, only if
  // they differ by now.
  const bool isKept = linked.exchanged ? linked.exchanged->texts == known : moves.areInPlace();
  if (!isKept) open.setExchanged(linked.range, std::make_shared<const ExchangedTexts>(known));
}

bool OwnChanges::hasMoved(KxDbObjectId table) const {
  return std::any_of(ranges_.begin(), ranges_.end(), [&](const auto& range) {
    return range.first.first == table && !range.second.moves.areInPlace();
  });
}

LinkedSheet heldThen(const SheetTexts& texts, const KxDbDataLink& link) {
  return earlier(texts, {.decimal = static_cast<wchar_t>(link.lastFile().decimal)});
}

SheetTexts writtenFrom(const KxDbDataLink& link, KxDbObjectId table) {
  for (const KxDbWrittenTexts& written : link.fileChanges().ofTables)
    if (written.table == table) return *written.texts->texts;
  return {};
}

void setWritten(KxDbDataLink& open, KxDbObjectId table, const SheetTexts& texts) {
  KxDbFileChanges changes;
  // The entries of other tables are taken over and that of this one is replaced. Empty texts thus
  // remove it.
  for (const KxDbWrittenTexts& written : open.fileChanges().ofTables)
    if (!(written.table == table)) changes.ofTables.append(written);
  if (!texts.empty()) changes.ofTables.append({table, std::make_shared<const ExchangedTexts>(texts)});
  open.setFileChanges(changes);
}
