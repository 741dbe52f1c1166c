/*
 * Draws a line down the shown column at an indent or a tab stop. The indents are read from the
 * anchor's paragraph at each drawing, while a tab stop is taken from tabPosition.
 */
#include "text/view/align_line.h"

#include "text/editor/session.h"
#include "text/view/ruler_place.h"
#include "text/view/shapes.h"

double InplaceAlignLine::position() const {
  const TextEditorParagraph* paragraph = session.model->anchor().getParagraph();
  if (!paragraph) return 0;
  switch (kind_) {
    case FirstIndent:
      return paragraph->format.firstIndent;
    case LeftIndent:
      return paragraph->format.leftIndent;
    case RightIndent:
      // Measured from the right edge: a width of 100 and an indent of 10 give 90.
      return shownColumn(*session.model).frame.width - paragraph->format.rightIndent;
    default:
      return tabPosition;
  }
}

void InplaceAlignLine::draw(KxGiViewportDraw& view) {
  if (!visible) return;
  const TextEditorColumn& column = shownColumn(*session.model);
  const KxGePoint3d top{column.frame.origin.x + position(), column.extents.origin.y, column.frame.origin.z};
  view.subEntityTraits().setTrueColor(kFrameBrown);
  drawLine(view.geometry(), top, top - KxGeVector3d{0, column.extents.height, 0});
}
