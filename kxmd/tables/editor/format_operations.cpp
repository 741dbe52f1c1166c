/*
 * Reads and changes the colour, alignment, style, data type and locks of the cells in range_. A
 * change opens the table through openToChange, does nothing to it if that fails, and releases it
 * before updateToolbar refreshes the panel. Queries open the table for themselves and have an
 * answer ready for when there is none. Data types pass through one table of formats, which
 * translates between menu entries and pairs of data and unit type.
 */
#include "access/current_document.h"
#include "access/local_message.h"
#include "kstx/color_dialog.h"
#include "kstx/message_box.h"
#include "kxcore/table_service.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "tables/editor/cell_formats.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/table_editor.h"
#include "win/dialog.h"

// How the selected cells look, and of which type their values are.

namespace {

// Both lookups take the first match, so the order matters. Menu index 4 stands twice: it yields
// the pair 512, 0, while both 512, 0 and 0, 0 lead back to index 4.
constexpr struct {
  int menuIndex, dataType, unitType;
} kFormats[] = {
    {0, 2, 2},  {1, 2, 16}, {2, 8, 0}, {3, 2, 0}, {4, 512, 0},
    {5, 2, 32}, {6, 32, 0}, {7, 4, 0}, {8, 1, 0}, {4, 0, 0},
};

// Tries the conversion on a local value for each cell and stops at the first failure. Cells
// without contents pass whatever their value is, and a range that is not inside the table counts
// as not convertible.
bool isConvertible(const KxDbTable& table, const TableCellRange& range, int dataType, int unitType) {
  if (!isRangeInsideTable(range, table)) return false;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      KxValue value = table.value(row, column);
      if (table.numContents(row, column) > 0 && !value.convertTo(dataType, unitType)) return false;
    }
  return true;
}

bool confirmConversion() {
  const KxString text = messageText(
      45254,
      L"The value defined in the table cell is not valid, and will be converted to match the selected data "
      L"type.Some values may not convert precisely. Click OK to convert the value. ");
  return KxUiMessageBox(text, messageText(45253, L"Invalid Table Cell Datatype"), MB_OKCANCEL) == IDOK;
}

}  // namespace

std::optional<std::pair<int, int>> typeOfMenuIndex(int index) {
  for (const auto& format : kFormats)
    if (format.menuIndex == index) return std::pair(format.dataType, format.unitType);
  return std::nullopt;
}

std::optional<int> menuIndexOfType(int dataType, int unitType) {
  for (const auto& format : kFormats)
    if (format.dataType == dataType && format.unitType == unitType) return format.menuIndex;
  return std::nullopt;
}

void KxEdTableInplaceEditor::chooseBackgroundColor() {
  constexpr std::uint16_t kByEntity = 257, kByLayer = 256;
  constexpr int kAllTabs = 7;
  const KxDbDatabase* drawing = currentDrawing();
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing ? drawing->clayer() : KxDbObjectId());
  // The dialog needs the colour of the current layer, so without a drawing or an open layer
  // nothing is shown.
  if (!layer) return;
  KxCmColor color = backgroundColor();
  // The dialog starts from "by layer" when the cell's colour is "by entity".
  if (color.colorIndex() == kByEntity) color.setColorIndex(kByLayer);
  if (kxedSetColorDialogTrueColor(color, true, layer->color(), kAllTabs))
    if (const KxDbObjectPointer<KxDbTable> table = openToChange(); table)
      setRangeBackgroundColor(*table, color, range_);
  updateToolbar();
}

// The top left cell speaks for the whole range. Without a table or such a cell the answer is a
// default colour, and isBackgroundNone then answers true.
KxCmColor KxEdTableInplaceEditor::backgroundColor() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  const bool exists = table && table->has(range_.topRow, range_.leftColumn);
  return exists ? table->backgroundColor(range_.topRow, range_.leftColumn) : KxCmColor();
}

bool KxEdTableInplaceEditor::isBackgroundNone() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  return !table || !table->has(range_.topRow, range_.leftColumn) ||
         table->isBackgroundColorNone(range_.topRow, range_.leftColumn);
}

