#pragma once

#include <functional>

#include "kxdb/block_reference.h"
#include "kxdb/table_cells.h"

class FittingRows;
class KxDbField;
class TableGrid;

#define KXDB_TABLE_MEMBERS(F, OWN)                                 \
  F(KxDbHardPointerId, tableStyle, setTableStyle, {})              \
  F(KxGeVector3d, direction, setDirection, KxGeVector3d::kXAxis)   \
  OWN(int, flowDirection, 0)                                       \
  OWN(KxArray<KxDbTableLine>, rows, KxArray<KxDbTableLine>{{}})    \
  OWN(KxArray<KxDbTableLine>, columns, KxArray<KxDbTableLine>{{}}) \
  OWN(KxArray<KxDbTableCell>, cells, KxArray<KxDbTableCell>())     \
  OWN(KxArray<KxCellRange>, merges, KxArray<KxCellRange>())        \
  OWN(KxArray<KxDbTableLink>, links, KxArray<KxDbTableLink>())     \
  OWN(KxArray<int>, breakRows, KxArray<int>())                     \
  OWN(int, topLabelCount, 0)                                       \
  OWN(int, bottomLabelCount, 0)                                    \
  F(double, breakSpacing, setBreakSpacing, 10)                     \
  OWN(double, styleScale, 1)

// Rows and columns of cells with texts, numbers, fields and blocks. It is placed as a block reference is, by
// the corner where its rows begin, but shows no block. A table may be broken into fragments that stand side
// by side, each with its own rows; all show the same label rows above or below these.
//
// Rows and columns count from 0. Locked cells can be changed here: to heed the locks is up to whoever asks
// the user.
class KxDbTable : public KxDbBlockReference {
  KXRX_DECLARE(KxDbTable)
  KXDB_MEMBERS(KXDB_TABLE_MEMBERS)

 public:
  enum FlowDirection : int { kRowsRunDown = 0, kRowsRunUp = 1 };
  enum HitItem : int { kHitNone = -1, kHitCorner = 0, kHitCell = 1, kHitRow = 2, kHitColumn = 4 };
  // No table has more.
  static constexpr long long kMostCells = 10'000'000;

  KxDbTable();
  ~KxDbTable() override;

  // --- place and size as a whole. The factors are those that it was given last; rows, columns and texts
  // change with them. eCannotScaleNonUniformly when the first two differ.
  Kstx::ErrorStatus setScaleFactors(const KxGeVector3d& factors) override;
  double rotation() const override;
  Kstx::ErrorStatus setRotation(double angle) override;

  // --- rows and columns. There is always one of each.
  int numRows() const { return rows_.length(); }
  int numColumns() const { return columns_.length(); }
  Kstx::ErrorStatus setNumRows(int count);
  Kstx::ErrorStatus setNumColumns(int count);
  // All change in proportion. Sizes are above 0.
  double width() const;
  double height() const;
  Kstx::ErrorStatus setWidth(double width);
  Kstx::ErrorStatus setHeight(double height);
  double rowHeight(int row) const { return rows_[row].size; }
  double columnWidth(int column) const { return columns_[column].size; }
  Kstx::ErrorStatus setRowHeight(int row, double height);
  Kstx::ErrorStatus setColumnWidth(int column, double width);
  int flowDirection() const { return flowDirection_; }
  Kstx::ErrorStatus setFlowDirection(int flow);

  // The new ones look like the one they inherit from and are locked like it, but have no contents. Inside a
  // merged block, a link or a fragment they make it larger.
  Kstx::ErrorStatus insertRowsAndInherit(int index, int inheritFrom, int count);
  Kstx::ErrorStatus insertColumnsAndInherit(int index, int inheritFrom, int count);
  Kstx::ErrorStatus deleteRows(int first, int count);
  Kstx::ErrorStatus deleteColumns(int first, int count);

