/*
 * Base for tests that select and edit table cells the way a user does. A test calls addTable,
 * turns a cell into a pixel with pixelOf, and hands mouse and key steps to does, which feeds them
 * one by one to the host's command line and returns when they are used up. The results are then
 * read from the drawing with textOf, from the view with selected, or from the open editor.
 */
#pragma once

#include "access/host_access.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxcore/coordinates.h"
#include "kxcore/system.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tables/cells/cell_geometry.h"
#include "tables/editor/installation.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"
#include "tests/support/host_test.h"
#include "text/editor/inplace_editor.h"

// Edits tables with mouse and keys, as a user does.
class TableEditTest : public DocumentTest {
 protected:
  // Whatever is set up here is withdrawn by the destructor, so a new addition needs its
  // counterpart there.
  TableEditTest() {
    CKxTableMsgFilter::install();
    KxEdInplaceTextEditor::instance();
    installTableEditor();
  }
  ~TableEditTest() override {
    KxEdInplaceTextEditor::withdraw();
    withdrawTableEditor();
    CKxTableMsgFilter::withdraw();
  }

  std::wstring lastSteps;

  // Dereferences the current editor without a check, so call it only while a table is being
  // edited.
  KxEdTableInplaceEditor& editor() const { return *KxEdTableInplaceEditor::current(); }

  KxDbObjectId addTable(int rows, int columns, double height = 10, double width = 40) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table->setPosition({100, 250, 0});
    table->setNumRows(rows);
    table->setNumColumns(columns);
    for (int r = 0; r < rows; ++r) table->setRowHeight(r, height);
    for (int c = 0; c < columns; ++c) table->setColumnWidth(c, width);
    return table->objectId();
  }

  // The middle of a cell where a fragment shows it, in the drawing view.
  static POINT pixelOf(KxDbObjectId id, int row, int column, int fragment = 0) {
    const KxDbObjectPointer<KxDbTable> table(id);
    const TableBreaks breaks(*table);
    const TableAxes axes(*table);
    double down = 0;
    // What a fragment shows is stacked: top labels, its own rows, bottom labels. Sets above the
    // row's count in full, then the rows before it and half of itself. In an unbroken table with
    // rows 10 high, row 1 gives 10 + 5 = 15. The fragment must show the row, or down ends below
    // everything.
    for (const KxArray<int>& rows :
         {breaks.topLabelsOf(fragment), breaks.fragments[fragment], breaks.bottomLabelsOf(fragment)}) {
      if (rows.contains(row)) {
        down += rowHeights(*table, *rows.begin(), row - 1) + table->rowHeight(row) / 2;
        break;
      }
      down += rowHeights(*table, rows);
    }
    const double along = columnWidths(*table, 0, column - 1) + table->columnWidth(column) / 2;
    return toPixel(fragmentOutline(*table, breaks, fragment)->start + axes.direction * along +
                   axes.advance * down);
  }
  static POINT toPixel(const KxGePoint3d& point) {
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * point;
    return {static_cast<LONG>(std::lround(pixel.x)), static_cast<LONG>(std::lround(pixel.y))};
  }
  static std::wstring mouse(const wchar_t* verb, const POINT& at) {
    return text::format(L"!%s %d %d", verb, at.x, at.y);
  }

  // The user's steps, one after the other, each when the one before is done.
  void does(const std::vector<std::wstring>& steps) {
    lastSteps.clear();
    for (const std::wstring& step : steps) lastSteps += step + L"; ";
    auto next = steps.begin();
    // This lambda refers to locals of does, so it has to be taken away again before they go out of
    // scope.
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      return next == steps.end() ? std::nullopt : std::optional(*next++);
    };
    host.commandLine.run();
    host.machine.user.more = nullptr;
  }
  // What the user's U does, which is none of the host's own commands.
  void undo() {
    drawing.database->state().journal.undo();
    does({L"!wait 1"});
  }
  void clickCell(KxDbObjectId table, int row, int column) {
    const POINT at = pixelOf(table, row, column);
    does({mouse(L"press", at), mouse(L"release", at)});
  }

  // The text is copied before the temporary pointer lets go of the table.
  std::wstring textOf(KxDbObjectId id, int row, int column) const {
    return std::wstring(KxDbObjectPointer<KxDbTable>(id)->textString(row, column).view());
  }
  // What the user sees selected.
  std::wstring selected() const { return drawing.view.surface.selectedCells; }
};
