/*
 * Draws a small picture beside the text and tells whether the mouse is on it. The derived classes
 * decide when it is visible and which place it belongs to; the base class turns that place into a
 * corner, which it keeps from the drawing for the hit test. Its size is fixed in pixels, so it
 * looks the same at any zoom.
 */
#include "text/view/icon_mark.h"

#include "access/display_scale.h"
#include "text/editor/session.h"
#include "text/view/shapes.h"

namespace {

constexpr int kIconSize = 20, kIconGap = 10;
constexpr UINT kNormalImage = 64569, kHotImage = 64570;

}  // namespace

bool InplaceIconMark::hitTest(double x, double y) const {
  // The corner is that of the last drawing, so the test fits what the user sees even if the text
  // has changed since.
  const ShapeBox box{corner_, scaleForDpi(kIconSize) / pixelsPerUnit.x,
                     scaleForDpi(kIconSize) / pixelsPerUnit.y};
  return visible && box.contains(x, y);
}

void InplaceIconMark::draw(KxGiViewportDraw& view) {
  KxGePoint3d anchor;
  if (!visible || !findAnchor(anchor)) return;
  const double width = scaleForDpi(kIconSize) / pixelsPerUnit.x;
  const double height = scaleForDpi(kIconSize) / pixelsPerUnit.y;
  // If size and gap are 20 and 10 pixels after scaling, at 4 pixels per unit they are 5 and 2.5
  // units, and an anchor at x = 30 puts the left side at 22.5. The image is placed by its lower
  // left corner, hence the height is taken off below.
  corner_ = {anchor.x - width - scaleForDpi(kIconGap) / pixelsPerUnit.x, anchor.y, anchor.z};
  view.geometry().image(isHot ? kHotImage : kNormalImage, corner_ - KxGeVector3d{0, height, 0}, {width, 0, 0},
                        {0, height, 0});
}

void InplaceAutoNumberControl::show(int listParagraph) {
  paragraph = listParagraph;
  visible = true;
}

void InplaceAutoNumberControl::hide() {
  paragraph = -1;
  visible = false;
}

bool InplaceAutoNumberControl::findAnchor(KxGePoint3d& anchor) const {
  const TextEditorParagraph* owner = session.model->paragraphAt(paragraph);
  const TextEditorLine* line = owner ? owner->lineAt(0) : nullptr;
  if (!line) return false;
  anchor = {line->left(), line->top(), session.model->columns().column(0)->frame.origin.z};
  return true;
}

bool InplaceStackControl::update() {
  const TextEditorSelection* selection = session.model->selection();
  const bool isStack = selection && selection->isSingleStack();
  // Sets the new state and compares it with the old one in one step. Going from one selected stack
  // to another answers false, though the place has changed.
  return std::exchange(visible, isStack) != isStack;
}

bool InplaceStackControl::findAnchor(KxGePoint3d& anchor) const {
  const TextEditorSelection* selection = session.model->selection();
  const TextEditorLine* line = selection ? selection->start().getLine() : nullptr;
  const TextEditorFragment* stack = selection ? selection->start().getFragment() : nullptr;
  if (!line || !stack) return false;
  // Across, the picture follows the stack; its height is that of the line's top, whatever the size
  // of the stack.
  anchor = {stack->x(), line->top(), session.model->columns().column(0)->frame.origin.z};
  return true;
}
