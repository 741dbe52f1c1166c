/*
 * Exchanges data between a link's tables and its file, in one direction for each run. A round
 * compares both sides and yields a Question; only if that is the one already allowed does the
 * round go on to change anything, otherwise run asks the user and starts another. Reading fills
 * values, closes and reopens the tables so that fields get their results, then fills formulas and
 * remembers the texts. Writing changes the file, reads it again and brings the tables in line with
 * it. What is learnt of the list gathers in known_ and form_, until keepForm stores it in the
 * link.
 */
#include "host/links/link_exchange.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/doubtful_numbers.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/left_out_cells.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/references/external_files.h"
#include "host/links/comma_separated.h"
#include "host/links/linked_cells.h"
#include "host/links/sheet_growth.h"
#include "kxdb/cell_names.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/composed.h"

namespace {

// One table that can't be opened ends the whole exchange by an exception; erased ones are passed
// over.
LinkedTables tablesOf(const KxDbDataLink& link, KxDb::OpenMode mode) {
  LinkedTables tables;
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

// What the sheet has for all cells of a link, and nothing beyond.
KxCellRange neededFor(const LinkedTables& tables, const LinkSource& source, KxDbObjectId link) {
  // A link of the single cell 0, 0 gives the start, so there is a range even if no table has one.
  // The others only widen it down and to the right.
  KxCellRange all = LinkedCells(source, {{}, {0, 0, 0, 0}, nullptr}).needed();
  forEachRange(tables, link, [&](const auto&, const KxDbTableLink& linked) {
    const KxCellRange needed = LinkedCells(source, linked).needed();
    all.bottomRow = std::max(all.bottomRow, needed.bottomRow);
    all.rightColumn = std::max(all.rightColumn, needed.rightColumn);
  });
  return all;
}

// readOthers stores the sheet's name, so a link that has one counts as read, whatever its status
// says.
bool isUnread(const KxDbDataLink& link) {
  int direction = 0;
  link.getUpdateStatus(&direction, nullptr, nullptr);
  return link.lastFile().sheet.isEmpty() && (direction == 0 || kxdbGetDatalinkUpdateStatus(&link) != 0);
}

// The texts still belong to linked, and the pointer is good only as long as it holds them.
const SheetTexts* knownOf(const KxDbTableLink& linked) {
  return linked.exchanged ? &*linked.exchanged->texts : nullptr;
}

std::wstring firstOf(const std::vector<std::wstring>& sentences) {
  constexpr std::size_t kShown = 5;
  std::wstring all;
  // Of seven sentences five are shown, followed by a note on 2 more.
  for (std::size_t i = 0; i < std::min(sentences.size(), kShown); ++i)
    all += (i > 0 ? L" " : L"") + sentences[i];
  if (sentences.size() > kShown) all += text::format(L" So it is with %d more.", sentences.size() - kShown);
  return all;
}

// What the sheet has for the cells of a table.
template <typename Visit>
void forEachText(const LinkSource& source, const KxDbTableLink& linked, const LinkedSheet& sheet,
                 Visit visit) {
  // visit gets the cell of the table and the place in the sheet, which differ: with topRow 3, row
  // 5 of the table is row 2 for placeOf. Cells without a place or a text are passed over.
  const KxCellRange& range = linked.range;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      const auto place = source.placeOf(row - range.topRow, column - range.leftColumn);
      const std::wstring text = place ? textAt(sheet.texts, *place) : std::wstring();
      if (!text.empty()) visit(std::pair(row, column), *place, text);
    }
}

// Those that have got another text.
CellPlaces changedCells(const LinkSource& source, const KxDbTableLink& linked, const LinkedSheet& sheet) {
  // Without an earlier exchange all cells with a text count as changed. One whose text has become
  // empty doesn't, as forEachText leaves it out.
  CellPlaces cells;
  forEachText(source, linked, sheet, [&](const auto& cell, const auto& place, const std::wstring& text) {
    if (!linked.exchanged || textAt(*linked.exchanged->texts, place) != text) cells.insert(cell);
  });
  return cells;
}

std::wstring namesOf(const SheetTexts& places) {
  CellPlaces cells;
  for (const auto& [place, text] : places) cells.insert(place);
  return fewNames(cells);
}

}  // namespace

