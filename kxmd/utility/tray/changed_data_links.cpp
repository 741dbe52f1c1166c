/*
 * Compares the date of each link's file with the link's last update, for links that feed at least
 * one table that isn't erased. The two arrays run in parallel: dates[i] belongs to changed[i]. The
 * idle look keeps the tray item only while the answer is true, even if nothing has changed.
 */
#include "utility/tray/changed_data_links.h"

#include <algorithm>

#include "access/current_document.h"
#include "kxcore/documents.h"
#include "kxcore/files.h"
#include "tables/links/data_links.h"

namespace {

// Drawings are moved together with the files that they use.
KxString presentPath(const KxString& path) {
  const std::wstring_view linked = path.view();
  const std::size_t tail = linked.rfind(L'\\');
  const KxApDocument* document = currentDocument();
  // A path that exists wins. Otherwise D:\old\data\a.xlsx, used by E:\job\plan.dwg, becomes
  // E:\job\a.xlsx: only the last part is kept, with its backslash.
  if (kxutPathExists(path) || tail == linked.npos || !document) return path;
  const std::wstring_view drawing = document->documentName();
  const std::size_t folderEnd = drawing.rfind(L'\\');
  if (folderEnd == drawing.npos) return path;
  return KxString(drawing.substr(0, folderEnd)) + linked.substr(tail);
}

// A table that was erased may come back, but nobody sees it now.
bool feedsTable(const KxDbObjectId& link) {
  KxArray<KxDbObjectId> tables;
  collectReferencedTables(link, tables);
  return std::any_of(tables.begin(), tables.end(), [](const KxDbObjectId& id) { return !id.isErased(); });
}

}  // namespace

bool collectChangedDataLinks(KxArray<KxDbObjectId>& changed, KxArray<KxDbImpDate>& dates) {
  changed.removeAll();
  dates.removeAll();
  DataLinkInfos links;
  collectDataLinks(links, LinksWanted::DataExtractionsToo);
  bool feedsTables = false;
  for (const DataLinkInfo& link : links) {
    if (!feedsTable(link.linkId)) continue;
    feedsTables = true;
    KxDbImpDate written;
    // A file whose date can't be read is passed over, and equal dates don't count as a change; the
    // link still counts as feeding a table.
    if (!getFileModifiedDate(presentPath(link.path), written) || written <= link.updateTime) continue;
    changed.append(link.linkId);
    dates.append(written);
  }
  return feedsTables;
}
