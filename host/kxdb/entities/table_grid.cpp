/*
 * Works out once where the rows, columns and fragments of a table lie. The constructor turns sizes
 * into running sums, enters merged and linked ranges into a RangeIndex each, and cuts the rows
 * into fragments made of bands. The sizes are copied, so a table of another shape needs a new
 * grid. TableFrame turns distances along and down into points in space.
 */
#include "host/kxdb/entities/table_grid.h"

#include <algorithm>

void RangeIndex::add(const KxCellRange& range, int number) {
  const auto end = static_cast<std::size_t>(range.bottomRow) + 1;
  if (rows_.size() < end) rows_.resize(end);
  for (int row = range.topRow; row <= range.bottomRow; ++row) {
    std::vector<Span>& spans = rows_[static_cast<std::size_t>(row)];
    const Span span{range.leftColumn, range.rightColumn, number};
    // Sorted by the left column, which the binary search in find relies on.
    spans.insert(std::upper_bound(spans.begin(), spans.end(), span,
                                  [](const Span& a, const Span& b) { return a.left < b.left; }),
                 span);
  }
}

int RangeIndex::find(int row, int column) const {
  if (row < 0 || static_cast<std::size_t>(row) >= rows_.size()) return -1;
  const std::vector<Span>& spans = rows_[static_cast<std::size_t>(row)];
  // Only the last range that starts at or before the column can hold it, since ranges don't meet.
  // With columns 0 to 1 and 3 to 5, column 2 comes to the first one, which ends too early: -1.
  const auto after = std::upper_bound(spans.begin(), spans.end(), column,
                                      [](int wanted, const Span& span) { return wanted < span.left; });
  return after != spans.begin() && column <= after[-1].right ? after[-1].number : -1;
}

TableGrid::TableGrid(const KxDbTable& table, const KxArray<KxCellRange>& mergedRanges,
                     const KxArray<KxDbTableLink>& linkedRanges, const KxArray<int>& breakRows, int topLabels,
                     int bottomLabels)
    : rowStarts_{0}, columnStarts_{0}, firstRows_{0} {
  const int rows = table.numRows();
  for (int row = 0; row < rows; ++row) rowStarts_.push_back(rowStarts_.back() + table.rowHeight(row));
  for (int column = 0; column < table.numColumns(); ++column)
    columnStarts_.push_back(columnStarts_.back() + table.columnWidth(column));
  for (int i = 0; i < mergedRanges.length(); ++i) merges.add(mergedRanges[i], i);
  for (int i = 0; i < linkedRanges.length(); ++i) links.add(linkedRanges[i].range, i);

  firstRows_.insert(firstRows_.end(), breakRows.begin(), breakRows.end());
  const std::size_t count = firstRows_.size();
  for (std::size_t i = 0; i < count; ++i) {
    Fragment fragment{static_cast<double>(i) * (width() + table.breakSpacing()), {}};
    double start = 0;
    const auto add = [&](int first, int end) {
      if (first < end) fragment.bands.push_back({first, end - 1, start});
      start += rowsBetween(first, end);
    };
    // Labels are repeated where the table was cut. Ten rows, a break before row 6 and one label at
    // each end: the first fragment shows 0 to 5 and 9, the second 0 and 6 to 9.
    if (i > 0) add(0, topLabels);
    add(firstRows_[i], i + 1 < count ? firstRows_[i + 1] : rows);
    if (i + 1 < count) add(rows - bottomLabels, rows);
    fragments.push_back(std::move(fragment));
  }
}

int TableGrid::fragmentOf(int row) const {
  return static_cast<int>(std::upper_bound(firstRows_.begin(), firstRows_.end(), row) - firstRows_.begin()) -
         1;
}

const TableGrid::Band& TableGrid::ownRows(int fragment) const {
  const auto number = static_cast<std::size_t>(fragment);
  const std::vector<Band>& bands = fragments[number].bands;
  return *std::find_if(bands.begin(), bands.end(),
                       [&](const Band& band) { return band.first == firstRows_[number]; });
}

const TableGrid::Band* TableGrid::bandWith(int fragment, int row) const {
  if (fragment < 0 || static_cast<std::size_t>(fragment) >= fragments.size()) return nullptr;
  for (const Band& band : fragments[static_cast<std::size_t>(fragment)].bands)
    if (row >= band.first && row <= band.last) return &band;
  return nullptr;
}

// With the normal along z and the direction along x the product points along y, and rows that run
// down advance along -y. advance uses direction, which is declared and so initialised before it.
TableFrame::TableFrame(const KxDbTable& table)
    : origin(table.position()),
      direction(table.direction().normal()),
      advance(table.normal().crossProduct(direction).normal() *
              (table.flowDirection() == KxDbTable::kRowsRunDown ? -1 : 1)) {}