ListNumbers numbersOfList(const KxDbDataLink& link, const LinkSource& source) {
  if (link.lastFile().decimal) return numbersOf(link.lastFile());
  // The first other link to the same file that knows a decimal sign decides, so that both read the
  // list alike.
  for (const KxDbObjectId& id : linksOf(*link.database())) {
    const KxDbObjectPointer<KxDbDataLink> other(id);
    if (!other || !other->lastFile().decimal) continue;
    const auto named = LinkSource::of(*other);
    if (named && isSameFile(named->file, source.file)) return numbersOf(other->lastFile());
  }
  return {};
}

std::wstring signsInDoubt(const LinkSource& source, const KxDbTableLink& linked, const LinkedSheet& sheet,
                          const SheetTexts& own) {
  if (!sheet.writing.decimal) return {};
  // The keys differ: own goes by places of the sheet, the collected texts by cells of the table.
  SheetTexts texts;
  forEachText(source, linked, sheet, [&](const auto& cell, const auto& place, const std::wstring& text) {
    if (!own.contains(place)) texts[cell] = text;
  });
  return signsInDoubt(texts, sheet.writing.decimal);
}

std::wstring LinkExchange::Question::sentences() const {
  // What concerns the meaning stands first, so that it is among the few sentences that firstOf
  // shows.
  std::vector<std::wstring> all = aboutMeaning;
  all.insert(all.end(), aboutRows.begin(), aboutRows.end());
  return firstOf(all);
}

// form_ is made from known_, which therefore has to be declared before it. The link, the source
// and the kind are only referred to, and have to outlive this object.
LinkExchange::LinkExchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind)
    : link_(link), source_(source), kind_(kind), known_(link.lastFile()), form_(formOf(known_)) {}

// Who links a whole file sees its first sheet, and goes on with that one when others come before it.
LinkedSheet LinkExchange::read(const KxCellRange& range) {
  LinkedSheet first = kind_.read(source_.file, source_.sheet, range, form_);
  const std::wstring shown(link_.lastFile().sheet.view());
  otherSheet_.clear();
  // The second reading is needed only where the source names no sheet and another one was shown
  // before. If that was Plan and the file now begins with Cover, Plan is read again and the user
  // is told.
  if (!source_.sheet.empty() || shown.empty() || text::readSame(first.name, shown)) return first;
  try {
    LinkedSheet same = kind_.read(source_.file, shown, range, form_);
    otherSheet_ = text::format(L"The cells go on with the sheet %s. The first one of the file is %s now.",
                               shown, first.name);
    return same;
  } catch (const MissingSheet&) {
    otherSheet_ =
        text::format(L"The file has no sheet %s any more: the cells show %s now.", shown, first.name);
    return first;
  }
}

// Either way answers what has to be asked, and changes nothing when that isn't what was allowed. The question
// comes when the file is free for others again. Who keeps his cells gets the others, unless something would
// stand beside another row then. That is no matter for who only writes.
bool LinkExchange::run(LinkDirection direction) {
  const bool isRead = direction == LinkDirection::FromFile;
  // The first answer holds an empty Question, so a round without anything to ask is carried out at
  // once. If the file changes while the user is being asked, the next Question differs from the
  // allowed one and he is asked again.
  for (Answer answer;;) {
    // Set anew for each round, which also drops the known texts that the last reading has added.
    form_.numbers = numbersOfList(link_, source_);
    const Question asked = isRead ? readOthers(answer) : writeOwn(answer.asked);
    if (asked == answer.asked) return true;
    if (!isRead && asked.isAboutList()) {
      kxutComplain(L"Data link %s: others have changed %s%s. Update the table first. %s\n", link_.name(),
                   asked.aboutRows.empty() ? L"" : L"the rows of ", source_.file, asked.sentences());
      return false;
    }
    answer = {asked, mayReplace(asked, direction)};
    // A refusal ends the run, except when reading with nothing but contested cells: the next round
    // then updates the others and leaves those as they are.
    if (!answer.areReplaced && (!isRead || asked.isAboutList())) return false;
  }
}

