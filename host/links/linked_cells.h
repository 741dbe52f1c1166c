#pragma once

#include "host/links/link_source.h"
#include "host/links/linked_files.h"
#include "kxdb/table.h"

// A range of a table that a link feeds.
class LinkedCells {
 public:
  LinkedCells(const LinkSource& source, const KxDbTableLink& linked)
      : source_(source), range_(linked.range) {}

  // What the sheet has for the cells, and nothing beyond.
  KxCellRange needed() const;
  // Each cell gets the text of its place, and is empty where there is none. Font codes before its text stay.
  // A formula without a result shows that it has none.
  void fill(KxDbTable& table, const LinkedSheet& sheet) const;
  // The same, but cells stay that show the text given for their place, and formulas that show what the sheet
  // says.
  void fillOthers(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& own) const;
  // The same for some places of the sheet.
  void fill(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& places) const;
  // The cells that count otherwise than what they show does in the sheet, as when somebody typed 1.000 in the
  // file's way, which isn't his own.
  SheetTexts countedOtherwise(const LinkedSheet& sheet, const KxDbTable& table) const;
  // What the cells show, by their places in the sheet, where the sheet would have them show something else.
  SheetTexts differencesFrom(const LinkedSheet& sheet, const KxDbTable& table) const;

 private:
  template <typename Visit>
  void forEach(const KxDbTable& table, Visit visit) const;

  const LinkSource& source_;
  const KxCellRange range_;
};
