#pragma once

#include <set>

#include "host/links/linked_files.h"

// A row of a list, column by column. However accents are written, texts are the same.
struct ListRow {
  std::vector<std::wstring> texts = {};
  // The texts with letters that no sum would count. By them a row is known.
  std::vector<std::wstring> words = {};
  // Those that the table has instead, where its user has changed them.
  std::vector<std::wstring> typed = {};

  bool isFilled() const;
  bool hasWords() const;
};
using ListRows = std::vector<ListRow>;

// Those of some cells, and what the sheet has below them. Some places hold numbers, whatever is written
// beside these.
ListRows listRows(const SheetTexts& texts, const std::set<std::pair<int, int>>& numbers,
                  const KxCellRange& cells);

// What tells a row from another one.
std::wstring nameOf(const ListRow& row, const ListRow& other);
