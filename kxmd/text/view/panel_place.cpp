/*
 * Puts the panel above the edited text. The text's corners are turned into pixels of the drawing
 * view, room is left for the ruler, and the middle of the top edge goes to placeAbove() in screen
 * coordinates, with the main frame's rectangle. If a corner has no pixel, the panel stays where it
 * is.
 */
#include <algorithm>

#include "access/display_scale.h"
#include "kxcore/main_frame.h"
#include "text/editor/session.h"
#include "text/view/panel.h"

namespace {

// What the text covers in the drawing view; none when it isn't seen.
std::optional<CRect> textInView(const InplaceSession& session) {
  const TextEditorColumns& columns = session.model->columns();
  if (columns.count() == 0) return std::nullopt;
  const TextEditorColumnBox& first = columns.column(0)->frame;
  // Text coordinates grow upwards, so the highest top is the maximum. Columns may differ in
  // height, while the last one gives the right edge.
  double top = first.origin.y, bottom = first.bottom(), right = first.right();
  for (int i = 1; i < columns.count(); ++i) {
    const TextEditorColumnBox& column = columns.column(i)->frame;
    top = std::max(top, column.origin.y);
    bottom = std::min(bottom, column.bottom());
    right = column.right();
  }
  std::optional<CRect> all;
  // Four corners are taken because turned text isn't upright on the screen.
  for (const double x : {first.origin.x, right})
    for (const double y : {top, bottom}) {
      const auto pixel = session.display.textToScreen({x, y, first.origin.z});
      if (!pixel) return std::nullopt;
      if (!all) all = CRect(pixel->x, pixel->y, pixel->x, pixel->y);
      *all = CRect(std::min(all->left, pixel->x), std::min(all->top, pixel->y),
                   std::max(all->right, pixel->x), std::max(all->bottom, pixel->y));
    }
  return all;
}

}  // namespace

void InplacePanel::placeAboveText() {
  constexpr int kRulerHeight = 32;
  const int gap = session_.kind == InplaceSession::Dimension ? 5 : 2;
  std::optional<CRect> text = textInView(session_);
  if (!text) return;
  text->top -= scaleForDpi(kRulerHeight);
  FromHandle(session_.drawingView)->ClientToScreen(&*text);
  CRect frame;
  kxedGetKstxFrame()->GetWindowRect(&frame);
  placeAbove({text->CenterPoint().x, text->top}, gap, frame);
}