SheetReading LinkExchange::read(const LinkedTables& tables) {
  const KxCellRange range = neededFor(tables, source_, link_.objectId());
  // Has to come before the reading, which gets these texts with form_: earlier texts with a comma
  // are already known as such.
  forEachRange(tables, link_.objectId(), [&](const auto&, const KxDbTableLink& linked) {
    if (const SheetTexts* known = knownOf(linked))
      for (const auto& [place, text] : *known)
        if (text.find(L',') != text.npos) form_.numbers.known.insert(text);
  });
  SheetReading reading;
  reading.sheet = read(withRoomToGrow(range));
  known_.columns = reading.sheet.columns;
  if (isUnread(link_)) noteWhatFollows(source_, reading.sheet, known_);
  // Copied before cutTo works on the sheet, so that whole keeps what was read in the room to grow
  // as well.
  reading.whole = reading.sheet.texts;
  reading.unshown = cutTo(range, source_, known_, reading.sheet);
  return reading;
}

LinkExchange::Question LinkExchange::readOthers(const Answer& answer) {
  LinkedTables tables = tablesOf(link_, KxDb::kForWrite);
  const SheetReading file = read(tables);
  const LinkedSheet& sheet = file.sheet;
  OwnChanges own(link_, source_, tables, file, LinkDirection::FromFile);
  const Question asked = questionOf(own);
  // Up to here the tables are only open, not altered, so this return leaves everything as it was.
  if (asked != answer.asked) return asked;
  openForWrite();
  const auto isContested = [&](const auto& cell) { return asked.contested.contains(cell.first); };
  const auto isReplaced = [&](const auto& cell) { return answer.areReplaced && isContested(cell); };
  // If the file wins, the contested changes go from the common list and from each table's own, or
  // the filling below would still spare them.
  std::erase_if(own.texts, isReplaced);
  for (auto& [table, kept] : own.byTable) std::erase_if(kept, isReplaced);
  // Rows have to stand where the sheet has them before values go in by place; hence the ranges are
  // gone through again afterwards.
  own.follow(tables);
  tell(own);
  forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    LinkedCells(source_, linked).fillValues(*table, sheet, own.byTable[table->objectId()]);
  });
  // Values have to be in all tables, and these closed, before formulas are filled, since the
  // results are taken from what closed tables hold.
  reopenWithResults(tables);
  std::map<KxDbObjectId, CellPlaces> entered;
  forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    // Has to precede remember, which replaces the earlier texts that this compares with.
    entered[table->objectId()].merge(changedCells(source_, linked, sheet));
    SheetTexts open = own.byTable[table->objectId()];
    LinkedCells(source_, linked).fillFormulas(*table, sheet, open, knownOf(linked));
    tellDoubtful(linked, sheet, open);
    // fillFormulas and tellDoubtful need all changes of the table, but only the contested ones are
    // still open for remember.
    std::erase_if(open, [&](const auto& cell) { return !isContested(cell); });
    remember(*table, linked, sheet, open);
    setWritten(link_, table->objectId(), {});
  });
  for (const auto& table : tables) {
    table->recompute(true);
    const std::wstring leftOut = tellLeftOut(*table, entered[table->objectId()]);
    if (!leftOut.empty()) lacking_.push_back(leftOut);
  }
  known_.sheet = sheet.name;
  keepForm();
  if (!own.texts.empty())
    told_.push_back(text::format(L"Cells that were changed in the tables, and stay so: %s of the file.",
                                 namesOf(own.texts)));
  if (form_.hasWrongLetters)
    lacking_.push_back(
        L"Some letters are wrong: the list is in another country's encoding. Save it as UTF-8, or update it "
        L"where it comes from.");
  if (!otherSheet_.empty()) told_.push_back(otherSheet_);
  if (!file.unshown.empty()) lacking_.push_back(file.unshown);
  if (!sheet.withoutResults.empty())
    lacking_.push_back(
        text::format(L"Formulas of the file that have no results yet: %d. Their cells show #### until a "
                     L"spreadsheet program has saved the file.",
                     sheet.withoutResults.size()));
  return asked;
}

