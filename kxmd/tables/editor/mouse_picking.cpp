/*
 * Turns presses, releases and clicks in the drawing view into ranges of cells, edits and menus. A
 * press finds what lies under the mouse, then getDragCorner waits inside a prompt of the host
 * while messages keep coming in. The release arrives as one of those messages, and endDrag posts
 * its point as the answer. Much can change during that wait, even the filter object itself, so
 * code after it compares current() with this and fetches the editor anew.
 */
#include "access/current_document.h"
#include "access/editor.h"
#include "access/host_access.h"
#include "access/variables.h"
#include "afx/menu.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/input_state.h"
#include "kxcore/main_frame.h"
#include "kxcore/pending_input.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxcore/table_picking.h"
#include "kxdb/database.h"
#include "tables/cells/selection_grips.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"
#include "tables/editor/tables_under_click.h"
#include "win/keys.h"

// What the mouse does to the edited table, and how it begins an edit.

namespace {

// These macros keep the sign: a mouse dragged off the left edge of the view gives 0xFFFF, which
// must be read as -1 and not as 65535.
POINT pixelOf(const MSG& message) { return {GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)}; }

KxGePoint3d pointOf(const MSG& message) {
  const POINT pixel = pixelOf(message);
  return vrtfPixel2Wcs(pixel.x, pixel.y, nullptr, nullptr);
}

// Where a point falls on a table. The defaults stand for a miss, and hitTest returns them too when
// the table can't be opened.
struct TableHit {
  KxDbTable::HitItem item = KxDbTable::kHitNone;
  int row = -1, column = -1, fragment = 0;

  // The corner, a row number or a column letter.
  bool isHeader() const { return item != KxDbTable::kHitNone && item != KxDbTable::kHitCell; }
  // A hit on row number 3 gives 3, one on the letter of column 2 gives 2, and the corner gives 0.
  int index() const { return item == KxDbTable::kHitRow ? row : item == KxDbTable::kHitColumn ? column : 0; }
};

TableHit hitTest(KxDbObjectId tableId, const KxGePoint3d& point) {
  TableHit hit;
  int content = 0;
  const KxDbObjectPointer<KxDbTable> table(tableId);
  // The test writes straight into the fields of hit, so a failed one is reset to leave no
  // half-filled result.
  if (table && !kxdbHitTest(*table, point, KxGeVector3d::kZAxis, 0, 0, hit.row, hit.column, content, hit.item,
                            hit.fragment))
    hit = {};
  return hit;
}

KxDbObjectId currentSpace() {
  const KxDbDatabase* drawing = currentDrawing();
  return drawing ? drawing->currentSpaceId() : KxDbObjectId();
}

bool wantsToolbar() { return integerVariable(L"TABLETOOLBAR").value_or(0) != 0; }

}  // namespace

// Asks for the other corner until the button is let go. Meanwhile the module may go, and the user may come to
// another drawing or layout.
bool CKxTableMsgFilter::getDragCorner(const KxGePoint3d& pressed, TablePoints& points) {
  constexpr int kRules = 3624;
  const KxDbObjectId space = currentSpace();
  // With isEditActive set, handleViewMessage lets more than left presses through while the prompt
  // waits.
  isEditActive = isAskingCorner = true;
  hideHostTip();
  kxedInitGet(kRules, nullptr);
  KxGePoint3d corner;
  // The prompt works in user coordinates and the table in world coordinates, hence the conversion
  // here and back below.
  const int status = kxedGetCorner(kxdbWcs2Ucs(pressed), nullptr, corner);
  // This object may have been deleted during the wait. Return before a member is touched; points
  // is then unfilled, and the callers must not use it.
  if (current() != this) return false;
  isAskingCorner = isPicking = false;
  if (CVrDocContext* context = currentViewContext()) kxedResetPendingInput(context->inputObject());
  points = {pressed, kxdbUcs2Wcs(corner)};
  // A cancelled prompt or another current space gives false. A click without a drag succeeds, with
  // both points at about the same place.
  return status == RTNORM && space == currentSpace();
}

bool CKxTableMsgFilter::onLButtonDown(const MSG& message) {
  const bool isConsumed = press(message);
  if (current() != this) return true;
  const KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  // isPicking is still set here when a second press came in during a drag. The outer press is
  // still waiting and needs isEditActive as it is.
  if (!isPicking) isEditActive = editor && editor->isEditing();
  return isConsumed;
}

