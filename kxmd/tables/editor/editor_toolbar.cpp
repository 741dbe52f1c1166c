/*
 * Creates, places and refreshes the panel that floats by the selected cells. The panel lives as
 * long as toolbar_ holds it: showToolbar makes or destroys it but leaves it unplaced, while
 * refreshToolbar, which the TABLETOOLBAR variable can turn off, both makes and places it. Changes
 * to the table end in updateToolbar, which does nothing without a panel.
 */
#include <cmath>

#include "access/variables.h"
#include "kxcore/main_frame.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"
#include "tables/toolbar/toolbar.h"

CWnd* KxEdTableInplaceEditor::toolbarWindow() const { return toolbar_.get(); }

bool KxEdTableInplaceEditor::showToolbar(bool on) {
  if (!on) {
    toolbar_.reset();
    return false;
  }
  if (toolbar_) return true;
  if (!kxedGetKstxDwgView()) return false;
  toolbar_ = std::make_unique<tableInplacePanel>();
  if (!toolbar_->create(*this)) toolbar_.reset();
  return toolbar_ != nullptr;
}

// Above the selection where the view has room for it, else at the view's edge.
void KxEdTableInplaceEditor::placeToolbar() {
  const CWnd* drawing = kxedGetKstxDwgView();
  if (!toolbar_ || !drawing) return;
  CRect view, own;
  drawing->GetClientRect(&view);
  toolbar_->GetWindowRect(&own);
  CPoint at(0, 0);
  if (const auto selected = selectionScreenBounds()) {
    at.x = std::lround(std::trunc((selected->left + selected->right - own.Width()) / 2));
    // A panel 80 by 40 over a selection from 100 to 300 with its top at 200 goes to x = 160 and y
    // = 140, which leaves a gap of half its height.
    at.y = std::lround(std::trunc(selected->top - std::trunc(own.Height() * 1.5)));
  }
  if (at.x <= 0 || at.x + own.Width() >= view.right) at.x = 0;
  if (at.y <= 0 || at.y + own.Height() >= view.bottom) at.y = 0;
  CRect place(at, own.Size());
  drawing->ClientToScreen(&place);
  toolbar_->MoveWindow(place);
  toolbar_->ShowWindow(SW_SHOWNOACTIVATE);
}

void KxEdTableInplaceEditor::refreshToolbar() {
  if (integerVariable(L"TABLETOOLBAR").value_or(0) == 0) return;
  // This is read before showToolbar creates the panel. An existing panel stays where it is as long
  // as tableId_ is valid.
  const bool isNew = !toolbar_;
  if (showToolbar(true) && (isNew || !tableId_.isValid())) placeToolbar();
}

void KxEdTableInplaceEditor::updateToolbar(bool refillStyles) {
  if (toolbar_) toolbar_->refresh(refillStyles);
}

void KxEdTableInplaceEditor::afterOperation(bool refillStyles) {
  updateToolbar(refillStyles);
  reselectWithoutHighlight(tableId_);
}
