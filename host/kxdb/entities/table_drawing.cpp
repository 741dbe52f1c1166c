#include <algorithm>
#include <cmath>

#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/table_grid.h"
#include "kxgi/draw.h"
#include "kxgi/extents.h"

// A table as it is seen, and the room that its texts need.

namespace {

const KxGridProperty kNoLine{.color = {}, .isVisible = false};

class TablePicture {
 public:
  TablePicture(const KxDbTable& table, KxGiWorldDraw& draw)
      : table_(table), frame_(table), draw_(draw), own_(draw.subEntityTraits()) {
    for (const KxDbTableCell& cell : table.cells()) hasOwnLines_ = hasOwnLines_ || !cell.edges.isEmpty();
  }

  void drawBand(double offset, const TableGrid::Band& band) {
    band_ = band;
    offset_ = offset;
    for (const KxDbTableCell& cell : table_.cells())
      if (cell.row <= band.last) drawCell(cell.row, cell.column);
    drawLines();
  }

 private:
  // What the band shows of the cells.
  CellBox boxOf(const KxCellRange& block) const {
    const TableGrid& grid = table_.grid();
    const int first = std::max(block.topRow, band_.first), last = std::min(block.bottomRow, band_.last);
    return {offset_ + grid.columnsBetween(0, block.leftColumn),
            band_.start + grid.rowsBetween(band_.first, first),
            grid.columnsBetween(block.leftColumn, block.rightColumn + 1), grid.rowsBetween(first, last + 1)};
  }

  void drawCell(int row, int column) {
    const KxCellRange block = blockAt(table_, row, column);
    if (block.topRow != row || block.leftColumn != column || block.bottomRow < band_.first) return;
    const CellBox box = boxOf(block);
    if (!table_.isBackgroundColorNone(row, column)) {
      draw_.subEntityTraits().setTrueColor(table_.backgroundColor(row, column));
      draw_.subEntityTraits().setFillType(kKxGiFillAlways);
      const KxGePoint3d corners[] = {frame_.at(box.along, box.down),
                                     frame_.at(box.along + box.width, box.down),
                                     frame_.at(box.along + box.width, box.down + box.height),
                                     frame_.at(box.along, box.down + box.height)};
      draw_.geometry().polygon(4, corners);
      draw_.subEntityTraits() = own_;
    }
    const CellTexts texts(table_, row, column, box);
    std::size_t next = 0;
    const KxArray<KxDbCellContent>& contents = table_.findCell(row, column)->contents;
    for (const KxDbCellContent& content : contents) {
      if (!content.color.isByBlock() && !content.color.isByLayer())
        draw_.subEntityTraits().setTrueColor(content.color);
      if (content.type == KxDb::kCellContentBlock)
        drawBlock(content, content.isAutoScaled ? fittingScale(content, row, column, box) : content.scale,
                  box);
      else
        texts.texts[next++]->worldDraw(&draw_);
      draw_.subEntityTraits() = own_;
    }
  }

  // With which the block fills the room between the cell's margins.
  double fittingScale(const KxDbCellContent& content, int row, int column, const CellBox& box) const {
    KxDbBlockReference alone;
    alone.setBlockTableRecord(content.block);
    alone.setRotation(content.rotation);
    KxGePoint3d least, most;
    if (!kxgiGetDrawableExtents(alone, least, most)) return content.scale;
    const auto margin = [&](KxDb::CellMargin kind) { return table_.margin(row, column, kind); };
    const double along = (box.width - margin(KxDb::kCellMarginLeft) - margin(KxDb::kCellMarginRight)) /
                         (most.x - least.x),
                 across = (box.height - margin(KxDb::kCellMarginTop) - margin(KxDb::kCellMarginBottom)) /
                          (most.y - least.y);
    const double scale = std::min(along, across);
    return std::isfinite(scale) && scale > 0 ? scale : content.scale;
  }

  void drawBlock(const KxDbCellContent& content, double scale, const CellBox& box) {
    KxDbBlockReference shown;
    shown.setBlockTableRecord(content.block);
    shown.setNormal(table_.normal());
    shown.setRotation(table_.rotation() + content.rotation);
    shown.setScaleFactors({scale, scale, scale});
    shown.setPosition(frame_.at(box.along + box.width / 2, box.down + box.height / 2));
    shown.worldDraw(&draw_);
  }

