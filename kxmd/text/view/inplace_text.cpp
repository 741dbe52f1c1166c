/*
 * Draws the text records of the session other than the current one, each through a display
 * transform about its own position.
 */
#include "text/view/inplace_text.h"

#include "text/editor/session.h"
#include "text/editor/text_lines.h"
#include "text/view/inplace_mtext.h"

void InplaceText::subViewportDraw(KxGiViewportDraw* view) {
  for (const InplaceTextRecord& record : session.lines->records)
    if (&record != &session.lines->current())
      drawText(session, *view, *record.text, session.display.displayTransformAbout(record.position));
}
