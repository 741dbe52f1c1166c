/*
 * Puts a tip with a label and a measured value at a point of the ruler or the frame while
 * something there is dragged. Each caller passes a value and a place in text coordinates to
 * showTip, which turns them into screen pixels and formatted text. They share the session's one
 * tip control, so a new tip takes the place of the last until hideTip is called.
 */
#include "text/editor/input/drag_tips.h"

#include "access/local_message.h"
#include "kxcore/units.h"
#include "text/editor/input/mouse_targets.h"
#include "text/editor/session.h"
#include "text/view/ruler_place.h"
#include "win/window.h"

namespace {

void showTip(InplaceSession& session, const KxGePoint3d& anchor, const KxString& label, double value,
             InplaceTipCtrl::Placement placement) {
  // The result is still in client pixels of the drawing view, hence the ClientToScreen below. A
  // point that has no place there shows no tip.
  auto at = session.display.textToScreen(anchor);
  if (!at) return;
  ClientToScreen(session.drawingView, &*at);
  KxString length;
  kxdbRToS3(value, -1, -1, length);
  KxString tip;
  tip.format(L" %s %s ", label.kszPtr(), length.kszPtr());
  session.tip.show(*at, tip, placement);
}

// Above a place of the column with the caret.
void showColumnTip(InplaceSession& session, double position, const KxString& label, double value) {
  if (const InplaceRuler* ruler = rulerOf(session))
    showTip(session, ruler->columnTipPosition() + KxGeVector3d{position, 0, 0}, label, value,
            InplaceTipCtrl::AbovePoint);
}

}  // namespace

void showHeightTip(InplaceSession& session, int column, double height) {
  const TextEditorColumns& columns = session.model->columns();
  // An index past the last column falls back to the first: with two columns, index 2 takes the box
  // of column 0.
  const TextEditorColumn* dragged = columns.column(column < columns.count() ? column : 0);
  if (!dragged) return;
  const TextEditorColumnBox& box = dragged->frame;
  const bool hasColumns = session.model->mtext()->getColumnType() != KxDbMText::kNoColumns;
  showTip(session, {box.origin.x, box.bottom(), box.origin.z},
          hasColumns ? messageText(32985, L"列高：") : messageText(32984, L"高度："), height,
          InplaceTipCtrl::LeftOfPoint);
}

void showColumnWidthTip(InplaceSession& session) {
  if (const InplaceRuler* ruler = rulerOf(session))
    showTip(session, ruler->gutterTipPosition(), messageText(32986, L"列宽："),
            session.model->mtext()->getColumnWidth(), InplaceTipCtrl::AbovePoint);
}

void showWidthTip(InplaceSession& session) {
  const KxDbMText& text = *session.model->mtext();
  const int count = text.getColumnCount();
  // Gutters lie only between columns: three of width 40 with gutters of 5 give 2 * 5 + 3 * 40 =
  // 130.
  const double width = text.getColumnType() == KxDbMText::kNoColumns
                           ? text.width()
                           : (count - 1) * text.getColumnGutterWidth() + count * text.getColumnWidth();
  if (const InplaceRuler* ruler = rulerOf(session))
    showTip(session, ruler->widthTipPosition(), messageText(32987, L"宽度："), width,
            InplaceTipCtrl::AbovePoint);
}

void showFirstIndentTip(InplaceSession& session) {
  const double indent = session.model->anchor().getParagraph()->format.firstIndent;
  showColumnTip(session, indent, messageText(32988, L"第一行："), indent);
}

void showLeftIndentTip(InplaceSession& session) {
  const double indent = session.model->anchor().getParagraph()->format.leftIndent;
  showColumnTip(session, indent, messageText(32989, L"段落："), indent);
}

void showRightIndentTip(InplaceSession& session) {
  const double indent = session.model->anchor().getParagraph()->format.rightIndent;
  // This indent counts from the right edge: in a column 100 wide, 15 puts the tip at 85 but still
  // reads 15.
  showColumnTip(session, shownColumn(*session.model).frame.width - indent, messageText(32990, L"右："),
                indent);
}

void showTabTip(InplaceSession& session, double position) {
  showColumnTip(session, position, messageText(32991, L"制表位："), position);
}

void hideTip(InplaceSession& session) {
  if (IsWindow(session.tip.m_hWnd)) session.tip.ShowWindow(SW_HIDE);
}