  // --- places
  // The rectangle of the cell alone, also of a merged one, in its own fragment: upper left, upper right,
  // lower left and lower right corner.
  Kstx::ErrorStatus getCellExtents(int row, int column, bool isOuterCell,
                                   KxArray<KxGePoint3d>& corners) const;
  // The cell that is shown at a point, seen along the direction; a merged block by its first.
  bool hitTest(const KxGePoint3d& point, const KxGeVector3d& viewDirection, double xTolerance,
               double yTolerance, int& row, int& column, int& content, HitItem& item) const;

  // Upper left, upper right, lower left and lower right, of the first fragment.
  Kstx::ErrorStatus getCorners(KxArray<KxGePoint3d>& corners) const;
  // Not 0 when the table is placed by the third of its corners instead of the first.
  int tableLayoutFlag() const { return flowDirection_; }
  Kstx::ErrorStatus setTableLayoutFlag(int flag) { return setFlowDirection(flag); }

  // --- merged cells. Each of the four answers may be left out, and is written only for a merged cell.
  bool isMergedCell(int row, int column, int* firstRow = nullptr, int* lastRow = nullptr,
                    int* firstColumn = nullptr, int* lastColumn = nullptr) const;
  // Only the contents of the first cell stay. Blocks inside the new one become part of it; eInvalidInput when
  // it would cut one.
  Kstx::ErrorStatus mergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn);
  // All blocks that reach into the range.
  Kstx::ErrorStatus unmergeCells(int firstRow, int lastRow, int firstColumn, int lastColumn);

  // --- fragments
  // Breaks the table before the given rows; none makes it whole. The labels are its first and its last rows.
  Kstx::ErrorStatus breakBefore(const KxArray<int>& rows, int topLabelCount, int bottomLabelCount);

  // --- contents; a cell has none, one or several
  int numContents(int row, int column) const;
  KxDb::CellContentType contentType(int row, int column, int content = 0) const;
  // An index of -1 is the end. Answers that of the new content, or -1.
  int createContent(int row, int column, int index);
  Kstx::ErrorStatus deleteContent(int row, int column);
  Kstx::ErrorStatus deleteContent(int row, int column, int content);
  // The others keep their order.
  Kstx::ErrorStatus moveContent(int row, int column, int from, int to);
  bool isContentEditable(int row, int column) const;
  KxValue value(int row, int column, int content = 0) const;
  // Replaces whatever the content was; the first one is made when there is none. A parse option has a text
  // read as the cell's data type says.
  Kstx::ErrorStatus setValue(int row, int column, int content, const KxValue& value, int parseOption = 0);
  // As it reads, in the cell's format.
  KxString textString(int row, int column, int content = 0) const;
  KxDbObjectId fieldId(int row, int column, int content = 0) const;
  // The table owns the field from then on; both stand in the same drawing.
  Kstx::ErrorStatus setFieldId(int row, int column, int content, KxDbObjectId field, int option);
  KxDbObjectId blockTableRecordId(int row, int column, int content = 0) const;
  Kstx::ErrorStatus setBlockTableRecordId(int row, int column, int content, KxDbObjectId block);

  // Copies a cell with fields of its own: its contents behind those that are there, its state, its style with
  // those of its row, its column and its table, and a merged block that begins with it. What such a block
  // covers here stays below it. Both tables stand in the same drawing.
  static constexpr int kCopyCells = 0x8440;
  Kstx::ErrorStatus copyFrom(const KxDbTable& source, int option, const KxCellRange& from,
                             const KxCellRange& to);

  // --- format. What a cell doesn't have itself comes from its style.
  KxDb::CellState cellState(int row, int column) const;
  Kstx::ErrorStatus setCellState(int row, int column, KxDb::CellState state);
  // A row or column of -1 means the style of the whole column or row, and answers its own. A cell without one
  // has that of its column, else of its row, which always has one.
  KxString cellStyle(int row, int column) const;
  Kstx::ErrorStatus setCellStyle(int row, int column, const KxString& name);
  // The names that its table style has.
  Kstx::ErrorStatus getCellStyles(KxArray<KxString>& names) const;
  int alignment(int row, int column) const;
  Kstx::ErrorStatus setAlignment(int row, int column, int alignment);
  bool isBackgroundColorNone(int row, int column) const;
  Kstx::ErrorStatus setBackgroundColorNone(int row, int column, bool none);
  KxCmColor backgroundColor(int row, int column) const;
  Kstx::ErrorStatus setBackgroundColor(int row, int column, const KxCmColor& color);
  // Each content has a colour, a text height, a rotation and a scale, which only blocks heed. Without its
  // number all contents that the cell has are changed.
  KxCmColor contentColor(int row, int column, int content = 0) const;
  Kstx::ErrorStatus setContentColor(int row, int column, const KxCmColor& color);
  Kstx::ErrorStatus setContentColor(int row, int column, int content, const KxCmColor& color);
  double textHeight(int row, int column, int content = 0) const;
  KxDbObjectId textStyle(int row, int column) const;
  Kstx::ErrorStatus setTextHeight(int row, int column, double height);
  Kstx::ErrorStatus setTextHeight(int row, int column, int content, double height);
  double rotation(int row, int column, int content) const;
  Kstx::ErrorStatus setRotation(int row, int column, int content, double angle);
  double scale(int row, int column, int content) const;
  Kstx::ErrorStatus setScale(int row, int column, int content, double scale);
  double margin(int row, int column, KxDb::CellMargin kind) const;
  Kstx::ErrorStatus setMargin(int row, int column, KxDb::CellMargin kind, double size);
  // A block that finds its own size.
  bool isAutoScale(int row, int column, int content) const;
  Kstx::ErrorStatus setAutoScale(int row, int column, int content, bool on);
  KxDb::CellContentLayout contentLayout(int row, int column) const;
  Kstx::ErrorStatus setContentLayout(int row, int column, KxDb::CellContentLayout layout);
  // The lines around a cell. Two cells that share one may each say something else of it: the left or upper
  // one counts.
  KxGridProperty getGridProperty(int row, int column, KxDb::GridLine line) const;
  Kstx::ErrorStatus setGridProperty(int row, int column, KxDb::GridLine line, const KxGridProperty& look);
  // What a content, or a line, doesn't take over from the style; bits.
  int getOverride(int row, int column, int content) const;
  int getOverride(int row, int column, KxDb::GridLine line) const;
  void getDataType(int row, int column, int& dataType, int& unitType) const;
  // Converts the values that can be read as the new type.
  Kstx::ErrorStatus setDataType(int row, int column, int dataType, int unitType);
  KxString dataFormat(int row, int column) const;
  Kstx::ErrorStatus setDataFormat(int row, int column, const KxString& format);
  // Leaves the style, the state and the contents.
  Kstx::ErrorStatus clearCellOverrides(int row, int column);

  // --- links to the data of other files
  bool isLinked(int row, int column) const { return !getDataLink(row, column).isNull(); }
  KxDbObjectId getDataLink(int row, int column) const;
  KxCellRange getDataLinkRange(int row, int column) const;
  // In place of the links that it meets. The link then knows the table, and the cells are locked.
  Kstx::ErrorStatus setDataLink(const KxCellRange& range, KxDbObjectId link, bool update);
  Kstx::ErrorStatus removeDataLink(int row, int column);
  // What the cells of a linked range had in common with their file last.
  Kstx::ErrorStatus setExchanged(const KxCellRange& range, std::shared_ptr<const ExchangedTexts> texts);

  // --- the cells that are selected. That belongs to the display: it can be set while the table is open for
  // reading, and is neither saved nor undone.
  bool hasSubSelection() const;
  KxCellRange getSubSelection() const;
  Kstx::ErrorStatus setSubSelection(const KxCellRange& range);

  // Brings the layout up to date: rows grow until their texts fit.
  Kstx::ErrorStatus recompute(bool force);

  // To be called when the user has finished with the cells.
  void finishEdit() const;

  KxDbObject* clone() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

  // --- the host's own part
  // How much larger than its styles say everything became when the table was scaled.
  double styleScale() const { return styleScale_; }
  // The same for some rows, and for what shares a merged block with them.
  Kstx::ErrorStatus growRows(int first, int last);
  // The rows of a range change places inside it with all that they hold there: each goes to the one given for
  // it, which counts from the first of the range, as does the last that isn't empty. Formulas go on naming
  // the same cells, but for ranges over several rows, which stay.
  Kstx::ErrorStatus moveRows(const KxCellRange& within, const std::vector<int>& to, int lastFilled);
  const TableGrid& grid() const;
  const KxArray<KxDbTableCell>& cells() const { return cells_; }
  const KxArray<KxDbTableLink>& links() const { return links_; }
  const KxArray<KxCellRange>& merges() const { return merges_; }
  const KxArray<KxDbTableLine>& rows() const { return rows_; }
  const KxArray<KxDbTableLine>& columns() const { return columns_; }
  bool has(int row, int column) const {
    return row >= 0 && row < numRows() && column >= 0 && column < numColumns();
  }
  const KxDbTableCell* findCell(int row, int column) const;
  const KxDbCellContent* findContent(int row, int column, int content) const;
  // A copy came into a drawing with links that don't know it yet.
  void enterIntoLinks() const;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  struct Axis;  // rows or columns, which change in the same way

  static Axis rowAxis();
  static Axis columnAxis();
  Kstx::ErrorStatus insertLines(const Axis& axis, int index, int inheritFrom, int count);
  Kstx::ErrorStatus deleteLines(const Axis& axis, int first, int count);
  std::vector<KxCellRange> keepMergedContents(const Axis& axis, int first, int next);
  Kstx::ErrorStatus setLineSize(const Axis& axis, int index, double size);
  Kstx::ErrorStatus scaleLines(const Axis& axis, double size);

  bool isSound() const;
  // Like beginChange, for whatever the grid follows from.
  Kstx::ErrorStatus beginShapeChange();
  void dropUnsoundBreaks();
  Kstx::ErrorStatus changeCell(int row, int column, const std::function<void(KxDbTableCell&)>& change);
  // Makes the first content when there is none.
  Kstx::ErrorStatus changeContent(int row, int column, int content,
                                  const std::function<void(KxDbCellContent&)>& change);
  template <typename Test, typename Change>
  void changeCells(const KxCellRange& range, Test isMeant, Change change);
  void copyCell(const KxDbTable& source, int row, int column, int toRow, int toColumn);
  // Takes away the links that meet the range, except for the given one.
  void endLinks(const KxCellRange& range);
  void leaveUnusedLinks(const KxArray<KxDbTableLink>& earlier) const;

  mutable std::unique_ptr<TableGrid> grid_;  // what follows from the members; made when it is needed
  std::unique_ptr<FittingRows> fittingRows_;
  KxCellRange subSelection_;
};

// The rows that each fragment shows as its own, and those that all others repeat above and below them.
void kxdbGetTableBreakInfo(const KxDbTable* table, KxArray<KxArray<int>>& fragments, KxArray<int>& topLabels,
                           KxArray<int>& bottomLabels);

// Works out a field with all that it holds, or the fields of all cells, which may follow from one another.
void kxdbEvaluateFieldWidthSub(KxDbObjectId field);
void kxdbEvaluateTableFields(const KxDbTable& table);

// To be called when cells have moved so many rows and columns away, in their own table or into another one.
// All formulas go on naming what they did: those that name these cells, and the fields that have come with
// them. None can name cells of another drawing: when they have gone there, those that did show ####.
void kxdbFollowMovedCells(KxDbObjectId from, const KxCellRange& cells, const KxDbTable& to, int rows,
                          int columns, const KxArray<KxDbObjectId>& fields);

// The formulas of a field that was copied into a cell so many rows and columns away name cells that are as
// far from it as before; those with a $ stay.
void kxdbShiftCopiedFormulas(KxDbObjectId field, int rows, int columns);
