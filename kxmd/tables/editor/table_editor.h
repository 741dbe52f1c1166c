#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>

#include "afx/menu.h"
#include "kxcore/table_editor.h"
#include "kxdb/color.h"
#include "kxdb/open.h"
#include "tables/cells/cell_queries.h"
#include "tables/cells/range_operations.h"
#include "tables/links/data_links.h"
#include "tables/overlay/shown_overlay.h"

class tableInplacePanel;
enum class CellCopyMode;
struct TableMenuState;
template <typename State>
struct MenuRow;

// Edits one table at a time where it stands in the drawing: the user selects cells and changes them with
// keys, menus and a toolbar. Whatever changes the table is one step of undo for as long as its caller has a
// ModelessOperation, except where an operation says that it brackets itself.
class KxEdTableInplaceEditor final : public CVrTableEditor {
 public:
  // The host's, when it is this module's; null when there is none.
  static KxEdTableInplaceEditor* current();

  KxEdTableInplaceEditor();
  ~KxEdTableInplaceEditor() override;

  // --- begin and end (begin_edit.cpp, end_edit.cpp)
  int beginEdit(KxDbObjectId table, bool showsToolbar, const TableCellRange& range) override;
  int beginEditByHeader(int kind, int index, bool showsToolbar, int fragment,
                        const TablePoints* points) override;
  int beginEditAtPoint(KxDbObjectId table, bool showsToolbar, const TablePoints* points) override;
  void endEdit() override;
  void cancelEdit() override;
  bool isEditing() const override { return isEditing_; }
  void editEnding() override {}

  // --- the selection (selection.cpp)
  bool selectCellsBetween(const KxGePoint3d& from, const KxGePoint3d& to) override;
  bool selectCellAt(const KxGePoint3d& point) override;
  void setRange(const TableCellRange& range) override { range_ = range; }
  void setRangeAndRedraw(const TableCellRange& range, bool redraw) override;
  TableCellRange getRange() const override { return range_; }
  void setBreakFragment(int index) override;
  int breakFragment() const override { return fragment_; }
  void setTableId(KxDbObjectId table) override { tableId_ = table; }
  KxDbObjectId tableId() const override { return tableId_; }
  void setLastTableId(KxDbObjectId table) override { lastTableId_ = table; }
  KxDbObjectId tableOrLastTableId() const override { return tableId_.isNull() ? lastTableId_ : tableId_; }
  // With Shift, from the cells that are selected to these.
  void applySelection(TableCellRange range);
  // Of the open table: normalises the range, selects it and shows it. False when the table refuses; then the
  // selection stays as it was.
  bool selectIn(KxDbTable& table, const TableCellRange& range, bool redraw = true);
  // Shows the selection in a table that something else has changed. One that lies outside goes to the first
  // cell of the last row that has something there.
  void keepSelectionInside();
  bool selectTableAsPickfirst();

  // --- what the user sees of it (selection_outline.cpp)
  void redrawSelection(const KxDbTable& table, bool redraw);
  void refresh() override;
  void showIndicators() override;
  void hideOverlay() override;
  // In the view; none while nothing is shown.
  struct Bounds {
    double left, top, right, bottom;
  };
  std::optional<Bounds> selectionScreenBounds() const;

  // --- data links (link_cache.cpp)
  void refreshDataLinkCache();
  const TableLinkRanges& linkRanges() const { return linkRanges_; }
  const std::map<KxDbObjectId, DataLinkInfo>& dataLinks() const { return dataLinks_; }

  // --- the toolbar (editor_toolbar.cpp)
  CWnd* toolbarWindow() const override;
  bool showToolbar(bool on);
  void placeToolbar();
  void refreshToolbar();  // makes it when it is missing, unless the user has switched it off
  // Brings the controls up to date, when there are any.
  void updateToolbar(bool refillStyles = false);
  // What operations do at their end: the controls show the state of the cells, and the host has the table
  // selected without highlighting it.
  void afterOperation(bool refillStyles = false);

  // --- locks; true also when the table can't be opened (cell_state.cpp)
  bool isTableLayerLocked() const;
  // For what the user wants to change. He is told of a locked layer once for each selection.
  bool refusesChange();
  bool isContentLocked() const;
  bool isFormatLocked() const;
  KxDb::CellState cellState() const;  // of the first cell; none when the table can't be opened

  // --- keys that move the selection (selection_movement.cpp)
  void moveToNextCell(bool forward);
  void moveVertically(bool down);
  void moveToRowEnd(bool first);
  void moveToColumnEnd(bool first);
  bool filterKey(const MSG& message) override;

