#include "host/links/link_updates.h"

#include <algorithm>
#include <memory>
#include <set>
#include <stdexcept>

#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/links/linked_cells.h"
#include "host/links/own_changes.h"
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
  KxCellRange all = LinkedCells(source, {{}, {0, 0, 0, 0}, nullptr}).needed();
  forEachRange(tables, link, [&](const auto&, const KxDbTableLink& linked) {
    const KxCellRange needed = LinkedCells(source, linked).needed();
    all.bottomRow = std::max(all.bottomRow, needed.bottomRow);
    all.rightColumn = std::max(all.rightColumn, needed.rightColumn);
  });
  return all;
}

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

// A link while it exchanges data with its file. What fails is an exception that says why.
class Exchange {
 public:
  Exchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind)
      : link_(link), source_(source), kind_(kind) {
    const KxDbLinkedFile known = link.lastFile();
    form_ = {static_cast<wchar_t>(known.separator), text::toUtf8(known.codePage.view()), known.contents};
  }

  void fromFile() {
    openForWrite();
    const LinkedTables tables = tablesOf(link_, KxDb::kForWrite);
    const KxCellRange range = neededFor(tables, source_, link_.objectId());
    LinkedSheet sheet = read(withRoomToGrow(range, source_));
    const std::wstring lastUnshown = cutTo(range, sheet);
    forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
      LinkedCells(source_, linked).fill(*table, sheet);
      remember(*table, linked, sheet);
      Host::current().part<WrittenTexts>().byTable.erase(table->objectId());
    });
    for (const auto& table : tables) table->recompute(true);
    keepForm();
    if (!lastUnshown.empty())
      tell(text::format(L"The file has more than the linked cells can show: it goes on to %s.", lastUnshown));
    if (!sheet.withoutResults.empty())
      tell(
          text::format(L"Formulas of the file that have no results yet: %d. Their cells show #### until a "
                       L"spreadsheet program has saved the file.",
                       sheet.withoutResults.size()));
  }

  // False when the user doesn't want it.
  bool toFile() {
    for (SheetTexts allowed;;) {
      const SheetTexts contested = writeOwn(allowed);
      if (contested == allowed) return true;
      if (!mayReplace(contested)) return false;
      allowed = contested;
    }
  }

  const std::vector<std::wstring>& told() const { return told_; }

 private:
  // Answers the contested cells, and writes nothing when these aren't the allowed ones. The question comes
  // when the file is free for others again.
  SheetTexts writeOwn(const SheetTexts& allowed) {
    const FileTurn turn(Machine::current().files.real(source_.file));
    if (!turn.isOurs()) throw std::runtime_error("others have been writing the file for too long");
    const OwnChanges own = ownChanges();
    if (own.contested != allowed) return own.contested;
    openForWrite();
    if (!own.texts.empty()) kind_.write(source_.file, own.texts, form_);
    takeOver(own.texts);
    keepForm();
    return own.contested;
  }

  OwnChanges ownChanges() {
    const LinkedTables tables = tablesOf(link_, KxDb::kForRead);
    return {link_, source_, tables, read(neededFor(tables, source_, link_.objectId()))};
  }

  void openForWrite() {
    if (link_.upgradeOpen() != Kstx::eOk) throw std::runtime_error("the link can't be changed now");
  }
  LinkedSheet read(const KxCellRange& range) { return kind_.read(source_.file, source_.sheet, range, form_); }
  void tell(std::wstring text) { told_.push_back(std::move(text)); }

  void remember(KxDbTable& table, const KxDbTableLink& linked, const LinkedSheet& sheet) const {
    if (!kind_.canBeWritten()) return;
    const KxCellRange range = LinkedCells(source_, linked).needed();
    SheetTexts own;
    for (const auto& [place, text] : sheet.texts)
      if (place.first <= range.bottomRow && place.second <= range.rightColumn) own.emplace(place, text);
    if (!linked.exchanged || linked.exchanged->texts != own)
      table.setExchanged(linked.range, std::make_shared<const ExchangedTexts>(std::move(own)));
  }

  void keepForm() {
    link_.setLastFile({source_.isNamesake ? KxString(source_.file) : KxString(),
                       static_cast<int>(form_.separator), text::fromUtf8(form_.codePage), form_.contents});
    link_.setKnownContents(0);
  }

  bool mayReplace(const SheetTexts& contested) const {
    constexpr int kNamed = 5;
    std::wstring cells;
    int count = 0;
    for (const auto& [place, text] : contested)
      if (++count <= kNamed) cells += (cells.empty() ? L"" : L", ") + cellName(place.first, place.second);
    if (count > kNamed) cells += text::format(L" and %d more", count - kNamed);
    return confirmUnforeseen(text::format(
        L"Data link %s: %s has changed since its cells were updated, or two tables say different "
        L"things. That concerns %s of the file. Do you want to replace them there?",
        link_.name(), source_.file, cells));
  }

  // All tables show what the file has now: the changes of one, and those of others. One that can't be changed
  // now keeps what it knows.
  void takeOver(const SheetTexts& written) {
    const LinkedTables tables = tablesOf(link_, KxDb::kForRead);
    const LinkedSheet sheet = read(neededFor(tables, source_, link_.objectId()));
    std::set<std::pair<int, int>> ofOthers;
    forEachRange(tables, link_.objectId(), [&](const auto& table, const KxDbTableLink& linked) {
      const LinkedCells cells(source_, linked);
      const SheetTexts different = cells.differencesFrom(sheet, *table);
      if (!table->isWriteEnabled() && table->upgradeOpen() != Kstx::eOk) return;
      cells.fill(*table, sheet, different);
      remember(*table, linked, sheet);
      if (!different.empty()) table->recompute(true);
      SheetTexts& known = Host::current().part<WrittenTexts>().byTable[table->objectId()];
      for (const auto& [place, text] : written) known[place] = text;
      for (const auto& [place, text] : different)
        if (!written.contains(place)) {
          known.erase(place);
          ofOthers.insert(place);
        }
    });
    if (!ofOthers.empty())
      tell(text::format(L"Cells that others have changed in the file, and that the tables show now: %d.",
                        ofOthers.size()));
  }

  KxDbDataLink& link_;
  const LinkSource& source_;
  const LinkedFileKind& kind_;
  ListForm form_;
  std::vector<std::wstring> told_;
};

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
  std::wstring error;
  Exchange exchange(*link, *source, *kind);
  try {
    if (isFromFile)
      exchange.fromFile();
    else if (!exchange.toFile())
      return false;
  } catch (const std::runtime_error& reason) {
    error = text::fromUtf8(reason.what());
  }
  if (!link->isWriteEnabled() && link->upgradeOpen() != Kstx::eOk) return false;
  link->setUpdateStatus(outcome(*link, direction, error));
  if (!error.empty())
    kxutComplain(L"Data link %s failed, %s: %s\n", link->name(), error.c_str(), source->file.c_str());
  else if (source->isNamesake)
    kxutPrintf(L"Data link %s: updated from %s, as its file is gone.\n", link->name(), source->file);
  else
    kxutPrintf(L"Data link %s: %s\n", link->name(), isFromFile ? L"updated." : L"written.");
  for (const std::wstring& told : exchange.told()) kxutPrintf(L"%s\n", told);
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
  if (!links.empty()) vrdbEvaluateFields(links.front().database(), kOnDemand, true);
}

// The program may show more than it has saved: cells with other texts stay as they came.
void completePastedLink(const KxDbDataLink& link, const KxDbTableLink& range, KxDbTable& table) {
  const auto source = LinkSource::of(link);
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  if (!kind) return;
  const LinkedCells cells(*source, range);
  try {
    ListForm form;
    LinkedSheet sheet = kind->read(source->file, source->sheet, cells.needed(), form);
    const SheetTexts different = cells.differencesFrom(sheet, table);
    SheetTexts same = sheet.texts;
    std::erase_if(same, [&](const auto& cell) { return different.contains(cell.first); });
    cells.fill(table, sheet, same);
    if (!kind->canBeWritten()) return;
    for (const auto& [place, text] : different) sheet.texts[place] = text;
    table.setExchanged(range.range, std::make_shared<const ExchangedTexts>(std::move(sheet.texts)));
  } catch (const std::runtime_error&) {
    return;  // the next update says what is wrong
  }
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
