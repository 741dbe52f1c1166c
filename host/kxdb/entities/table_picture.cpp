/*
 * Draws a table part by part and band by band. In each band the merged blocks that began further
 * up come first, then the cells of its rows, then the lines, which so end up over the fills. The
 * members offset_ and band_ say where drawing stands; boxOf() and drawLines() read them, so they
 * must be set before any cell or line is drawn. Whoever changes the colour or fill puts back own_,
 * the traits as they were at the start.
 */
#include "host/kxdb/entities/table_picture.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/table_look.h"
#include "kxgi/extents.h"

namespace {

const KxGridProperty kNoLine{.color = {}, .isVisible = false};

}  // namespace

void TablePicture::draw(const RowTest& isWanted) {
  // Found once for the whole table, as the line code asks it again and again. While no cell has
  // edges of its own, the lines needn't look at cells for their appearance.
  hasOwnLines_ = std::any_of(table_.cells().begin(), table_.cells().end(),
                             [](const KxDbTableCell& cell) { return !cell.edges.isEmpty(); });
  for (const TableGrid::Fragment& fragment : table_.grid().fragments)
    for (const TableGrid::Band& band : fragment.bands) {
      offset_ = fragment.offset;
      band_ = band;
      // Neither these blocks nor the lines are put to the row test; it picks only among the cells
      // that begin in the band.
      drawEarlierBlocks();
      for (int row = band.first; row <= band.last; ++row)
        if (!isWanted || isWanted(fragment, band, row)) drawCells(fragment.offset, band, row);
      drawLines();
    }
}

void TablePicture::drawCells(double offset, const TableGrid::Band& band, int row) {
  // Set here as well, because this method can be called from outside without draw().
  offset_ = offset;
  band_ = band;
  const KxArray<KxDbTableCell>& cells = table_.cells();
  for (auto cell = cells.from(row); cell != cells.end() && cell->row == row; ++cell)
    drawCell(cell->row, cell->column);
}

// Merged ones that reach into the band from above.
void TablePicture::drawEarlierBlocks() {
  // Sorted so that the blocks are drawn by row and column, whatever the order of the merges. Those
  // whose first cell isn't stored are left out, since drawCell() uses the found cell without a
  // test.
  std::vector<std::pair<int, int>> first;
  for (const KxCellRange& block : table_.merges())
    if (block.topRow < band_.first && block.bottomRow >= band_.first &&
        table_.findCell(block.topRow, block.leftColumn))
      first.emplace_back(block.topRow, block.leftColumn);
  std::sort(first.begin(), first.end());
  for (const auto& [row, column] : first) drawCell(row, column);
}

// What the band shows of the cells.
CellBox TablePicture::boxOf(const KxCellRange& block) const {
  const TableGrid& grid = table_.grid();
  // A block over rows 2 to 6 in a band of rows 4 to 9 is cut to 4 to 6. It then starts at the
  // band's own start, and its height is rowsBetween(4, 7), the end being exclusive.
  const int first = std::max(block.topRow, band_.first), last = std::min(block.bottomRow, band_.last);
  return {offset_ + grid.columnsBetween(0, block.leftColumn),
          band_.start + grid.rowsBetween(band_.first, first),
          grid.columnsBetween(block.leftColumn, block.rightColumn + 1), grid.rowsBetween(first, last + 1)};
}

void TablePicture::drawCell(int row, int column) {
  const KxCellRange block = blockAt(table_, row, column);
  // Cells covered by a merged block draw nothing; its first cell draws for the whole box.
  if (block.topRow != row || block.leftColumn != column) return;
  const CellBox box = boxOf(block);
  if (const CellLook look(table_, row, column); look.isFilled()) {
    draw_.subEntityTraits().setTrueColor(look.background());
    draw_.subEntityTraits().setFillType(kKxGiFillAlways);
    const KxGePoint3d corners[] = {frame_.at(box.along, box.down), frame_.at(box.along + box.width, box.down),
                                   frame_.at(box.along + box.width, box.down + box.height),
                                   frame_.at(box.along, box.down + box.height)};
    draw_.geometry().polygon(4, corners);
    // Put back before the contents are drawn, or they would take on the colour of the fill.
    draw_.subEntityTraits() = own_;
  }
  const CellTexts texts(table_, row, column, box);
  // Counts texts apart from contents, as blocks have no entry there. This relies on CellTexts
  // holding one text for each other content, in the same order.
  std::size_t next = 0;
  const KxArray<KxDbCellContent>& contents = table_.findCell(row, column)->contents;
  for (const KxDbCellContent& content : contents) {
    if (!content.color.isByBlock() && !content.color.isByLayer())
      draw_.subEntityTraits().setTrueColor(content.color);
    if (content.type == KxDb::kCellContentBlock)
      drawBlock(content, content.isAutoScaled ? fittingScale(content, row, column, box) : content.scale, box);
    else
      texts.texts[next++]->worldDraw(&draw_);
    draw_.subEntityTraits() = own_;
  }
}

