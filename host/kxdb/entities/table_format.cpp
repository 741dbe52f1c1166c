/*
 * Reads and changes how single cells look and which type their values have. What a cell holds
 * itself is read through findCell or findContent, with a default where nothing is found;
 * alignment, background, text height, text style and margins are asked of a CellLook. Setters that
 * check their input do so first and then go through changeCell or changeContent, whose status they
 * hand back; only the style of a whole row or column is set after beginChange instead. getOverride
 * tells some of what a cell has of its own, and clearCellOverrides takes such things away.
 */
#include <algorithm>
#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/table_look.h"

// How the cells of a table look.

KxDb::CellState KxDbTable::cellState(int row, int column) const {
  const KxDbTableCell* cell = findCell(row, column);
  return cell ? cell->state : 0;
}

Kstx::ErrorStatus KxDbTable::setCellState(int row, int column, KxDb::CellState state) {
  return changeCell(row, column, [&](KxDbTableCell& cell) { cell.state = state; });
}

KxString KxDbTable::cellStyle(int row, int column) const {
  const bool hasRow = row >= 0 && row < numRows(), hasColumn = column >= 0 && column < numColumns();
  const KxString ofRow = hasRow ? rows_[row].style : KxString();
  const KxString ofColumn = hasColumn ? columns_[column].style : KxString();
  // A column of -1 asks for the row itself and a row of -1 for the column. A row without a style
  // answers _DATA, a column without one answers the empty name. For a cell its own style goes
  // before that of the column, and this before that of the row.
  if (column == -1) return ofRow.isEmpty() ? KxString(L"_DATA") : ofRow;
  if (row == -1) return ofColumn;
  const KxDbTableCell* cell = findCell(row, column);
  if (cell && !cell->style.isEmpty()) return cell->style;
  return !ofColumn.isEmpty() ? ofColumn : !ofRow.isEmpty() ? ofRow : KxString(L"_DATA");
}

Kstx::ErrorStatus KxDbTable::setCellStyle(int row, int column, const KxString& name) {
  // The empty name is let through: it takes the own style away, so that cellStyle falls back on
  // the column, the row and at last _DATA.
  if (!name.isEmpty() && !hasCellStyle(*this, name)) return Kstx::eKeyNotFound;
  if (row >= 0 && column >= 0)
    return changeCell(row, column, [&](KxDbTableCell& cell) { cell.style = name; });
  const bool isRow = column == -1;
  const int index = isRow ? row : column;
  // Row 2 with column -1 means the row, row -1 with column 3 the column. When both are -1 they are
  // taken as a row with the index -1 and refused.
  if ((!isRow && row != -1) || index < 0 || index >= (isRow ? numRows() : numColumns()))
    return Kstx::eOutOfRange;
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) (isRow ? rows_ : columns_)[index].style = name;
  return status;
}

int KxDbTable::alignment(int row, int column) const { return CellLook(*this, row, column).alignment(); }

Kstx::ErrorStatus KxDbTable::setAlignment(int row, int column, int alignment) {
  if (alignment < 1 || alignment > 9) return Kstx::eInvalidInput;
  return changeCell(row, column, [&](KxDbTableCell& cell) { cell.alignment = alignment; });
}

bool KxDbTable::isBackgroundColorNone(int row, int column) const {
  return !CellLook(*this, row, column).isFilled();
}

// A cell that had none gets the colour that it showed last.
Kstx::ErrorStatus KxDbTable::setBackgroundColorNone(int row, int column, bool none) {
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    cell.background = none ? KxDb::kCellBackgroundNone : KxDb::kCellBackgroundColor;
  });
}

KxCmColor KxDbTable::backgroundColor(int row, int column) const {
  return CellLook(*this, row, column).background();
}

Kstx::ErrorStatus KxDbTable::setBackgroundColor(int row, int column, const KxCmColor& color) {
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    // A colour also makes the cell filled, even one that was set to none before.
    cell.background = KxDb::kCellBackgroundColor;
    cell.backgroundColor = color;
  });
}

KxCmColor KxDbTable::contentColor(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? found->color : KxDbCellContent().color;
}

