/*
 * Links cells to a list that the table may show already, without losing what is known of its
 * texts. Linking comes in two steps: linkCells runs on the open table and may link the whole
 * earlier range instead of the cells asked for; showList then reads the file with the table
 * closed, and narrows the link to those cells. Both carry texts over from the old links by way of
 * places in the sheet, which stay the same when ranges in the table differ.
 */
#include "host/links/linked_again.h"

#include <algorithm>
#include <vector>

#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/references/external_files.h"
#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/linked_cells.h"
#include "host/links/own_changes.h"
#include "strings/composed.h"

namespace {

// One linked range of the table, with its own source, as that may start elsewhere in the sheet
// than the new link does. The texts are keyed by places in the sheet, not by cells of the table.
struct ShownList {
  LinkSource source;
  KxCellRange range;
  SheetTexts texts;
};

std::optional<LinkSource> sourceOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDataLink> link(id);
  return link ? LinkSource::of(*link) : std::nullopt;
}

std::vector<ShownList> shownLists(const KxDbTable& table, const LinkSource& wanted) {
  std::vector<ShownList> lists;
  for (const KxDbTableLink& linked : table.links()) {
    const auto source = sourceOf(linked.link);
    // Only file and sheet have to agree. The ranges may differ, as cells are matched by their
    // places later.
    if (!linked.exchanged || !source || !isSameFile(source->file, wanted.file) ||
        !text::readSame(source->sheet, wanted.sheet))
      continue;
    SheetTexts texts = writtenFrom(*KxDbObjectPointer<KxDbDataLink>(linked.link), table.objectId());
    // insert keeps entries that are there already, so a text from writtenFrom wins over the one
    // exchanged earlier for the same place.
    texts.insert(linked.exchanged->texts->begin(), linked.exchanged->texts->end());
    lists.push_back({*source, linked.range, std::move(texts)});
  }
  return lists;
}

// What the cells are to know of a list that they, or some of them, show already, when they are linked to it
// as one range. None for cells that show another list, or none.
std::shared_ptr<const ExchangedTexts> knownWhenLinkedAgain(const KxDbTable& table, const KxCellRange& cells,
                                                           KxDbObjectId link) {
  const auto source = sourceOf(link);
  const std::vector<ShownList> lists = source ? shownLists(table, *source) : std::vector<ShownList>();
  const auto listAt = [&](int row, int column) {
    return std::find_if(lists.begin(), lists.end(), [&](const ShownList& list) {
      return isRangeWithin(cellAt(row, column), list.range);
    });
  };
  SheetTexts known;
  bool isAgain = false;
  for (int row = cells.topRow; row <= cells.bottomRow; ++row)
    for (int column = cells.leftColumn; column <= cells.rightColumn; ++column) {
      // Where the new link will look for this cell. Cells beyond its range have no place; they are
      // skipped and don't count as linked again.
      const auto place =
          source ? source->placeOf(row - cells.topRow, column - cells.leftColumn) : std::nullopt;
      const auto list = listAt(row, column);
      if (!place) continue;
      if (list == lists.end()) {
        // A cell outside the earlier lists contributes what it shows now, so that it can be
        // compared with the sheet as well.
        known[*place] = table.textString(row, column).view();
        continue;
      }
      isAgain = true;
      // The old link may put another place of the sheet into this cell. Its text is looked up by
      // the old place and stored under the new one: if the old range starts at sheet row 5 and the
      // new one at row 8, the table's first row takes the text of 5 and files it under 8.
      const auto before = list->source.placeOf(row - list->range.topRow, column - list->range.leftColumn);
      if (before) known[*place] = textAt(list->texts, *before);
    }
  // textAt gives an empty text for a missing place, so dropping empty ones loses nothing.
  std::erase_if(known, [](const auto& cell) { return cell.second.empty(); });
  return isAgain ? std::make_shared<const ExchangedTexts>(std::move(known), true) : nullptr;
}

// All cells that show the list, where the given ones are the first of them, and nobody has changed the
// others.
KxCellRange shownWith(const KxDbTable& table, const KxCellRange& cells, KxDbObjectId link) {
  const auto source = sourceOf(link);
  for (const ShownList& list : source ? shownLists(table, *source) : std::vector<ShownList>()) {
    const auto first = source->placeOf(0, 0);
    // The wider range is kept only if both ranges start at the same cell of the table and at the
    // same cell of the sheet. Otherwise the cells would move against their rows.
    if (!isRangeWithin(cells, list.range) || firstOf(cells) != firstOf(list.range) ||
        list.source.placeOf(0, 0) != first)
      continue;
    const SheetTexts changes = differencesSince(list.texts, *KxDbObjectPointer<KxDbDataLink>(link),
                                                LinkedCells(*source, {link, list.range, nullptr}), table);
    // Changes are keyed by sheet places, so the first place is subtracted to get offsets within
    // the table. With three rows asked for and a list from sheet row 10, a change in row 13 has
    // offset 3, which is more than 2, and belongs to the others.
    const bool areOthersChanged = std::any_of(changes.begin(), changes.end(), [&](const auto& cell) {
      return cell.first.first - first->first > cells.bottomRow - cells.topRow ||
             cell.first.second - first->second > cells.rightColumn - cells.leftColumn;
    });
    return areOthersChanged ? cells : list.range;
  }
  return cells;
}

bool linkAs(KxDbTable& open, const KxCellRange& cells, KxDbObjectId link,
            const std::shared_ptr<const ExchangedTexts>& known) {
  return open.setDataLink(cells, link, true) == Kstx::eOk && open.setExchanged(cells, known) == Kstx::eOk;
}

}  // namespace

NewlyLinked linkCells(KxDbTable& open, const KxCellRange& cells, KxDbObjectId link) {
  const KxCellRange shown = shownWith(open, cells, link);
  // What is known is worked out before the call, as it is read from the links that setDataLink
  // replaces.
  const bool isLinked = linkAs(open, shown, link, knownWhenLinkedAgain(open, shown, link));
  return {isLinked ? link : KxDbObjectId(), open.objectId(), cells};
}

void showList(const NewlyLinked& linked) {
  // This comes before the table is opened here, since reading has to fill the same table.
  exchangeData({linked.link}, LinkDirection::FromFile);
  const KxDbObjectPointer<KxDbTable> table(linked.table, KxDb::kForWrite);
  if (!table) return;
  // A copy, because linkAs changes the table's links during the loop.
  for (const KxDbTableLink& shown : KxArray<KxDbTableLink>(table->links())) {
    // Only a range of this link that is wider than the wanted cells is narrowed. One that fits
    // exactly needs nothing more.
    if (!(shown.link == linked.link) || shown.range == linked.cells ||
        !isRangeWithin(linked.cells, shown.range))
      continue;
    const auto known = knownWhenLinkedAgain(*table, linked.cells, linked.link);
    // The new texts would otherwise lose the mark that the wider range carried. It is taken over
    // as it stands after the reading.
    const bool isUnread = shown.exchanged && shown.exchanged->isLinkedAgain;
    linkAs(*table, linked.cells, linked.link,
           known ? std::make_shared<const ExchangedTexts>(known->texts, isUnread) : nullptr);
  }
}
