/*
 * Names the cells inside an overlay's frame by the labels beside it. Frame and indicators are
 * reduced to spans along the columns and down the rows, and an indicator belongs to the frame if
 * its middle lies within. Fragments are tried in turn, and the first with both a column and a row
 * inside gives the answer.
 */
#include "host/view/overlay_look.h"

#include <algorithm>

namespace {

// From where to where something reaches along a direction.
struct Span {
  template <typename Points>
  Span(const Points& points, const KxGeVector3d& direction) {
    for (const KxGePoint3d& point : points) {
      const double at = (point - KxGePoint3d()).dotProduct(direction);
      from = std::min(from, at);
      to = std::max(to, at);
    }
  }
  // Going by the middle forgives edges that don't quite meet: a frame from 10 to 30 holds a column
  // from 9.5 to 20.5, but not its neighbour from 30 to 40.
  bool holdsMiddleOf(const Span& other) const {
    const double middle = (other.from + other.to) / 2;
    return middle > from && middle < to;
  }

  // Inverted at first, so that the first point sets both ends.
  double from = HUGE_VAL, to = -HUGE_VAL;
};

using Indicators = std::vector<KxGiTableOverlay::Indicator>;

struct Ends {
  const Indicators::value_type* first = nullptr;
  const Indicators::value_type* last = nullptr;
};

Ends beside(const Span& frame, const KxGeVector3d& direction, const Indicators& indicators, std::size_t from,
            std::size_t to) {
  Ends ends;
  for (std::size_t i = from; i < to; ++i)
    if (frame.holdsMiddleOf(Span(indicators[i].corners, direction))) {
      if (!ends.first) ends.first = &indicators[i];
      ends.last = &indicators[i];
    }
  return ends;
}

}  // namespace

std::wstring framedCells(const KxGiTableOverlay& overlay) {
  const std::size_t fragments = overlay.rowCounts.size();
  if (overlay.tableId.isNull() || !overlay.isOutlineValid || fragments == 0) return L"";
  // Each fragment has its own run of letters: with 12 letters and 3 fragments there are 4 each,
  // and the second fragment uses 4 to 7.
  const std::size_t columns = overlay.columnIndicators.size() / fragments;
  const auto& letter = overlay.columnIndicators.front().corners;
  const auto& number = overlay.rowIndicators.front().corners;
  // Taken from the corners of the labels, so that a table turned in space is measured along its
  // own directions.
  const KxGeVector3d along = (letter[1] - letter[0]).normal(), down = (number[2] - number[0]).normal();
  const Span width(overlay.outline, along), height(overlay.outline, down);
  std::size_t firstRow = 0;
  for (std::size_t i = 0; i < fragments; ++i) {
    const std::size_t endRow = firstRow + static_cast<std::size_t>(overlay.rowCounts[i]);
    const Ends letters = beside(width, along, overlay.columnIndicators, i * columns, (i + 1) * columns);
    const Ends numbers = beside(height, down, overlay.rowIndicators, firstRow, endRow);
    // Moved on before the loop may skip a fragment, or the next one would read the wrong rows.
    firstRow = endRow;
    if (!letters.first || !numbers.first) continue;
    const auto name = [](const auto* column, const auto* row) {
      return std::wstring(column->label.view()) + std::wstring(row->label.view());
    };
    const std::wstring first = name(letters.first, numbers.first), last = name(letters.last, numbers.last);
    return first == last ? first : first + L":" + last;
  }
  return L"";
}
