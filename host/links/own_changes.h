#pragma once

#include "host/kxdb/fields/named_cells.h"
#include "host/links/link_source.h"
#include "host/links/link_updates.h"
#include "host/links/linked_cells.h"
#include "host/links/linked_files.h"
#include "host/links/list_notation.h"
#include "host/links/row_moves.h"
#include "host/links/rows_beside.h"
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

class RowQuestions;

// What the users of linked tables have changed in them since they last had the same as their file. Places are
// those that the file has now.
class OwnChanges {
 public:
  OwnChanges(const KxDbDataLink& link, const LinkSource& source, const LinkedTables& tables,
             const SheetReading& file, LinkDirection direction);

  // Brings the rows, of tables that are open for writing, to where the file has them.
  void follow(const LinkedTables& tables) const;
  // Whether any rows of the table changed places.
  bool hasMoved(KxDbObjectId table) const;

  SheetTexts texts;
  std::map<KxDbObjectId, SheetTexts> byTable;
  // What the file has instead where it has changed too, two tables say different things, or nobody knows what
  // was there and it is to be written over.
  SheetTexts contested;
  // Sentences on what depends on rows that the file hasn't any more, or elsewhere.
  std::vector<std::wstring> aboutRows;
  // Sentences on what the cells of the list would mean now: another column, or another number.
  std::vector<std::wstring> aboutMeaning;
  // New rows with nothing beside them in their tables.
  CellPlaces bare;
  // Sentences that ask nothing.
  std::vector<std::wstring> told;

 private:
  struct Followed {
    RowMoves moves;
    ListRows before;
    SheetTexts known;  // what both had, by its present places
  };

  void follow(KxDbTable& open, const KxDbTableLink& linked) const;
  void add(KxDbObjectId table, const std::pair<int, int>& place, const std::wstring& text, bool isContested,
           const LinkedSheet& sheet);
  // The texts are those that the range had in common with the file.
  void addKnown(const KxDbTable& table, const KxDbTableLink& linked, const SheetTexts& asRead,
                const SheetReading& file);
  void addColumn(const std::wstring& moved, int columns);
  void askAboutRows(const RowsBeside& beside, const RowQuestions& questions, const ListRows& before,
                    RowMoves& moves);

  const KxDbDataLink& link_;
  const LinkSource& source_;
  const bool isRead_;
  AllCountedAnew countedAnew_;
  std::map<std::pair<KxDbObjectId, std::pair<int, int>>, Followed> ranges_;  // by their first cells
};

// What the file held when it was exchanged last, with its numbers as they were read then.
LinkedSheet heldThen(const SheetTexts& texts, const KxDbDataLink& link);

// What was written into the file and has been shown by the table; no undo takes that back there. Then the
// file differs, but nobody else has changed it.
SheetTexts writtenFrom(const KxDbDataLink& link, KxDbObjectId table);
void setWritten(KxDbDataLink& open, KxDbObjectId table, const SheetTexts& texts);
