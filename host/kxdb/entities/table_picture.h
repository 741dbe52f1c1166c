#pragma once

#include <functional>

#include "host/kxdb/entities/table_grid.h"
#include "kxgi/draw.h"
#include "kxgi/drawable.h"

struct CellBox;

// Asked for each row that a band shows.
using RowTest = std::function<bool(const TableGrid::Fragment&, const TableGrid::Band&, int row)>;

// Draws a table as it is seen.
class TablePicture {
 public:
  TablePicture(const KxDbTable& table, KxGiWorldDraw& draw)
      : table_(table), frame_(table), draw_(draw), own_(draw.subEntityTraits()) {}

  // Its lines, and the cells that begin in the rows that pass the test.
  void draw(const RowTest& isWanted = {});
  // The cells that begin in a row, as that stands in a band.
  void drawCells(double offset, const TableGrid::Band& band, int row);

 private:
  void drawEarlierBlocks();
  CellBox boxOf(const KxCellRange& block) const;
  void drawCell(int row, int column);
  double fittingScale(const KxDbCellContent& content, int row, int column, const CellBox& box) const;
  void drawBlock(const KxDbCellContent& content, double scale, const CellBox& box);
  void drawLines();
  bool areApart(int row, int column, int otherRow, int otherColumn) const;
  KxGridProperty lineBetween(int row, int column, KxDb::GridLine line, int otherRow, int otherColumn,
                             KxDb::GridLine otherLine) const;
  template <typename IsPlain, typename LookOf, typename At>
  void drawRuns(int count, IsPlain isPlain, LookOf lookOf, At at);

  const KxDbTable& table_;
  const TableFrame frame_;
  KxGiWorldDraw& draw_;
  const KxGiSubEntityTraits own_;
  TableGrid::Band band_{};
  double offset_ = 0;
  bool hasOwnLines_ = false;
};

// A table of which only some rows are wanted.
class TableRows : public KxGiDrawable {
 public:
  TableRows(KxDbTable& table, RowTest isWanted) : table_(table), isWanted_(std::move(isWanted)) {}

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override { return table_.setAttributes(traits); }
  bool subWorldDraw(KxGiWorldDraw* draw) override {
    TablePicture(table_, *draw).draw(isWanted_);
    return true;
  }

 private:
  KxDbTable& table_;
  const RowTest isWanted_;
};