Kstx::ErrorStatus KxDbTable::setContentColor(int row, int column, const KxCmColor& color) {
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    for (KxDbCellContent& content : cell.contents) content.color = color;
  });
}

Kstx::ErrorStatus KxDbTable::setContentColor(int row, int column, int content, const KxCmColor& color) {
  return changeContent(row, column, content, [&](KxDbCellContent& held) { held.color = color; });
}

double KxDbTable::textHeight(int row, int column, int content) const {
  return CellLook(*this, row, column).textHeight(content);
}

KxDbObjectId KxDbTable::textStyle(int row, int column) const {
  return CellLook(*this, row, column).textStyle();
}

Kstx::ErrorStatus KxDbTable::setTextHeight(int row, int column, double height) {
  // Written as a negation so that NaN is refused too. 0 can't be set because it stands for no
  // height of its own, as getOverride and clearCellOverrides take it.
  if (!(height > 0) || !std::isfinite(height)) return Kstx::eInvalidInput;
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    for (KxDbCellContent& content : cell.contents) content.textHeight = height;
  });
}

Kstx::ErrorStatus KxDbTable::setTextHeight(int row, int column, int content, double height) {
  if (!(height > 0) || !std::isfinite(height)) return Kstx::eInvalidInput;
  return changeContent(row, column, content, [&](KxDbCellContent& held) { held.textHeight = height; });
}

double KxDbTable::rotation(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? found->rotation : 0;
}

Kstx::ErrorStatus KxDbTable::setRotation(int row, int column, int content, double angle) {
  if (!std::isfinite(angle)) return Kstx::eInvalidInput;
  // rotation answers 0 for a cell without contents, so there is nothing to change, and
  // changeContent isn't asked for a content that doesn't exist.
  if (angle == 0 && has(row, column) && numContents(row, column) == 0) return Kstx::eOk;
  return changeContent(row, column, content, [&](KxDbCellContent& held) { held.rotation = angle; });
}

double KxDbTable::scale(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found ? found->scale : 1;
}

Kstx::ErrorStatus KxDbTable::setScale(int row, int column, int content, double scale) {
  if (!(scale > 0) || !std::isfinite(scale)) return Kstx::eInvalidInput;
  return changeContent(row, column, content, [&](KxDbCellContent& held) { held.scale = scale; });
}

double KxDbTable::margin(int row, int column, KxDb::CellMargin kind) const {
  return CellLook(*this, row, column).margin(kind);
}

Kstx::ErrorStatus KxDbTable::setMargin(int row, int column, KxDb::CellMargin kind, double size) {
  if (!(size >= 0) || !std::isfinite(size)) return Kstx::eInvalidInput;
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    // An entry of the kind is overwritten, and only without one is another appended, so that no
    // kind gets a second one here.
    for (KxDbCellMargin& margin : cell.margins)
      if (margin.kind == kind) {
        margin.size = size;
        return;
      }
    cell.margins.append(KxDbCellMargin{kind, size});
  });
}

bool KxDbTable::isAutoScale(int row, int column, int content) const {
  const KxDbCellContent* found = findContent(row, column, content);
  return found && found->isAutoScaled;
}

Kstx::ErrorStatus KxDbTable::setAutoScale(int row, int column, int content, bool on) {
  return changeContent(row, column, content, [&](KxDbCellContent& held) { held.isAutoScaled = on; });
}

KxDb::CellContentLayout KxDbTable::contentLayout(int row, int column) const {
  const KxDbTableCell* cell = findCell(row, column);
  return cell ? cell->contentLayout : KxDb::kCellLayoutFlow;
}

Kstx::ErrorStatus KxDbTable::setContentLayout(int row, int column, KxDb::CellContentLayout layout) {
  if (layout != KxDb::kCellLayoutFlow && layout != KxDb::kCellLayoutStackedHorizontal &&
      layout != KxDb::kCellLayoutStackedVertical)
    return Kstx::eInvalidInput;
  return changeCell(row, column, [&](KxDbTableCell& cell) { cell.contentLayout = layout; });
}

void KxDbTable::getDataType(int row, int column, int& dataType, int& unitType) const {
  const KxDbTableCell* cell = findCell(row, column);
  dataType = cell ? cell->dataType : KxValue::kGeneral;
  unitType = cell ? cell->unitType : KxValue::kNoUnit;
}

