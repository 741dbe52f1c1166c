#pragma once

#include "kxdb/table.h"

// The rows that the fragments of a table show: their own, which are never none, and the labels that are
// repeated.
struct TableBreaks {
  explicit TableBreaks(const KxDbTable& table);

  int count() const { return fragments.length(); }
  // Those that the fragment repeats above and below its own rows.
  KxArray<int> topLabelsOf(int fragment) const;
  KxArray<int> bottomLabelsOf(int fragment) const;
  // The own rows, or the labels, among which the fragment shows the row; its own when it doesn't show it.
  KxArray<int> rowsAround(int fragment, int row) const;

  // The fragment itself when it exists and shows the row, else the one that the row belongs to.
  int fragmentShowingRow(int row, int fragment) const;

  KxArray<KxArray<int>> fragments;
  KxArray<int> topLabels;
  KxArray<int> bottomLabels;
};
