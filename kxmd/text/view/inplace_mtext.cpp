#include "text/view/inplace_mtext.h"

#include "text/editor/session.h"

void InplaceMtext::subViewportDraw(KxGiViewportDraw* view) {
  const KxGiModelTransform transform(view->geometry(), session.display.displayTransform());
  KxDbMText& text = *session.model->mtext();
  text.setAttributes(&view->subEntityTraits());
  if (!text.worldDraw(view)) text.viewportDraw(view);
}
