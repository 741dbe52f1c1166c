#pragma once

#include <vector>

#include "host/links/link_source.h"
#include "host/links/linked_files.h"
#include "kxdb/open.h"
#include "kxdb/table.h"

// The cells of a table that a link feeds.
class LinkedCells {
 public:
  LinkedCells(const LinkSource& source, KxDbObjectId link) : source_(source), link_(link) {}

  // What the sheet has for the cells, and nothing beyond.
  KxCellRange neededFor(const std::vector<KxDbObjectPointer<KxDbTable>>& tables) const;
  // Each cell gets the text of its place, and is empty where there is none. Font codes before its text stay,
  // and so does the whole cell where a formula has no result.
  void fill(KxDbTable& table, const LinkedSheet& sheet) const;
  // What differs from what the cells would get, so that the file keeps its own way of writing the rest.
  SheetTexts changesIn(const KxDbTable& table, const LinkedSheet& sheet) const;

 private:
  template <typename Visit>
  void forEach(const KxDbTable& table, Visit visit) const;

  const LinkSource& source_;
  KxDbObjectId link_;
};