LinkExchange::Question LinkExchange::writeOwn(const Question& allowed) {
  // Held while the file is read, written and read again, and given back on return, so before run
  // asks the user.
  const FileTurn turn(Machine::current().files.real(source_.file));
  if (!turn.isOurs()) throw std::runtime_error("others have been writing the file for too long");
  // The tables are closed again when the lambda ends; takeOver opens them anew to change them.
  const OwnChanges own = [&] {
    const LinkedTables tables = tablesOf(link_, KxDb::kForRead);
    return OwnChanges(link_, source_, tables, read(tables), LinkDirection::ToFile);
  }();
  const Question asked = questionOf(own);
  if (asked != allowed) return asked;
  // All texts are checked before the file is touched, so that a missing result can't leave it half
  // updated.
  for (const auto& [place, text] : own.texts)
    if (text == kNoResult)
      throw std::runtime_error("a formula has no result, for " +
                               text::toUtf8(cellName(place.first, place.second)) + " of the file");
  // Comes before the writing: if the link can't be changed, the file stays as it is.
  openForWrite();
  hasChangedFile_ = !own.texts.empty();
  if (hasChangedFile_) kind_.write(source_.file, own.texts, form_);
  // Needed even when nothing was written, as others may have changed cells that the tables don't
  // show yet.
  takeOver(own);
  keepForm();
  return asked;
}

void LinkExchange::openForWrite() {
  if (link_.upgradeOpen() != Kstx::eOk) throw std::runtime_error("the link can't be changed now");
}

// What is still open will be asked for again, and so keeps what both sides had before.
void LinkExchange::remember(KxDbTable& table, const KxDbTableLink& linked, const LinkedSheet& sheet,
                            const SheetTexts& open) const {
  const KxCellRange range = LinkedCells(source_, linked).needed();
  SheetTexts own;
  // These go in first because emplace leaves an existing entry alone: a text the sheet has at the
  // same place doesn't replace the mark.
  for (const auto& place : sheet.withoutResults) own.emplace(place, kNoResult);
  for (const auto& [place, text] : sheet.texts)
    if (place.first <= range.bottomRow && place.second <= range.rightColumn) own.emplace(place, text);
  for (const auto& [place, text] : open) {
    // If 5 was exchanged, the table says 6 and the file 7, then 5 is remembered again, and both
    // still differ from it next time. A place that had no text before is left out altogether.
    own.erase(place);
    if (!linked.exchanged) continue;
    if (const auto before = linked.exchanged->texts->find(place); before != linked.exchanged->texts->end())
      own.insert(*before);
  }
  if (!linked.exchanged || linked.exchanged->texts != own)
    table.setExchanged(linked.range, std::make_shared<const ExchangedTexts>(std::move(own)));
}

void LinkExchange::keepForm() {
  known_.namesake = source_.isNamesake ? KxString(source_.file) : KxString();
  // Has to come before setLastFile, which gets known_ with the form in it.
  setForm(known_, form_);
  link_.setLastFile(known_);
  link_.setKnownContents(0);
}

bool LinkExchange::mayReplace(const Question& asked, LinkDirection direction) const {
  std::wstring question = text::format(L"Data link %s: ", link_.name());
  if (asked.isAboutList())
    question += text::format(
        asked.aboutRows.empty() ? L"%s has changed. %s" : L"%s has other rows than the table. %s",
        source_.file, asked.sentences());
  // With nothing contested there are no cells to replace, and the user decides only whether to go
  // on.
  if (asked.contested.empty()) return confirmUnforeseen(question + L" Do you want to go on?");
  if (asked.isAboutList()) question += L' ';
  question += text::format(
      L"%s has changed since its cells were updated, or two tables say different things. That concerns %s of "
      L"the file.",
      source_.file, namesOf(asked.contested));
  return confirmUnforeseen(question + (direction == LinkDirection::FromFile
                                           ? L" Do you want to replace what was changed in the tables?"
                                           : L" Do you want to replace them there?"));
}

void LinkExchange::tell(const OwnChanges& own) {
  told_.insert(told_.end(), own.told.begin(), own.told.end());
  if (!own.bare.empty())
    told_.push_back(text::format(L"Rows are new, and have nothing beside them: %s.", fewNames(own.bare)));
}

