/*
 * Fills the session's transient with one drawable for each slot that the edit needs. The first
 * five are made for every edit; after them the kind of edit and isTableCell decide, and the early
 * returns cut the list short for a single line, then for a dimension, then for a table cell.
 */
#include "text/editor/drawables.h"

#include "text/editor/session.h"
#include "text/view/align_line.h"
#include "text/view/background.h"
#include "text/view/caret.h"
#include "text/view/error_words.h"
#include "text/view/frames.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_mtext.h"
#include "text/view/inplace_text.h"
#include "text/view/inplace_transient.h"
#include "text/view/ruler.h"
#include "text/view/selection_highlight.h"

void addDrawables(InplaceSession& session) {
  // The transient goes into the session before anything is made in it; the reference below is only
  // valid while the session keeps this one.
  session.transient = std::make_unique<InplaceTransient>(session);
  InplaceTransient& drawables = *session.transient;
  drawables.make<InplaceBackground>(InplaceSlot::Background);
  drawables.make<InplaceMtext>(InplaceSlot::Text);
  drawables.make<InplaceCaret>(InplaceSlot::Caret);
  drawables.make<InplaceSelection>(InplaceSlot::Selection);
  drawables.make<InplaceErrorWords>(InplaceSlot::ErrorWords);
  if (session.kind == InplaceSession::SingleLine) {
    drawables.make<InplaceText>(InplaceSlot::Texts);
    drawables.make<InplaceTextFrame>(InplaceSlot::TextFrame);
    return;
  }
  drawables.make<InplaceMtextBackground>(InplaceSlot::TextBackground);
  drawables.make<InplaceFrame>(InplaceSlot::Frame);
  drawables.make<InplaceAlignLine>(InplaceSlot::AlignLine);
  if (!session.isTableCell) drawables.make<InplaceRuler>(InplaceSlot::Ruler);
  // A dimension outside a table cell thus ends with text background, frame, align line and ruler.
  if (session.kind == InplaceSession::Dimension) return;
  drawables.make<InplaceStackControl>(InplaceSlot::StackControl);
  if (session.isTableCell) return;
  drawables.make<InplaceInnerFrame>(InplaceSlot::InnerFrame);
  drawables.make<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl);
}
