/*
 * Links table cells to a list in a file and reads the list into them. Where the cells meet no
 * earlier list, the link is simply set and read. Otherwise the texts exchanged before are carried
 * over to the new link, so that reading becomes an update, and the whole of it runs in a
 * transaction that is undone on a refusal or a failure. Each step that opens the table for writing
 * closes it again before data is exchanged.
 */
#include "host/links/cell_linking.h"

#include <algorithm>
#include <memory>

#include "host/files/file_choice.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/references/external_files.h"
#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/own_changes.h"
#include "kxdb/database.h"
#include "kxdb/transaction.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace {

// Takes back what has changed since it began, unless that is kept.
class Trial {
 public:
  explicit Trial(const KxDbDatabase& drawing) : transactions_(*drawing.transactionManager()) {
    transactions_.startTransaction();
  }
  // Undoing is the default, so a return or an exception before keep() leaves nothing half done.
  ~Trial() {
    if (isKept_)
      transactions_.endTransaction();
    else
      transactions_.abortTransaction();
  }
  // A copy would end the same transaction a second time.
  Trial(const Trial&) = delete;
  Trial& operator=(const Trial&) = delete;

  void keep() { isKept_ = true; }

 private:
  KxDbTransactionManager& transactions_;
  bool isKept_ = false;
};

std::optional<LinkSource> sourceOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDataLink> link(id);
  return link ? LinkSource::of(*link) : std::nullopt;
}

// What cells show of lists that they are linked to already, by the places that another one has for them.
struct EarlierLists {
  EarlierLists(const KxDbTable& table, const KxCellRange& cells, const LinkSource& source) {
    for (const KxDbTableLink& linked : table.links()) {
      const auto earlier = sourceOf(linked.link);
      // Only links count that have exchanged texts, whose source can be read and that touch the
      // wanted cells.
      if (!linked.exchanged || !earlier || !doRangesMeet(linked.range, cells)) continue;
      isAny = true;
      // The same list means the same file, sheet and first place; how far it reaches may differ.
      const bool isSame = isSameFile(earlier->file, source.file) &&
                          text::readSame(earlier->sheet, source.sheet) &&
                          earlier->placeOf(0, 0) == source.placeOf(0, 0);
      if (isSame && isRangeWithin(cells, linked.range) && firstOf(cells) == firstOf(linked.range))
        same = linked;
      for (int row = linked.range.topRow; row <= linked.range.bottomRow; ++row)
        for (int column = linked.range.leftColumn; column <= linked.range.rightColumn; ++column) {
          // One table cell has a place in each list, counted from the first cell of its range.
          // With an earlier list from table row 2 and the new one from row 4, table row 6 is row 4
          // of the old and row 2 of the new. The old text is filed under the new place.
          const auto before = earlier->placeOf(row - linked.range.topRow, column - linked.range.leftColumn),
                     place = source.placeOf(row - cells.topRow, column - cells.leftColumn);
          if (isRangeWithin(cellAt(row, column), cells) && before && place)
            texts[*place] = textAt(*linked.exchanged->texts, *before);
        }
    }
  }

  bool isAny = false;
  std::optional<KxDbTableLink> same;  // that begins in the same cell, and has all of the others
  SheetTexts texts;
};

// What stands in the cells and is of no list.
CellPlaces otherCells(const KxDbTable& table, const KxCellRange& cells) {
  CellPlaces others;
  for (int row = cells.topRow; row <= cells.bottomRow; ++row)
    for (int column = cells.leftColumn; column <= cells.rightColumn; ++column)
      if (!table.isLinked(row, column) && table.numContents(row, column) > 0) others.emplace(row, column);
  return others;
}

// Who links the same cells to the same list again wants to see that, whatever he has changed.
void dropChanges(KxDbTable& open, const KxDbTableLink& linked) {
  // The pointers are used here without a test: linked has to be EarlierLists::same, which is set
  // only where the exchanged texts and the source were found.
  const KxDbObjectPointer<KxDbDataLink> link(linked.link);
  const auto source = LinkSource::of(*link);
  const LinkedCells cells(*source, linked);
  const LinkedSheet earlier = heldThen(*linked.exchanged->texts, *link);
  cells.fill(open, earlier, cells.differencesFrom(earlier, open));
}

bool setLink(KxDbTable& open, const KxCellRange& cells, KxDbObjectId link,
             std::shared_ptr<const ExchangedTexts> known) {
  // The link comes first; if it can't be set, no texts are stored for it.
  return open.setDataLink(cells, link, true) == Kstx::eOk &&
         open.setExchanged(cells, std::move(known)) == Kstx::eOk;
}

bool mayReplace(const CellPlaces& others) {
  // With nothing to replace, the user isn't asked.
  return others.empty() ||
         confirmUnforeseen(text::format(
             L"%s of the table would be replaced by the list. Do you want to go on?", fewNames(others)));
}

// False when the user doesn't want it.
bool linkOver(const CellsToLink& wanted, const EarlierLists& lists, const CellPlaces& others) {
  const auto& same = lists.same;
  // If the same list already reaches further than the wanted cells, all of its range is updated
  // first and cut down at the end. With rows 2 to 11 linked and 2 to 6 wanted, the exchange covers
  // 2 to 11.
  const KxCellRange shown = same ? same->range : wanted.cells;
  {
    const KxDbObjectPointer<KxDbTable> open(wanted.table, KxDb::kForWrite);
    if (!open) return false;
    // These are the cells that mayReplace() has asked about, so it must have run before.
    for (const auto& [row, column] : others) open->deleteContent(row, column);
    if (shown == wanted.cells && same) dropChanges(*open, *same);
    // The known texts are what the exchange can compare with. For another list they are those
    // gathered by its own places.
    const auto known = same ? same->exchanged : std::make_shared<const ExchangedTexts>(lists.texts);
    if (!setLink(*open, shown, wanted.link, known)) return false;
  }
  if (!exchangeData({wanted.link}, LinkDirection::FromFile)) return false;
  if (shown == wanted.cells) return true;
  // Fewer cells go on with the list; the others have shown it as it is now.
  const KxDbObjectPointer<KxDbTable> open(wanted.table, KxDb::kForWrite);
  // Goes through a copy, because setLink() changes the links of the table on the way. The texts
  // are taken from the table again since the exchange may have renewed them.
  for (const KxDbTableLink& linked : KxArray<KxDbTableLink>(open->links()))
    if (linked.range == shown) setLink(*open, wanted.cells, wanted.link, linked.exchanged);
  return true;
}

}  // namespace

void linkCells(const CellsToLink& wanted) {
  const auto source = sourceOf(wanted.link);
  KxDbObjectPointer<KxDbTable> table(wanted.table);
  if (!table) return;
  const EarlierLists lists(*table, wanted.cells, source.value_or(LinkSource()));
  const CellPlaces others = otherCells(*table, wanted.cells);
  // The table is opened for writing further down, so the reading pointer has to let go of it
  // first.
  table.close();
  if (!lists.isAny) {  // whatever stands there gives way
    if (const KxDbObjectPointer<KxDbTable> open(wanted.table, KxDb::kForWrite); open)
      setLink(*open, wanted.cells, wanted.link, nullptr);
    exchangeData({wanted.link}, LinkDirection::FromFile);
    return;
  }
  Trial trial(*wanted.table.database());
  // A refusal and a failure end alike: the trial is undone and the user is noted as having failed.
  // The question comes before the first change.
  if (mayReplace(others) && linkOver(wanted, lists, others))
    trial.keep();
  else
    Machine::current().user.hasFailed = true;
}
