/*
 * Reads from the host which rows each fragment shows and looks rows up there. A fragment's own
 * rows are searched before the repeated labels, and a row found nowhere falls back to the given
 * fragment's own rows, or to fragment 0.
 */
#include "tables/cells/table_breaks.h"

TableBreaks::TableBreaks(const KxDbTable& table) {
  kxdbGetTableBreakInfo(&table, fragments, topLabels, bottomLabels);
}

KxArray<int> TableBreaks::topLabelsOf(int fragment) const {
  // With three fragments, labels repeat above 1 and 2, and below 0 and 1.
  return fragment > 0 ? topLabels : KxArray<int>();
}

KxArray<int> TableBreaks::bottomLabelsOf(int fragment) const {
  return fragment < count() - 1 ? bottomLabels : KxArray<int>();
}

KxArray<int> TableBreaks::rowsAround(int fragment, int row) const {
  const KxArray<int>& own = fragments[fragment];
  if (own.contains(row)) return own;
  for (const KxArray<int>& labels : {topLabelsOf(fragment), bottomLabelsOf(fragment)})
    if (labels.contains(row)) return labels;
  return own;
}

int TableBreaks::fragmentShowingRow(int row, int fragment) const {
  if (fragment >= 0 && fragment < count() && rowsAround(fragment, row).contains(row)) return fragment;
  for (int i = 0; i < count(); ++i)
    if (fragments[i].contains(row)) return i;
  return 0;
}
