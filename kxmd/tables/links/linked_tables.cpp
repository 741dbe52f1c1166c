/*
 * Finds the ranges of a table that data links feed and uses them in two ways: to point the cells
 * at links of the current drawing with the same names, and to list the links for a map keyed by
 * table and link. Both rest on one walk over the cells, which reports a range only at its first
 * cell. Tables that another object refers to are found by letting that object write itself to a
 * filer that keeps only ids.
 */
#include <algorithm>

#include "kxdb/open.h"
#include "tables/links/data_links.h"
#include "tables/links/link_paths.h"
#include "tables/links/link_updates_off.h"
#include "tables/links/reference_filer.h"

// What data links have to do with tables.

namespace {

// Calls the function for each range that a link feeds, in the order of their first cells.
template <typename Visit>
void forEachLinkRange(const KxDbTable& table, Visit visit) {
  // A range over rows 2 to 4 and columns 1 to 3 is visited at row 2, column 1; rows 3 and 4 meet
  // it again and only jump over it, to column 4.
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column) {
      const KxDbObjectId link = table.getDataLink(row, column);
      const TableCellRange range = link.isValid() ? table.getDataLinkRange(row, column) : TableCellRange();
      if (!isRangeInsideTable(range, table)) continue;
      if (range.topRow == row && range.leftColumn == column) visit(range, link);
      column = range.rightColumn;
    }
}

// A link's own name, else the one that stands in the second line of what the user is told of it.
KxString nameOf(KxDbObjectId linkId) {
  const KxDbObjectPointer<KxDbDataLink> link(linkId);
  if (!link || !link->name().isEmpty()) return link ? link->name() : KxString();
  const KxArray<KxString> lines = splitText(link->getToolTip(), L'\n', true);
  // Text of two lines or fewer gives no name, and relinkTableToDrawingLinks then passes over the
  // range.
  return lines.length() > 2 ? lines[1] : KxString();
}

void dropWithoutPath(DataLinkInfos& links) {
  // From the back, so that a removal doesn't shift the places still to be looked at.
  for (int i = links.length() - 1; i >= 0; --i)
    if (links[i].path.isEmpty()) links.removeAt(i);
}

}  // namespace

bool collectReferencedTables(KxDbObjectId id, KxArray<KxDbObjectId>& tables) {
  tables.removeAll();
  const KxDbObjectPointer<KxDbObject> object(id);
  if (!object) return false;
  TableTools::QlxDbgReferenceFiler references;
  object->dwgOut(&references);
  for (const KxDbObjectId& referred : references.softPointerIds)
    if (referred.objectClass() == KxDbTable::desc()) tables.append(referred);
  return !tables.isEmpty();
}

void updateTablesFromDataLinks(const KxArray<KxDbObjectId>& ids) {
  KxArray<KxDbObjectId> tables;
  for (const KxDbObjectId& id : ids)
    if (id.objectClass() == KxDbTable::desc()) tables.append(id);
  if (tables.isEmpty()) return;
  DataLinkInfos links;
  collectDataLinks(links, LinksWanted::Spreadsheets);
  dropWithoutPath(links);
  for (const KxDbObjectId& id : tables) {
    // Without usable links the id is null, so no table is opened for writing.
    const KxDbObjectPointer<KxDbTable> table(links.isEmpty() ? KxDbObjectId() : id, KxDb::kForWrite);
    if (table) relinkTableToDrawingLinks(*table, links);
  }
}

void relinkTableToDrawingLinks(KxDbTable& table, const DataLinkInfos& links) {
  struct Feed {
    TableCellRange range;
    KxDbObjectId link;
  };
  // Gathered before the first change, because setDataLink alters the very links that the walk
  // reads.
  std::vector<Feed> feeds;
  forEachLinkRange(table, [&](const TableCellRange& range, KxDbObjectId link) {
    feeds.push_back({range, link});
  });
  for (const Feed& feed : feeds) {
    const KxString name = nameOf(feed.link);
    if (name.isEmpty()) continue;
    const auto own = std::find_if(links.begin(), links.end(), [&](const DataLinkInfo& info) {
      return info.name.compareNoCase(name.view()) == 0;
    });
    // Cells whose link has no namesake in the drawing keep the link they have.
    if (own == links.end() || !own->linkId.isValid()) continue;
    // Lives for one pass of the loop, so updates are switched on again before the next range.
    const LinkUpdatesOff quiet;
    table.setDataLink(feed.range, own->linkId, true);
  }
}

bool collectTableLinkRanges(const KxDbTable& table, TableLinkRanges& ranges) {
  ranges.clear();
  forEachLinkRange(table,
                   [&](const TableCellRange& range, KxDbObjectId link) { ranges[link].append(range); });
  return !ranges.empty();
}

std::wstring tableLinkKey(KxDbObjectId table, KxDbObjectId link) {
  return text::format(L"TableId:%llu;DataLinkId:%llu;", table.number(), link.number());
}

void addTableLinkEntries(KxDbObjectId tableId, const TableLinkRanges& ranges, TableLinkMap& entries) {
  if (!tableId.isValid()) return;
  for (const auto& [linkId, fed] : ranges) {
    const KxDbObjectPointer<KxDbDataLink> link(linkId);
    DataLinkInfo info;
    if (!link || !fillDataLinkInfo(*link, info, LinksWanted::DataExtractionsToo) || info.path.isEmpty())
      continue;
    const std::wstring key = tableLinkKey(tableId, linkId);
    // A second call for the same table and link replaces the entry, and its two texts are empty
    // again.
    entries[key] = {key, info, {}, {}};
  }
}

bool isDataExtractionRange(KxDbObjectId tableId, const TableCellRange& range, bool& settingsExist) {
  settingsExist = false;
  const KxDbObjectPointer<KxDbTable> table(tableId);
  return table && isDataExtractionLinkAt(*table, range, settingsExist);
}
