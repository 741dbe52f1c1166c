/*
 * Draws the text under edit through the session's display transformation, with the highlight of
 * placeholders beneath it.
 */
#include "text/view/inplace_mtext.h"

#include "text/editor/session.h"
#include "text/view/background.h"
#include "text/view/inplace_transient.h"
#include "text/view/quick_text.h"

void drawText(const InplaceSession& session, KxGiViewportDraw& view, KxDbMText& text,
              const KxGeMatrix3d& transform) {
  const QtextGuard guard(session, text.textStyle());
  const KxGiModelTransform transformed(view.geometry(), transform);
  text.setAttributes(&view.subEntityTraits());
  // worldDraw answers false when the text has to be drawn for each viewport separately.
  if (!text.worldDraw(&view)) text.viewportDraw(&view);
}

void InplaceMtext::subViewportDraw(KxGiViewportDraw* view) {
  const KxGeMatrix3d& transform = session.display.displayTransform();
  if (session.transient)
    if (const auto* background = session.transient->find<InplaceBackground>(InplaceSlot::Background)) {
      // Ends with this block. drawText applies the transformation itself, and the text would
      // otherwise be transformed twice.
      const KxGiModelTransform transformed(view->geometry(), transform);
      background->highlightPlaceholder(*view);
    }
  drawText(session, *view, *session.model->mtext(), transform);
}