// Where the link or the cells had none before, or another program has written all of them.
void LinkExchange::tellDoubtful(const KxDbTableLink& linked, const LinkedSheet& sheet,
                                const SheetTexts& own) {
  const auto hasAny = [](const SheetTexts& texts) {
    return std::any_of(texts.begin(), texts.end(), [](const auto& cell) { return isDoubtful(cell.second); });
  };
  const SheetTexts* known = knownOf(linked);
  // Silence needs both a settled decimal sign and earlier texts of the doubtful sort: who sees the
  // first 1.250 in these cells is told how it was read.
  const bool isKnown = numbersOf(known_).isSettled && known && hasAny(*known);
  if (isKnown && !sheet.writing.isWrittenAnew) return;
  const std::wstring told = signsInDoubt(source_, linked, sheet, own);
  // Several ranges may give the same sentence, which is told once.
  if (!told.empty() && std::find(told_.begin(), told_.end(), told) == told_.end()) told_.push_back(told);
}

// All tables show what the file has now: the changes of one, and those of others. One that can't be changed
// now keeps what it knows.
void LinkExchange::takeOver(const OwnChanges& own) {
  LinkedTables tables = tablesOf(link_, KxDb::kForRead);
  // Unlike in readOthers, a table that can't be changed is dropped rather than ending the
  // exchange, for the file has been dealt with by now.
  std::erase_if(tables, [](const auto& table) {
    return !table->isWriteEnabled() && table->upgradeOpen() != Kstx::eOk;
  });
  own.follow(tables);
  tell(own);
  form_.numbers.isOurs = true;
  // Read after the rows have moved, so that the needed range is that of the tables as they are
  // now.
  const SheetReading file = read(tables);
  const LinkedSheet& sheet = file.sheet;
  std::map<KxDbObjectId, SheetTexts> different;
  forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    const LinkedCells cells(source_, linked);
    // Taken before fill, which would make the differences vanish.
    different[table->objectId()].merge(cells.differencesFrom(sheet, *table));
    cells.fill(*table, sheet, cells.valuesUnlike(sheet, *table));
  });
  reopenWithResults(tables);
  forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
    const auto changes = own.byTable.find(table->objectId());
    SheetTexts results = changes == own.byTable.end() ? SheetTexts() : changes->second;
    // Where this table says 5 and own.texts has 6 for the same place, its 5 is not a result to go
    // by. Each place of a table has to be in own.texts, or at throws.
    std::erase_if(results, [&](const auto& cell) { return own.texts.at(cell.first) != cell.second; });
    LinkedCells(source_, linked).fillFormulas(*table, sheet, results, knownOf(linked));
    tellDoubtful(linked, sheet, own.texts);
    remember(*table, linked, sheet);
  });
  SheetTexts ofOthers;
  for (const auto& table : tables) {
    table->recompute(true);
    SheetTexts& changes = different[table->objectId()];
    // What this exchange has written is no change by others, even where another table shows it
    // only now.
    std::erase_if(changes, [&](const auto& cell) { return own.texts.contains(cell.first); });
    // Comes before merge, which moves entries out of changes. A place that several tables show is
    // counted once there.
    noteWritten(table->objectId(), own, changes);
    ofOthers.merge(changes);
  }
  if (!ofOthers.empty())
    told_.push_back(text::format(
        L"Cells that others have changed in the file, and that the tables show now: %d.", ofOthers.size()));
  if (!file.unshown.empty()) lacking_.push_back(file.unshown);
}

// Formulas see what the tables hold when these are closed.
void LinkExchange::reopenWithResults(LinkedTables& tables) const {
  // The ids are taken first, as clear closes the tables. Pointers to the old open tables are no
  // longer good after this.
  std::vector<KxDbObjectId> ids;
  for (const auto& table : tables) ids.push_back(table->objectId());
  tables.clear();
  bringFieldsUpToDate(*link_.database());
  for (const KxDbObjectId& id : ids)
    if (!tables.emplace_back(id, KxDb::kForWrite)) throw std::runtime_error("a table can't be changed now");
}

// After rows have moved, a table that goes back through undo has them at other places.
void LinkExchange::noteWritten(KxDbObjectId table, const OwnChanges& own, const SheetTexts& ofOthers) {
  SheetTexts written;
  // Once rows have moved, an empty list is stored, as the old places would mean other rows.
  if (!own.hasMoved(table)) {
    written = own.texts;
    // merge keeps what is already there: if 5 was written earlier and 6 now, 6 stays. Earlier
    // entries that others have changed since are then taken out.
    written.merge(writtenFrom(link_, table));
    std::erase_if(written, [&](const auto& cell) { return ofOthers.contains(cell.first); });
  }
  setWritten(link_, table, written);
}