Kstx::ErrorStatus KxDbTable::setDataType(int row, int column, int dataType, int unitType) {
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    // The same type again leaves the values as they are instead of converting them once more.
    if (cell.dataType == dataType && cell.unitType == unitType) return;
    // Each value is converted together with its text as cellContents gives it while the cell still
    // has its old type and unit. That is why both are set only after the loop.
    for (int i = 0; i < cell.contents.length(); ++i)
      if (KxDbCellContent& content = cell.contents[i]; content.type == KxDb::kCellContentValue)
        content.value = asCellType(content.value, cellContents(*this, row, column, i), dataType, unitType);
    cell.dataType = dataType;
    cell.unitType = unitType;
  });
}

KxString KxDbTable::dataFormat(int row, int column) const {
  const KxDbTableCell* cell = findCell(row, column);
  return cell ? cell->format : KxString();
}

Kstx::ErrorStatus KxDbTable::setDataFormat(int row, int column, const KxString& format) {
  return changeCell(row, column, [&](KxDbTableCell& cell) { cell.format = format; });
}

Kstx::ErrorStatus KxDbTable::clearCellOverrides(int row, int column) {
  // Starts from a new cell and carries over what is to stay, so a field added to KxDbTableCell is
  // lost here unless it is copied too. Margins, edges, alignment, background, format and data type
  // go back to their defaults.
  return changeCell(row, column, [](KxDbTableCell& cell) {
    KxDbTableCell plain;
    plain.row = cell.row;
    plain.column = cell.column;
    plain.state = cell.state;
    plain.style = cell.style;
    plain.contents = cell.contents;
    plain.contentLayout = cell.contentLayout;
    // Asked before the cell is overwritten. Only a cell whose type differed from the default has
    // its values converted, and of those only the ones that hold a string.
    const bool wasGeneral = cell.dataType == plain.dataType;
    for (KxDbCellContent& content : plain.contents) {
      if (!wasGeneral && content.value.get<KxString>())
        content.value = asCellType(content.value, {}, plain.dataType, plain.unitType);
      // 0 and by block are the values that getOverride doesn't count as the content's own.
      // Rotation and scale stay as they were.
      content.textHeight = 0;
      content.color = KxCmColor(KxCmEntityColor::kByBlock);
    }
    cell = plain;
  });
}

// --- what cells have of their own

namespace {

// Takes a null cell as one without edges. The answer points into the cell's own list and is good
// only until that changes.
const KxDbCellEdge* edgeOf(const KxDbTableCell* cell, KxDb::GridLine line) {
  if (cell)
    for (const KxDbCellEdge& edge : cell->edges)
      if (edge.line == line) return &edge;
  return nullptr;
}

}  // namespace

KxGridProperty KxDbTable::getGridProperty(int row, int column, KxDb::GridLine line) const {
  const KxDbCellEdge* edge = edgeOf(findCell(row, column), line);
  return edge ? edge->look : KxGridProperty();
}

Kstx::ErrorStatus KxDbTable::setGridProperty(int row, int column, KxDb::GridLine line,
                                             const KxGridProperty& look) {
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    for (KxDbCellEdge& edge : cell.edges)
      if (edge.line == line) {
        edge.look = look;
        return;
      }
    cell.edges.append(KxDbCellEdge{line, look});
  });
}

int KxDbTable::getOverride(int row, int column, KxDb::GridLine line) const {
  // An edge counts whatever its look is, also one that equals the default.
  return edgeOf(findCell(row, column), line) ? KxDb::kOverridesGridLine : 0;
}

// Joins one flag for each of the three. Alignment belongs to the cell and is reported even when
// the content isn't found; colour and height belong to the content.
int KxDbTable::getOverride(int row, int column, int content) const {
  const KxDbTableCell* cell = findCell(row, column);
  const KxDbCellContent* found = findContent(row, column, content);
  return (cell && cell->alignment > 0 ? KxDb::kOverridesAlignment : 0) |
         (found && !found->color.isByBlock() ? KxDb::kOverridesColor : 0) |
         (found && found->textHeight > 0 ? KxDb::kOverridesTextHeight : 0);
}
