#pragma once

#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/linked_files.h"
#include "kxdb/open.h"
#include "kxdb/table.h"

using LinkedTables = std::vector<KxDbObjectPointer<KxDbTable>>;

// The ranges of the tables that the link feeds.
template <typename Visit>
void forEachRange(const LinkedTables& tables, KxDbObjectId link, Visit visit) {
  for (const auto& table : tables)
    for (const KxDbTableLink& linked : KxArray<KxDbTableLink>(table->links()))
      if (linked.link == link) visit(table, linked);
}

// What this session has written into files, by the tables that have shown it since. U takes it back in the
// tables alone; then the file differs, but nobody else has changed it. Part of the host.
struct WrittenTexts {
  std::map<KxDbObjectId, SheetTexts> byTable;
};

// What the users of linked tables have changed in them since they last had the same as their file.
struct OwnChanges {
  OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
             const LinkedSheet& sheet, LinkDirection direction);

  SheetTexts texts;
  std::map<KxDbObjectId, SheetTexts> byTable;
  // What the file has instead where it or the start of its row has changed too, two tables say different
  // things, or nobody knows what was there and it is to be written over.
  SheetTexts contested;
  // Whether a row with such a cell begins with something else in the file now.
  bool areLinesMoved = false;
};