// With which the block fills the room between the cell's margins.
double TablePicture::fittingScale(const KxDbCellContent& content, int row, int column,
                                  const CellBox& box) const {
  // Measured with its own rotation but without the table's, because the box is also measured along
  // the table's axes.
  KxDbBlockReference alone;
  alone.setLayer(table_.layerId());
  alone.setBlockTableRecord(content.block);
  alone.setRotation(content.rotation);
  KxGePoint3d least, most;
  if (!kxgiGetDrawableExtents(alone, least, most)) return content.scale;
  const auto margin = [&](KxDb::CellMargin kind) { return table_.margin(row, column, kind); };
  const double along = (box.width - margin(KxDb::kCellMarginLeft) - margin(KxDb::kCellMarginRight)) /
                       (most.x - least.x),
               across = (box.height - margin(KxDb::kCellMarginTop) - margin(KxDb::kCellMarginBottom)) /
                        (most.y - least.y);
  // The smaller ratio keeps the block inside both ways: an extent of 2 by 1 in a room of 6 by 4
  // gives 3 and 4, so 3.
  const double scale = std::min(along, across);
  // A flat block divides by zero in one direction, and the other then decides. If both fail, or
  // the margins leave no room and the ratio isn't positive, the content's own scale is kept.
  return std::isfinite(scale) && scale > 0 ? scale : content.scale;
}

void TablePicture::drawBlock(const KxDbCellContent& content, double scale, const CellBox& box) {
  KxDbBlockReference shown;
  shown.setLayer(table_.layerId());
  shown.setBlockTableRecord(content.block);
  shown.setNormal(table_.normal());
  shown.setRotation(table_.rotation() + content.rotation);
  shown.setScaleFactors({scale, scale, scale});
  shown.setPosition(frame_.at(box.along + box.width / 2, box.down + box.height / 2));
  shown.worldDraw(&draw_);
}

bool TablePicture::areApart(int row, int column, int otherRow, int otherColumn) const {
  // A neighbour outside the table counts as apart, which is what gets the outer left and right
  // lines drawn.
  return !table_.has(row, column) || !table_.has(otherRow, otherColumn) ||
         blockAt(table_, row, column) != blockAt(table_, otherRow, otherColumn);
}

// Between the cells, but not through merged ones; each line as long as it goes.
void TablePicture::drawLines() {
  const TableGrid& grid = table_.grid();
  const int rows = band_.last - band_.first + 1, columns = table_.numColumns();
  const auto isPlain = [&](int row) { return !hasOwnLines_ && !grid.merges.hasAny(row); };
  // One line more than there are rows, as both ends of the band have one.
  for (int row = 0; row <= rows; ++row) {
    const double down = band_.start + grid.rowsBetween(band_.first, band_.first + row);
    const int below = band_.first + row;
    // With no merges in the rows on either side and no edges set anywhere, the line looks the same
    // throughout and can be drawn in one stroke.
    const bool isPlainLine = isPlain(below - 1) && isPlain(below);
    drawRuns(
        columns, [&](int) { return isPlainLine; },
        [&](int column) {
          // The ends of a band are drawn even through a merged block, so that a block cut by a
          // break is closed off. There -1 takes the place of the row beyond, which may not be what
          // is shown next to this band.
          const bool isDrawn = row == 0 || row == rows || areApart(below - 1, column, below, column);
          return isDrawn ? lineBetween(row == 0 ? -1 : below - 1, column, KxDb::kGridLineBottom,
                                       row == rows ? -1 : below, column, KxDb::kGridLineTop)
                         : kNoLine;
        },
        [&](int column) { return frame_.at(offset_ + grid.columnsBetween(0, column), down); });
  }
  for (int column = 0; column <= columns; ++column) {
    const double along = offset_ + grid.columnsBetween(0, column);
    // The same with the roles exchanged: the run goes down the rows, and merged blocks interrupt
    // it between columns.
    drawRuns(
        rows, [&](int row) { return isPlain(band_.first + row); },
        [&](int row) {
          const int own = band_.first + row;
          return areApart(own, column - 1, own, column)
                     ? lineBetween(own, column - 1, KxDb::kGridLineRight, own, column, KxDb::kGridLineLeft)
                     : kNoLine;
        },
        [&](int row) {
          return frame_.at(along, band_.start + grid.rowsBetween(band_.first, band_.first + row));
        });
  }
}

// Merged cells say how their lines look each for itself.
KxGridProperty TablePicture::lineBetween(int row, int column, KxDb::GridLine line, int otherRow,
                                         int otherColumn, KxDb::GridLine otherLine) const {
  if (!hasOwnLines_) return {};
  // The cell above or to the left has the first say on a shared line; the other one is asked only
  // when that has no override.
  return table_.getOverride(row, column, line) ? table_.getGridProperty(row, column, line)
                                               : table_.getGridProperty(otherRow, otherColumn, otherLine);
}

// What is plain looks alike, which needn't be found out each time.
template <typename IsPlain, typename LookOf, typename At>
void TablePicture::drawRuns(int count, IsPlain isPlain, LookOf lookOf, At at) {
  // Joins neighbours of equal look into one stroke: looks A, A, B give a line from 0 to 2 and one
  // from 2 to 3. Within plain stretches lookOf() isn't called again, so isPlain may hold only
  // where the look can't change.
  for (int start = 0; start < count;) {
    const KxGridProperty look = lookOf(start);
    int end = start + 1;
    while (end < count && ((isPlain(end - 1) && isPlain(end)) || lookOf(end) == look)) ++end;
    if (look.isVisible) {
      if (!look.color.isByBlock()) draw_.subEntityTraits().setTrueColor(look.color);
      const KxGePoint3d ends[] = {at(start), at(end)};
      draw_.geometry().polyline(2, ends);
      if (!look.color.isByBlock()) draw_.subEntityTraits() = own_;
    }
    start = end;
  }
}
