#pragma once

#include <optional>

#include "host/links/line_moves.h"
#include "host/links/linked_files.h"

// Where the rows and columns of a sheet have gone since a table showed them. The parts of a list are known by
// their names, and its columns by their headings.
class SheetMoves {
 public:
  using Place = std::pair<int, int>;
  // Rows and columns of the shown cells that the table uses itself, also where the sheet had nothing.
  struct Used {
    std::vector<bool> rows, columns;
  };

  SheetMoves() = default;  // nothing has moved
  SheetMoves(const SheetTexts& before, const SheetTexts& now, const KxCellRange& shown, const Used& used);

  // Has all rows and columns where they were, unsure of those that aren't there.
  void stay();

  // None for one whose row or column is gone, or isn't among the shown ones any more.
  std::optional<Place> to(const Place& before) const;
  // Whether the part that stands there now, and its heading, are those that were shown in their place.
  bool isSureOf(const Place& now) const;
  SheetTexts moved(const SheetTexts& texts) const;

  // For each of the shown rows and columns; none when nothing has moved.
  const std::vector<LineMove>& rows() const { return rows_; }
  const std::vector<LineMove>& columns() const { return columns_; }
  // Whether any of those that were filled have.
  bool areFilledMoved() const;
  // The lower right corners of what was filled before and is now, counted from the first shown cell.
  const Place& filledBefore() const { return filledBefore_; }
  const Place& filledNow() const { return filledNow_; }

 private:
  Place filledBefore_{-1, -1}, filledNow_{-1, -1};
  KxCellRange shown_;
  std::vector<LineMove> rows_, columns_;
};

// Whether a text has words, not just numbers and signs.
bool hasLetter(const std::wstring& text);

// Whether each line is where it was.
bool areInPlace(const std::vector<LineMove>& moves);
