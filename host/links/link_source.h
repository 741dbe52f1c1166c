#pragma once

#include <optional>
#include <string>

#include "host/links/linked_files.h"
#include "kxdb/cell_range.h"
#include "kxdb/data_link.h"

// What a link's connection string names: "file!sheet!range". Without the rest it is all of the first sheet.
struct LinkSource {
  // Looks for the file where the link names it, then beside the drawing. None for a range that isn't one.
  static std::optional<LinkSource> of(const KxDbDataLink& link);

  // A cell of the range, counted from its first one; null outside.
  const std::wstring* find(const SheetTexts& sheet, int row, int column) const;
  // The same; makes the sheet larger where it is too small.
  std::wstring* make(SheetTexts& sheet, int row, int column) const;

  std::wstring file, sheet;
  bool isNamesake = false;  // of the file that is gone; it may be another one
  std::optional<KxCellRange> range;

 private:
  struct Place {
    std::size_t row, column;
  };
  std::optional<Place> placeOf(int row, int column) const;
};