  // --- the text of a cell (cell_text.cpp)
  int editCellText(bool typesOver, bool fromKey) override;
  int editCellTextAt(const KxGePoint3d& point);
  int forwardToTableService(int value) override;

  // --- rows, columns and merged cells (row_operations.cpp)
  bool canInsert(TableLines lines, bool aboveOrLeft) const;
  bool canDelete(TableLines lines) const;
  bool canMergeCells() const;
  bool canUnmergeCells() const;
  void insertLines(TableLines lines, bool aboveOrLeft);
  void deleteLines(TableLines lines);
  void mergeCells(CellMerge merge);
  void unmergeCells();
  void sizeEqually(TableLines lines);

  // --- format (format_operations.cpp)
  void chooseBackgroundColor();
  KxCmColor backgroundColor() const;
  bool isBackgroundNone() const;
  void setAlignment(int alignment);
  void setCellStyle(const KxString& name, StyleTarget target);
  bool rangeCellStyles(KxArray<KxString>& names) const;
  void setDataType(int dataType, int unitType);
  void setDataFormat(int menuIndex);
  void setLockState(unsigned command);
  void clearOverrides();

  // --- contents and the table service (content_operations.cpp, table_service_operations.cpp)
  int runTableServiceOperation(int operation, bool checksFormatLock, bool refillStyles = false);
  void copyCells();
  void cutCells();
  void pasteCells();
  // Brackets itself.
  void deleteAllContents(bool fromKeyboard);
  void deleteContentAt(int content);
  bool canManageContent() const;
  // The window has to stay for as long as the dialog is open. Brackets itself.
  void manageContent(CWnd* dialogParent);
  void editField();
  void insertBlock();
  void runRecentInput(int index);

  // --- menus; those that answer are false when there is nothing to show (cell_menus.cpp)
  void showCellMenu(const POINT& at);
  void buildCellMenu(CMenu& menu);
  void buildRowHeaderMenu(CMenu& menu);
  void buildColumnHeaderMenu(CMenu& menu);
  bool buildAlignmentMenu(CMenu& menu);
  bool buildMergeMenu(CMenu& menu);
  bool buildLockingMenu(CMenu& menu);
  bool buildFormulaMenu(CMenu& menu);
  bool buildDataFormatMenu(CMenu& menu);
  bool rangeCanTakeDataLink() const;
  // Into a menu that has been made.
  void fillRecentInputMenu(CMenu& menu);
  void fillCellStyleMenu(CMenu& menu, StyleTarget target);
  // Carries out what the user chose from any of them; answers whether it was for the editor.
  bool onCommand(unsigned command);

  // --- what the message hook and the menus have to know
  StyleTarget openMenu = StyleTarget::Cells;  // what the menu was opened for
  bool hasShownMenu = false;                  // in this edit, with entries of the host
  bool deselectsOnEnd = false;                // the end of the edit also clears the host's choice
  bool isServiceBusy = false;  // a formula is picked in the drawing; its messages aren't the editor's
  int contentCount = 0;        // of the menu for deleting one

 private:
  // The table for an operation on its selected cells; none without any.
  KxDbObjectPointer<KxDbTable> openToChange() const;
  void copyTo(CellCopyMode mode);
  void linkCells();
  void applyStyleEntry(int entry);
  bool buildMenu(CMenu& menu, std::span<const MenuRow<TableMenuState>> rows,
                 void (*mark)(CMenu&, const TableMenuState&) = nullptr);
  int startEditing();
  int editRange(KxDbObjectId table, bool showsToolbar, const TableCellRange& range);
  void goToTable(KxDbObjectId table);
  void unhighlight();
  bool selectPicked(const TablePoints& points);
  void moveTo(KxDbObjectPointer<KxDbTable> table, const TableCellRange& range);
  void tellOfMove();
  void computeSelectionOutline(const KxDbTable& table);
  void refreshLinksAndIndicators(const KxDbTable& table);

  std::unique_ptr<tableInplacePanel> toolbar_;
  ShownOverlay overlay_;
  KxDbObjectId tableId_;
  KxDbObjectId lastTableId_;
  TableCellRange range_;
  int fragment_ = -1;
  bool isEditing_ = false;
  bool isToldOfLock_ = false;
  bool hadGrips_ = false;  // the host's grips were switched on before the table was chosen

  TableLinkRanges linkRanges_;
  std::map<KxDbObjectId, DataLinkInfo> dataLinks_;

  KxArray<KxString> cellStyles_;    // behind the entries of the menu built last
  KxArray<KxString> recentInputs_;  // the same
};
