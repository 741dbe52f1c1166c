#include "host/links/linked_again.h"

#include <algorithm>
#include <vector>

#include "host/kxdb/entities/exchanged_texts.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/links/link_source.h"
#include "host/links/own_changes.h"
#include "strings/characters.h"

namespace {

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
    if (!linked.exchanged || !source || !text::equalNoCase(source->file, wanted.file) ||
        !text::equalNoCase(source->sheet, wanted.sheet))
      continue;
    SheetTexts texts = writtenFrom(*KxDbObjectPointer<KxDbDataLink>(linked.link), table.objectId());
    texts.insert(linked.exchanged->texts->begin(), linked.exchanged->texts->end());
    lists.push_back({*source, linked.range, std::move(texts)});
  }
  return lists;
}

}  // namespace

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
      const auto place =
          source ? source->placeOf(row - cells.topRow, column - cells.leftColumn) : std::nullopt;
      const auto list = listAt(row, column);
      if (!place) continue;
      if (list == lists.end()) {
        known[*place] = table.textString(row, column).view();
        continue;
      }
      isAgain = true;
      const auto before = list->source.placeOf(row - list->range.topRow, column - list->range.leftColumn);
      if (before) known[*place] = textAt(list->texts, *before);
    }
  std::erase_if(known, [](const auto& cell) { return cell.second.empty(); });
  return isAgain ? std::make_shared<const ExchangedTexts>(std::move(known), true) : nullptr;
}
