#pragma once

#include <optional>
#include <string>
#include <utility>

#include "kxdb/cell_range.h"
#include "kxdb/data_link.h"

// What a link's connection string names: "file!sheet!range". Without the rest it is all of the first sheet.
struct LinkSource {
  // Looks for the file where the link names it, then beside the drawing. None for a range that isn't one.
  static std::optional<LinkSource> of(const KxDbDataLink& link);

  // The sheet's row and column of a cell that is counted from the first one of the range; none outside.
  std::optional<std::pair<int, int>> placeOf(int row, int column) const;

  // Without what lies below or right of the range.
  KxCellRange cut(KxCellRange cells) const;

  std::wstring file, sheet;
  bool isNamesake = false;  // of the file that is gone; it may be another one
  std::optional<KxCellRange> range;
};