bool CKxTableMsgFilter::press(const MSG& message) {
  CVrTableEditor* editor = CVrSystem::instance()->tableEditor();
  const KxDbObjectId edited = editor && editor->isEditing() ? editor->tableId() : KxDbObjectId();
  const KxGePoint3d at = pointOf(message);
  if (isPointOnSelectionGrip(at, edited)) {
    // In a broken table the grips are those of the cells that stand together there.
    if (const KxDbObjectPointer<KxDbTable> table(edited); table) editor->setRange(table->getSubSelection());
    // A press on a grip is left to the host, which drags it.
    return false;
  }
  if (isPicking) return true;
  // Without an edit, a press with Shift belongs to the host. During an edit it goes on as a normal
  // press.
  if (edited.isNull() && message.wParam & MK_SHIFT) return false;

  isPicking = true;
  const TableHit hit = hitTest(edited, at);
  // The hit was tested against the edited table alone, so the headers of other tables don't count.
  // A press there goes on to pickTableAt.
  if (hit.isHeader()) return pickHeader(hit.item, hit.index(), hit.fragment, at);
  const auto table = pickTableAt(*this, at);
  if (table && !isOnHiddenLayer(*table)) return pickCells(*table, at);
  // A table on a layer that is off can't be picked: the running edit ends and the host gets the
  // press. A press beside all tables leaves the edit as it is here.
  if (table) endTableEdit(true);
  isPicking = false;
  return false;
}

bool CKxTableMsgFilter::pickHeader(int item, int index, int fragment, const KxGePoint3d& at) {
  TablePoints points;
  CVrTableEditor* editor = getDragCorner(at, points) ? CVrSystem::instance()->tableEditor() : nullptr;
  // The edit may have ended while the prompt waited. The press counts as used up even then, or
  // when the drag was cancelled.
  if (editor && editor->isEditing())
    editor->beginEditByHeader(item, index, wantsToolbar(), fragment, &points);
  return true;
}

bool CKxTableMsgFilter::pickCells(KxDbObjectId table, const KxGePoint3d& at) {
  TablePoints points;
  CVrTableEditor* editor = getDragCorner(at, points) ? CVrSystem::instance()->tableEditor() : nullptr;
  if (!editor) return true;
  // Inside the edited table the drag just moves the selection, and if no cells lie between the
  // points the edit ends. For another table the old edit is ended before the new one begins.
  if (editor->isEditing() && editor->tableId() == table) {
    if (!editor->selectCellsBetween(points[0], points[1])) editor->endEdit();
    return true;
  }
  if (editor->isEditing()) editor->endEdit();
  editor->beginEditAtPoint(table, wantsToolbar(), &points);
  return true;
}

// Answers the prompt for the other corner.
void CKxTableMsgFilter::endDrag(const KxGePoint3d& corner) {
  CVrDocContext* context = currentViewContext();
  // The exchange lets one press be answered once. A release without a press posts nothing, so no
  // stray point gets into the host's input.
  if (std::exchange(isPicking, false) && context)
    context->inputObject()->post({kInputPicked, kInputPoint, {.type = RT3DPOINT, .point = corner}});
}

// The host's own cursor point is an old one when the view has changed under a mouse at rest.
void CKxTableMsgFilter::onLButtonUp(const MSG& message) {
  endDrag(pointOf(message));
  if (CVrTableEditor* editor = CVrSystem::instance()->tableEditor()) editor->refresh();
}

bool CKxTableMsgFilter::onLButtonDblClk(const MSG& message) {
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  // An empty value doesn't equal 0, so a variable that can't be read leaves double clicks enabled.
  if (!editor || integerVariable(L"DBLCLKEDIT") == 0) return false;
  const KxGePoint3d at = pointOf(message);
  notifyEditorReactors([&](KxEditorReactor& reactor) { reactor.beginDoubleClick(at); });
  // If changes are refused, the text editor isn't tried. A locked cell is the one result that ends
  // the selection and prints the message.
  if (editor->refusesChange() || editor->editCellTextAt(at) != CVrTableEditor::kLocked) return true;
  endTableSelection();
  printLockedCell();
  return true;
}

void CKxTableMsgFilter::onRButtonDown(const MSG& message) {
  hideHostTip();
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  if (!editor) return;
  const TableHit hit = hitTest(editor->tableId(), pointOf(message));
  POINT at = pixelOf(message);
  ClientToScreen(message.hwnd, &at);
  // The corner, the cells and a point off the table share the cell menu. at is in screen
  // coordinates by now, as popup menus need.
  if (hit.item != KxDbTable::kHitRow && hit.item != KxDbTable::kHitColumn) return editor->showCellMenu(at);
  CMenu menu;
  const bool isRow = hit.item == KxDbTable::kHitRow;
  isRow ? editor->buildRowHeaderMenu(menu) : editor->buildColumnHeaderMenu(menu);
  // Set before the menu opens, because TrackPopupMenu doesn't return until it is closed. The
  // choice isn't returned here but sent to the frame as WM_COMMAND, which the message hook passes
  // to onCommand.
  editor->openMenu = isRow ? StyleTarget::Rows : StyleTarget::Columns;
  menu.TrackPopupMenu(0, at.x, at.y, kxedGetKstxFrame());
}