  // Between the cells, but not through merged ones; each line as long as it goes.
  void drawLines() {
    const TableGrid& grid = table_.grid();
    const auto areApart = [&](int row, int column, int otherRow, int otherColumn) {
      return !table_.has(row, column) || !table_.has(otherRow, otherColumn) ||
             blockAt(table_, row, column) != blockAt(table_, otherRow, otherColumn);
    };
    const int rows = band_.last - band_.first + 1, columns = table_.numColumns();
    for (int row = 0; row <= rows; ++row) {
      const double down = band_.start + grid.rowsBetween(band_.first, band_.first + row);
      drawRuns(
          columns,
          [&](int column) {
            const int below = band_.first + row;
            const bool isDrawn = row == 0 || row == rows || areApart(below - 1, column, below, column);
            return isDrawn ? lineBetween(row == 0 ? -1 : below - 1, column, KxDb::kGridLineBottom,
                                         row == rows ? -1 : below, column, KxDb::kGridLineTop)
                           : kNoLine;
          },
          [&](int column) { return frame_.at(offset_ + grid.columnsBetween(0, column), down); });
    }
    for (int column = 0; column <= columns; ++column) {
      const double along = offset_ + grid.columnsBetween(0, column);
      drawRuns(
          rows,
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
  KxGridProperty lineBetween(int row, int column, KxDb::GridLine line, int otherRow, int otherColumn,
                             KxDb::GridLine otherLine) const {
    if (!hasOwnLines_) return {};
    return table_.getOverride(row, column, line) ? table_.getGridProperty(row, column, line)
                                                 : table_.getGridProperty(otherRow, otherColumn, otherLine);
  }

  template <typename LookOf, typename At>
  void drawRuns(int count, LookOf lookOf, At at) {
    for (int start = 0; start < count;) {
      const KxGridProperty look = lookOf(start);
      int end = start + 1;
      while (end < count && lookOf(end) == look) ++end;
      if (look.isVisible) {
        if (!look.color.isByBlock()) draw_.subEntityTraits().setTrueColor(look.color);
        const KxGePoint3d ends[] = {at(start), at(end)};
        draw_.geometry().polyline(2, ends);
        if (!look.color.isByBlock()) draw_.subEntityTraits() = own_;
      }
      start = end;
    }
  }

  const KxDbTable& table_;
  const TableFrame frame_;
  KxGiWorldDraw& draw_;
  const KxGiSubEntityTraits own_;
  TableGrid::Band band_{};
  double offset_ = 0;
  bool hasOwnLines_ = false;
};

}  // namespace

bool KxDbTable::subWorldDraw(KxGiWorldDraw* draw) {
  TablePicture picture(*this, *draw);
  for (const TableGrid::Fragment& fragment : grid().fragments)
    for (const TableGrid::Band& band : fragment.bands) picture.drawBand(fragment.offset, band);
  return true;
}

Kstx::ErrorStatus KxDbTable::recompute(bool) { return growRows(0, numRows() - 1); }

// A merged block gets the room that it lacks in its last row.
Kstx::ErrorStatus KxDbTable::growRows(int first, int last) {
  const auto meetsRows = [&](const KxCellRange& block) {
    return block.bottomRow >= first && block.topRow <= last;
  };
  int top = first, bottom = last;
  for (const KxCellRange& block : merges_) {
    if (!meetsRows(block)) continue;
    top = std::min(top, block.topRow);
    bottom = std::max(bottom, block.bottomRow);
  }
  std::vector<std::pair<KxCellRange, double>> needed;
  auto cell = std::lower_bound(cells_.begin(), cells_.end(), top,
                               [](const KxDbTableCell& a, int row) { return a.row < row; });
  for (; cell != cells_.end() && cell->row <= bottom; ++cell) {
    if (cell->contents.isEmpty()) continue;
    const KxCellRange block = blockAt(*this, cell->row, cell->column);
    if (!meetsRows(block)) continue;
    needed.emplace_back(
        block, CellTexts(*this, cell->row, cell->column, boxOf(*this, cell->row, cell->column)).height);
  }
  std::stable_sort(needed.begin(), needed.end(), [](const auto& a, const auto& b) {
    return a.first.bottomRow - a.first.topRow < b.first.bottomRow - b.first.topRow;
  });
  for (const auto& [block, height] : needed) {
    double present = 0;
    for (int row = block.topRow; row <= block.bottomRow; ++row) present += rowHeight(row);
    if (height <= present) continue;
    const Kstx::ErrorStatus status =
        setRowHeight(block.bottomRow, rowHeight(block.bottomRow) + height - present);
    if (status != Kstx::eOk) return status;
  }
  return Kstx::eOk;
}
