#pragma once

#include "host/links/link_source.h"
#include "kxdb/table.h"

// The cells of a table that a link feeds.
class LinkedCells {
 public:
  LinkedCells(const LinkSource& source, KxDbObjectId link) : source_(source), link_(link) {}

  // Each cell gets the text of its place, and is empty where there is none. Font codes before its text stay.
  void fill(KxDbTable& table, const SheetTexts& sheet) const;
  // Only what differs from what the cells would get, so that the file keeps its own way of writing the rest.
  void putInto(SheetTexts& sheet, const KxDbTable& table) const;

 private:
  template <typename Visit>
  void forEach(const KxDbTable& table, Visit visit) const;

  const LinkSource& source_;
  KxDbObjectId link_;
};
