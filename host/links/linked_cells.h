#pragma once

#include <memory>

#include "host/links/link_source.h"
#include "host/links/linked_files.h"
#include "host/links/row_moves.h"
#include "kxdb/table.h"

// A range of a table that a link feeds. Its cells are those of the sheet where their rows have gone.
class LinkedCells {
 public:
  LinkedCells(const LinkSource& source, const KxDbTableLink& linked, RowMoves moves = {})
      : source_(source), range_(linked.range), moves_(std::move(moves)) {}

  // What the sheet has for the cells, and nothing beyond.
  KxCellRange needed() const;
  // Each cell gets the text of its place, and is empty where there is none. Font codes before its text stay.
  // A formula without a result shows that it has none.
  void fill(KxDbTable& table, const LinkedSheet& sheet) const;
  // The same, but formulas stay, and cells that show the text given for their place.
  void fillValues(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& own) const;
  // To follow when formulas have the results of these: others may have written something else in place of
  // one. Nothing is known of a sheet that is shown for the first time.
  void fillFormulas(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& own,
                    const SheetTexts* known) const;
  // The same for some places of the sheet.
  void fill(KxDbTable& table, const LinkedSheet& sheet, const SheetTexts& places) const;
  // The values that aren't what the sheet would have the cells hold; no formulas.
  SheetTexts valuesUnlike(const LinkedSheet& sheet, const KxDbTable& table) const;
  // The places of numbers that cells hold and show as these texts, whatever units these have.
  std::set<std::pair<int, int>> numbersShownAs(const SheetTexts& texts, const KxDbTable& table) const;
  // What the sheet is to have for the cells where that isn't what it says, in its own way of writing numbers.
  SheetTexts differencesFrom(const LinkedSheet& sheet, const KxDbTable& table) const;

 private:
  template <typename Visit>
  void forEach(const KxDbTable& table, Visit visit) const;
  std::unique_ptr<KxDbTable> filledCopy(const KxDbTable& table, const LinkedSheet& sheet) const;

  const LinkSource& source_;
  const KxCellRange range_;
  const RowMoves moves_;
};
