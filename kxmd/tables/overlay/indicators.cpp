/*
 * Lays out the boxes with row numbers and column letters around a table and hands them to the
 * overlay drawable. Sizes come first, from the table's lowest row; then each fragment with an
 * outline gets its rows and columns, and the label height follows from what was met on the way.
 * For an edited table the selection is placed before that, and without a visible one no boxes are
 * built.
 */
#include "tables/overlay/indicators.h"

#include <algorithm>

#include "access/shown_layer.h"
#include "kxdb/cell_names.h"
#include "tables/cells/cell_queries.h"
#include "tables/cells/selection_grips.h"

namespace {

struct LabelSizes {
  double text = 0;
  double margin = 3;

  // Wider than the column band is high, as row numbers run across their band: text 4 and margin 1
  // give 9 here and 5 above the columns.
  double rowBand() const { return 2 * text + margin; }
  double columnBand() const { return text + margin; }
};

int lowestRow(const KxDbTable& table) {
  int lowest = 0;
  for (int row = 1; row < table.numRows(); ++row)
    if (table.rowHeight(row) < table.rowHeight(lowest)) lowest = row;
  return lowest;
}

double textHeightOf(const KxDbTable& table, int row, int column) {
  const int count = table.numContents(row, column);
  if (count == 0) return table.textHeight(row, column);
  for (int content = 0; content < count; ++content)
    if (table.contentType(row, column, content) != KxDb::kCellContentBlock)
      return table.textHeight(row, column, content);
  return 0;
}

// Of the row that leaves the least room.
LabelSizes labelSizes(const KxDbTable& table) {
  const int row = lowestRow(table);
  LabelSizes sizes;
  sizes.margin = table.margin(row, 0, KxDb::kCellMarginLeft);
  for (int column = 0; column < table.numColumns(); ++column)
    sizes.text = std::max(sizes.text, textHeightOf(table, row, column));
  return sizes;
}

class IndicatorBuilder {
 public:
  IndicatorBuilder(const KxDbTable& table, CTableCellDrawable& drawable)
      : table_(table), drawable_(drawable), axes_(table), breaks_(table), sizes_(labelSizes(table)) {}

  void build() {
    for (int fragment = 0; fragment < breaks_.count(); ++fragment)
      if (const auto outline = fragmentOutline(table_, breaks_, fragment)) {
        const int count = addRows(outline->start, fragment);
        // Row boxes of all fragments share one list, so the counts tell where each fragment's part
        // ends: 5 and 4 for nine boxes.
        drawable_.rowCounts.push_back(count);
        addColumns(outline->start);
      }
    // With a least row height of 8, a column band of 5 and letters up to "AB", this is 0.75 * 5 /
    // 2 = 1.875; row numbers don't count towards the longest label.
    const double height = kTextPart * std::min(leastHeight_, sizes_.columnBand()) / longestLabel_;
    if (height > 0) drawable_.textHeight = height;
  }

 private:
  static constexpr double kTextPart = 0.75;  // of the room for a label

  int addRows(const KxGePoint3d& start, int fragment) {
    int count = 0;
    double down = 0;
    // Label rows that a fragment shows above or below its own rows take up height as well, so
    // leaving them out would shift the boxes that follow.
    for (const KxArray<int>& rows :
         {breaks_.topLabelsOf(fragment), breaks_.fragments[fragment], breaks_.bottomLabelsOf(fragment)})
      for (const int row : rows) {
        const double height = table_.rowHeight(row);
        leastHeight_ = std::min(leastHeight_, height);
        const KxGePoint3d near = start + axes_.advance * down, far = near + axes_.advance * height;
        const KxGeVector3d back = axes_.direction * sizes_.rowBand();
        drawable_.addIndicator({near - back, near, far - back, far}, text::format(L"%d", row + 1), true);
        down += height;
        ++count;
      }
    return count;
  }

  void addColumns(const KxGePoint3d& start) {
    double along = 0;
    for (int column = 0; column < table_.numColumns(); ++column) {
      const KxGeVector3d width = axes_.direction * table_.columnWidth(column);
      // The band goes against the direction of the rows, so it lies outside the table also when
      // they run upwards.
      const KxGePoint3d below = start + axes_.direction * along,
                        above = below - axes_.advance * sizes_.columnBand();
      const KxString letters = columnLetters(column);
      longestLabel_ = std::max(longestLabel_, letters.length());
      drawable_.addIndicator({above, above + width, below, below + width}, letters, false);
      along += table_.columnWidth(column);
    }
  }

  const KxDbTable& table_;
  CTableCellDrawable& drawable_;
  const TableAxes axes_;
  const TableBreaks breaks_;
  const LabelSizes sizes_;
  double leastHeight_ = table_.rowHeight(0);
  int longestLabel_ = 1;
};

bool placeSelection(const KxDbTable& table, CTableCellDrawable& drawable, int fragment) {
  const TableBreaks breaks(table);
  const TableCellRange selected = table.getSubSelection();
  // A fragment number outside the table's range, such as -1, falls back to the first.
  const auto shown =
      hasUnsetSide(selected)
          ? std::nullopt
          : shownSelection(table, breaks, fragment < breaks.count() ? std::max(fragment, 0) : 0, selected);
  if (!shown) return false;
  const TableAxes axes(table);
  const KxGeVector3d along = axes.direction * shown->width, down = axes.advance * shown->height;
  const KxGePoint3d start = shown->start, end = start + down;
  // The upper edge comes first in both cases: when rows run upwards, the end is above the start.
  drawable.tableCorners = axes.rowsRunDown ? std::array{start, start + along, end, end + along}
                                           : std::array{end, end + along, start, start + along};
  return true;
}

}  // namespace

void buildTableIndicators(const KxDbTable& table, CTableCellDrawable& drawable, bool isEdited, int fragment) {
  drawable.isOutlineValid = isEdited;
  // Set again only past the selection check, so an overlay without a placed selection names no
  // table.
  drawable.tableId = KxDbObjectId();
  drawable.reset();
  const TableAxes axes(table);
  drawable.rowsRunDown = axes.rowsRunDown;
  if (isEdited && !placeSelection(table, drawable, fragment)) return;
  drawable.tableId = table.objectId();
  IndicatorBuilder(table, drawable).build();
  drawable.textAngle = axes.normal.perpVector().angleTo(axes.direction, axes.normal);
  drawable.textDirection = axes.normal;
  drawable.textColor = displayRgbOfColor(table.color());
  computeDataLinkMarks(table, drawable);
}

void showIndicatorsOf(KxDbObjectId tableId, ShownOverlay& overlay) {
  // Hidden first, so that a table that can't be opened or seen leaves no old boxes behind.
  overlay.hide();
  const KxDbObjectPointer<KxDbTable> table(tableId);
  if (!table || !isShownByLayer(*table)) return;
  buildTableIndicators(*table, overlay.drawable, false, -1);
  overlay.show(kWithoutFrame);
}