// Cells whose format is locked are aligned too, and stay locked.
void KxEdTableInplaceEditor::setAlignment(int alignment) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  forEachRangeBlock(*table, range_, [&](const TableCellRange& block) {
    const KxDb::CellState state = table->cellState(block.topRow, block.leftColumn);
    // The format lock is lifted for the time of the alignment and the saved state is written back
    // afterwards. The state is read from the block's first cell and set for the whole block.
    setRangeCellState(*table, block, state & ~KxDb::kCellFormatLocked);
    ::setRangeAlignment(*table, block, alignment);
    setRangeCellState(*table, block, state);
    return true;
  });
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::setCellStyle(const KxString& name, StyleTarget target) {
  // The last entry of the style menu arrives here by its caption, so it is told from a style by
  // comparing texts, without regard to case. It must use the same message as fillCellStyleMenu.
  if (name.compareNoCase(messageText(45243, L"Save as New Cell Style...").view()) == 0) {
    runTableServiceOperation(CVrTableService::kSaveCellStyle, false, true);
    return;
  }
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  setRangeCellStyle(*table, range_, name, target);
  table->recompute(true);
  selectIn(*table, range_);
  table.close();
  updateToolbar();
}

// A merged block counts as one cell, though its cells may have styles of their own.
bool KxEdTableInplaceEditor::rangeCellStyles(KxArray<KxString>& names) const {
  // A range with an unset side is turned into a null id, so that the table does not open and the
  // one test below covers both cases.
  const KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range_) ? KxDbObjectId() : tableId_);
  if (!table || collectRangeCellStyles(*table, names, &range_) != Kstx::eOk) return false;
  // With styles A and B inside a single merged block, just A is reported, and the menu can then
  // tick it.
  if (names.length() > 1 && blockAt(*table, range_.topRow, range_.leftColumn) == range_)
    names = KxArray<KxString>{KxString(names[0])};
  return true;
}

void KxEdTableInplaceEditor::setDataType(int dataType, int unitType) {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  // The question is asked only if some cell fails the trial. When the user declines, the cells
  // keep their type and the toolbar is refreshed all the same.
  if (isConvertible(*table, range_, dataType, unitType) || confirmConversion()) {
    setRangeDataType(*table, range_, dataType, unitType);
    table->recompute(true);
    redrawSelection(*table, true);
  }
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::setDataFormat(int menuIndex) {
  if (isTableLayerLocked()) return;
  // The custom format has no data type of its own here and goes to the table service. An index
  // that kFormats does not list is ignored.
  if (menuIndex == kCustomFormat)
    runTableServiceOperation(CVrTableService::kEditDataFormat, true);
  else if (const auto type = typeOfMenuIndex(menuIndex))
    setDataType(type->first, type->second);
}

// Each cell keeps what else its state says. What a block covers is locked with it, for when it is unmerged.
void KxEdTableInplaceEditor::setLockState(unsigned command) {
  constexpr KxDb::CellState kBoth = KxDb::kCellContentLocked | KxDb::kCellFormatLocked;
  // The order follows the commands counted from Unlock: none, content, format, both. For Unlock +
  // 2 a cell with locked content loses both lock bits and then gets the format lock alone.
  constexpr KxDb::CellState kLocks[] = {0, KxDb::kCellContentLocked, KxDb::kCellFormatLocked, kBoth};
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  forEachCellInRange(normalizedCellRange(*table, range_), [&](const TableCellRange& cell) {
    const KxDb::CellState state = table->cellState(cell.topRow, cell.leftColumn);
    table->setCellState(cell.topRow, cell.leftColumn,
                        (state & ~kBoth) | kLocks[(command - TableCommand::Unlock) % 4]);
    return false;
  });
  table->recompute(true);
  redrawSelection(*table, true);
  table.close();
  updateToolbar();
}

void KxEdTableInplaceEditor::clearOverrides() {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  clearRangeCellOverrides(*table, range_);
  table.close();
  updateToolbar();
}

bool KxEdTableInplaceEditor::rangeCanTakeDataLink() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  // Without a table there is nothing to object to, so the answer is true.
  return !table || canTakeDataLink(*table, range_);
}
