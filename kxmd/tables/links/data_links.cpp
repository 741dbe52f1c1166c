/*
 * Collects the data links of a drawing and works out where their files are. collectDataLinks walks
 * the drawing's link dictionary and has fillDataLinkInfo describe each link of a wanted kind; that
 * passes the connection on to fillDataLinkPath, which sorts the path into absolute, resolved or
 * unresolved. resolveLinkPath then searches for the file according to that kind. Two further
 * queries tell about the link at a cell and the date of a file.
 */
#include "tables/links/data_links.h"

#include "access/current_document.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "afx/file.h"
#include "kxbase/status.h"
#include "kxcore/files.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/link_file.h"
#include "tables/links/link_paths.h"

namespace {

constexpr const wchar_t* kSpreadsheets = L"AcExcel";
constexpr const wchar_t* kDataExtractions = L"Autodesk.AutoCAD.DataExtraction.DxDataLinkAdapter";

KxArray<KxDbObjectId> linkIds(const KxDbDatabase& drawing) {
  KxArray<KxDbObjectId> ids;
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId());
  KxDbObjectId linksId;
  // A drawing without a link dictionary simply gives an empty list.
  if (!named || named->getAt(kKxDbDataLinks, linksId) != Kstx::eOk) return ids;
  const KxDbObjectPointer<KxDbDictionary> links(linksId);
  if (links)
    for (const KxDbDictionaryEntry& entry : links->entries()) ids.append(entry.id);
  return ids;
}

bool isFound(const KxString& path) {
  constexpr int kLongest = 259;
  KxString found;
  // A file that is found under a path of 260 characters or more counts as not found.
  return kxedFindFile(path, found) == RTNORM && found.length() <= kLongest;
}

}  // namespace

void collectDataLinks(DataLinkInfos& links, LinksWanted wanted) {
  // Emptied before anything can fail, so no entries of an earlier call remain.
  links.removeAll();
  const KxDbDatabase* drawing = currentDrawing();
  if (!drawing) return;
  for (const KxDbObjectId& id : linkIds(*drawing)) {
    const KxDbObjectPointer<KxDbDataLink> link(id);
    DataLinkInfo info;
    if (link && fillDataLinkInfo(*link, info, wanted)) links.append(info);
  }
}

bool fillDataLinkInfo(const KxDbDataLink& link, DataLinkInfo& info, LinksWanted wanted) {
  const KxString adapter = link.dataAdapterId();
  const bool isWanted =
      adapter.compareNoCase(kSpreadsheets) == 0 ||
      (wanted == LinksWanted::DataExtractionsToo && adapter.compareNoCase(kDataExtractions) == 0);
  // Returns before info is touched, so a link of another kind leaves it as it was.
  if (!isWanted) return false;
  info.name = link.name();
  info.linkId = link.objectId();
  info.adapterId = adapter;
  info.toolTip = link.getToolTip();
  std::int64_t time = 0;
  link.getUpdateStatus(nullptr, &time, nullptr);
  info.updateTime.setTime(time);
  // The status gives universal time; the user is shown local time.
  info.updateTime.universalToLocal();
  info.statusText = kxdbGetDatalinkUpdateStatus(&link) == 0 ? messageText(45248, L"Succeeded")
                                                            : messageText(45256, L"Failed\n Unknown error");
  // The result isn't needed: a link with an empty connection is still listed, just without a path.
  fillDataLinkPath(link.connectionString(), info);
  return true;
}

bool fillDataLinkPath(const KxString& connection, DataLinkInfo& info) {
  if (connection.isEmpty()) return false;
  // The connection can hold more than the file, so only the leading part that lengthOfFile
  // measures is kept.
  info.path = connection.view().substr(0, lengthOfFile(connection.view()));
  const bool isOnNetwork = info.path.view().starts_with(L"\\\\") || info.path.view().starts_with(L"//");
  info.pathKind = LinkPathKind::Absolute;
  if (isOnNetwork || !drivePartOf(info.path).isEmpty()) return true;
  const KxDbDatabase* drawing = workingDrawing();
  // The kind stays Absolute here, which makes resolveLinkPath return the path unchanged.
  if (!drawing) return true;
  // The kind has to be set before the next step, because resolveLinkPath chooses its search by it
  // and reads the path as it was stored.
  info.pathKind = resolveRelativePath(drawing->getFilename(), info.path).isEmpty() ? LinkPathKind::Unresolved
                                                                                   : LinkPathKind::Resolved;
  info.path = resolveLinkPath(info);
  return true;
}

KxString resolveLinkPath(const DataLinkInfo& info) {
  if (info.pathKind == LinkPathKind::Absolute) return info.path;
  const KxDbDatabase* drawing = currentDrawing();
  const KxString own = drawing ? drawing->getFilename() : KxString();
  const KxString resolved =
      info.pathKind == LinkPathKind::Resolved ? resolveRelativePath(own, info.path) : KxString();
  // The place relative to the drawing goes first, then the drawing's own folder. For a drawing in
  // C:\jobs and the path ..\lists\b.xls that means C:\lists\b.xls, then C:\jobs\b.xls.
  if (!resolved.isEmpty() && isFound(resolved)) return resolved;
  KxString beside;
  kxutCombinePath(folderOf(own), fileNameOf(info.path), beside);
  if (isFound(beside)) return beside;
  // Nothing was found, so the answer is a name to show rather than a file that exists: relative to
  // the drawing if the path could be resolved, else the bare file name.
  return info.pathKind == LinkPathKind::Resolved ? makeRelativePath(own, resolved) : fileNameOf(info.path);
}

bool isDataExtractionLinkAt(const KxDbTable& table, const TableCellRange& range, bool& settingsExist) {
  // Set first, so that the early returns leave a definite answer.
  settingsExist = false;
  if (!isRangeInsideTable(range, table) ||
      !isRangeInsideTable(table.getDataLinkRange(range.topRow, range.leftColumn), table))
    return false;
  const KxDbObjectPointer<KxDbDataLink> link(table.getDataLink(range.topRow, range.leftColumn));
  if (!link || link->dataAdapterId().compareNoCase(kSpreadsheets) == 0) return false;
  // Also set for an adapter that is neither of the two kinds, so it can be true although the
  // method returns false.
  settingsExist = kxutPathExists(link->connectionString());
  return link->dataAdapterId().compareNoCase(kDataExtractions) == 0;
}

bool getFileModifiedDate(const wchar_t* path, KxDbImpDate& date) {
  // On failure the caller gets a default date, not the one passed in.
  date = KxDbImpDate();
  CFile file;
  // Null is tested before the path is used. Opening also fails while another program has the file
  // open for writing, and then there is no date.
  if (!path || !kxutPathExists(path) || !file.Open(path, CFile::modeRead | CFile::shareDenyWrite))
    return false;
  date.setTime(file.GetLastWriteTime());
  date.universalToLocal();
  return true;
}
