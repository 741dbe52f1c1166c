#pragma once

#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/linked_cells.h"
#include "host/links/linked_files.h"
#include "host/links/sheet_moves.h"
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

struct SheetReading {
  LinkedSheet sheet;  // what the linked cells have room for
  SheetTexts whole;
  std::wstring unshown;  // what the user has to know of the rest; mostly nothing
};

// What the users of linked tables have changed in them since they last had the same as their file. Places are
// those that the file has now.
class OwnChanges {
 public:
  OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
             const SheetReading& file, LinkDirection direction);

  // Brings the ranges, of tables that are open for writing, to where their rows and columns are in the file.
  void follow(const LinkedTables& tables) const;
  // Whether any filled rows or columns of the table did.
  bool hasMoved(KxDbObjectId table) const;

  SheetTexts texts;
  std::map<KxDbObjectId, SheetTexts> byTable;
  // What the file has instead where it has changed too, two tables say different things, or nobody knows what
  // was there and it is to be written over.
  SheetTexts contested;
  // Sentences on what has no sure place beside the file's rows and columns any more.
  std::vector<std::wstring> homeless;
  // Others on what may stand beside another part now.
  std::vector<std::wstring> doubtful;

 private:
  void follow(KxDbTable& open, const KxDbTableLink& linked) const;

  struct Followed {
    SheetMoves moves;
    KxCellRange shown;
    SheetTexts known;  // what both had, by its present places
  };

  void add(KxDbObjectId table, const std::pair<int, int>& place, const std::wstring& text, bool isContested,
           const LinkedSheet& sheet);
  // The last texts are those that the range had in common with the file.
  void addKnown(const KxDbTable& table, const KxDbTableLink& linked, const SheetTexts& last,
                const SheetReading& file);

  const KxDbDataLink& link_;
  const LinkSource& source_;
  const bool isRead_;
  std::map<std::pair<KxDbObjectId, std::pair<int, int>>, Followed> ranges_;  // by their first cells
};

// What a range shows in place of the last texts that it had in common with the file.
SheetTexts differencesSince(const SheetTexts& last, const KxDbDataLink& link, const LinkedCells& cells,
                            const KxDbTable& table);

// What was written into the file and has been shown by the table; no undo takes that back there. Then the
// file differs, but nobody else has changed it.
SheetTexts writtenFrom(const KxDbDataLink& link, KxDbObjectId table);
void setWritten(KxDbDataLink& open, KxDbObjectId table, const SheetTexts& texts);
