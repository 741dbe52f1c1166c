#pragma once

#include <map>

#include "kxdb/data_link.h"
#include "tables/cells/cell_queries.h"

enum class LinkPathKind {
  Absolute = 0,
  Resolved = 1,   // relative, and found from the drawing's folder
  Unresolved = 2  // relative, and not to be found from there
};

// What the user is told of a link to a spreadsheet.
struct DataLinkInfo {
  KxString name;
  KxDbObjectId linkId;
  KxString adapterId;
  KxString path;           // of the linked file
  KxDbImpDate updateTime;  // of the last update, in local time
  LinkPathKind pathKind = LinkPathKind::Absolute;
  KxString toolTip;
  KxString statusText;
};
using DataLinkInfos = KxArray<DataLinkInfo>;

enum class LinksWanted { Spreadsheets, DataExtractionsToo };

// Of the current drawing, in the order in which it keeps them.
void collectDataLinks(DataLinkInfos& links, LinksWanted wanted);
// Leaves the record as it is, and answers false, for another kind of link.
bool fillDataLinkInfo(const KxDbDataLink& link, DataLinkInfo& info, LinksWanted wanted);
bool fillDataLinkPath(const KxString& connection, DataLinkInfo& info);
// Where the file is, or how the drawing names it when it can't be found.
KxString resolveLinkPath(const DataLinkInfo& info);

// When the file was written last, in local time; false for one that can't be read now.
bool getFileModifiedDate(const wchar_t* path, KxDbImpDate& date);

// The tables that an object refers to, as a link does to those that it feeds.
bool collectReferencedTables(KxDbObjectId id, KxArray<KxDbObjectId>& tables);

// Gives the cells of pasted tables to the drawing's own links of the same names.
void updateTablesFromDataLinks(const KxArray<KxDbObjectId>& ids);
void relinkTableToDrawingLinks(KxDbTable& table, const DataLinkInfos& links);

// The cells that each link feeds; false when there are none.
bool collectTableLinkRanges(const KxDbTable& table, TableLinkRanges& ranges);

struct TableLinkEntry {
  KxString key;  // names the table and the link
  DataLinkInfo info;
  KxString firstText, secondText;  // for whoever keeps the map
};
using TableLinkMap = std::map<std::wstring, TableLinkEntry>;
std::wstring tableLinkKey(KxDbObjectId table, KxDbObjectId link);
void addTableLinkEntries(KxDbObjectId tableId, const TableLinkRanges& ranges, TableLinkMap& entries);

// Whether the range is fed by a data extraction, and whether the file with its settings is there.
bool isDataExtractionRange(KxDbObjectId tableId, const TableCellRange& range, bool& settingsExist);
bool isDataExtractionLinkAt(const KxDbTable& table, const TableCellRange& range, bool& settingsExist);
