/*
 * Draws the frames around the text under edit and finds the edge of the outer one that the mouse
 * can drag. The boxes are read from the model's columns at each call, so they follow the text as
 * it grows. What is drawn stands off the text by a distance in pixels, turned into drawing units
 * by the current zoom.
 */
#include "text/view/frames.h"

#include "text/editor/session.h"
#include "text/model/tolerance.h"
#include "text/view/attachment.h"
#include "text/view/shapes.h"

namespace {

constexpr int kDashed = 2;

ShapeBox boxOf(const TextEditorColumnBox& box) { return {box.origin, box.width, box.height}; }

}  // namespace

void InplaceTextFrame::draw(KxGiViewportDraw& view) {
  if (!visible) return;
  const TextEditorColumnBox& box = session.model->columns().column(0)->extents;
  // One pixel in drawing units. At 4 pixels per unit it is 0.25: the box begins 0.25 further left
  // and higher, and a width of 10 becomes 10.5, which leaves one pixel on either side.
  const double x = 1 / pixelsPerUnit.x, y = 1 / pixelsPerUnit.y;
  view.subEntityTraits().setTrueColor(kFrameBrown);
  drawBox(view.geometry(),
          {{box.origin.x - x, box.origin.y + y, box.origin.z}, box.width + 2 * x, box.height + 2 * y});
}

void InplaceInnerFrame::draw(KxGiViewportDraw& view) {
  const TextEditorColumns& columns = session.model->columns();
  if (!visible || columns.count() != 1 || isZero(session.model->mtext()->width())) return;
  view.subEntityTraits().setTrueColor(rgbColor(0x00FF00));
  view.subEntityTraits().setLineStyle(kDashed);
  drawBox(view.geometry(), boxOf(columns.column(0)->frame).grownBy(pixelLength()));
}

TransientObject::Layer InplaceFrame::layerKind() const {
  return session.isTableCell ? kLineLayer : kNormalLayer;
}

void InplaceFrame::draw(KxGiViewportDraw& view) {
  if (!visible) return;
  view.subEntityTraits().setTrueColor(kFrameBrown);
  if (session.isTableCell) view.subEntityTraits().setLineStyle(kDashed);
  const TextEditorColumns& columns = session.model->columns();
  // A single column, or text without a width, gets one frame around its extents. Otherwise each
  // column gets one around the space it is given.
  if (columns.count() == 1 || isZero(session.model->mtext()->width()))
    return drawBox(view.geometry(), boxOf(columns.column(0)->extents).grownBy(pixelLength()));
  for (int i = 0; i < columns.count(); ++i)
    drawBox(view.geometry(), boxOf(columns.column(i)->frame).grownBy(pixelLength()));
}

std::optional<FrameEdge> InplaceFrame::edgeAt(const KxGePoint3d& point) const {
  const TextEditorColumns& columns = session.model->columns();
  const KxDbMText& text = *session.model->mtext();
  const bool hasColumns = text.getColumnType() != KxDbMText::kNoColumns;
  // The frame is drawn outside the box by the pixel length, so the reach must be at least that for
  // the visible line to be hit.
  const double reach = pixelLength() + kTolerance;
  // Only one column has the side that changes the width, and it lies away from the attachment. Of
  // three columns it is the right side of column 0, or the left side of column 2 when the text is
  // attached on the right.
  const int widthColumn = isRightAttached(text) ? columns.count() - 1 : 0;
  for (int i = 0; i < columns.count(); ++i) {
    const TextEditorColumnBox& box = columns.column(i)->extents;
    const double side = isRightAttached(text) ? box.origin.x : box.right();
    if (i == widthColumn && std::abs(point.x - side) <= reach && point.y >= box.bottom() - kTolerance &&
        point.y <= box.origin.y + kTolerance)
      return FrameEdge{hasColumns ? FrameEdge::ColumnWidth : FrameEdge::TextWidth, i};
    // The height is likewise dragged at the edge away from the attachment: the top for text
    // attached at the bottom, else the bottom. At a corner the width wins, as it is tested first.
    const double foot = isBottomAttached(text) ? box.origin.y : box.bottom();
    if (std::abs(point.y - foot) <= reach && point.x >= box.origin.x - kTolerance &&
        point.x <= box.right() + kTolerance)
      return FrameEdge{FrameEdge::Height, hasColumns ? i : 0};
  }
  return std::nullopt;
}
