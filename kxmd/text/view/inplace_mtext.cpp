#include "text/view/inplace_mtext.h"

#include "text/editor/session.h"
#include "text/view/background.h"
#include "text/view/inplace_transient.h"

void InplaceMtext::subViewportDraw(KxGiViewportDraw* view) {
  const KxGiModelTransform transform(view->geometry(), session.display.displayTransform());
  if (session.transient)
    if (const auto* background = session.transient->find<InplaceBackground>(InplaceSlot::Background))
      background->highlightPlaceholder(*view);
  KxDbMText& text = *session.model->mtext();
  text.setAttributes(&view->subEntityTraits());
  if (!text.worldDraw(view)) text.viewportDraw(view);
}
