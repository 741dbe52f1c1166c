#include "text/editor/annotative.h"

#include "access/annotation.h"
#include "text/editor/session.h"
#include "text/model/text_settings.h"
#include "text/model/tolerance.h"
#include "win/window.h"

// The model's own text is in no drawing, and so has no scale itself.
void InplaceSession::updateAnnotationFactor() {
  if (kind == Dimension) return;  // has that of the dimension
  annotationFactor = 1;
  if (kind != Multiline || !isAnnotative(model->mtext())) return;
  const double scale = objectScale ? *objectScale : isModelSpaceCurrent() ? currentAnnotationScale() : 1;
  if (!isZero(scale)) annotationFactor = 1 / scale;
}

void makeTextAnnotative(InplaceSession& session, bool on) {
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Annotative);
  setAnnotative(session.model->mtext(), on);
  session.updateAnnotationFactor();
  session.notifyObservers(kAnnotativeChanged | kUndoChanged | kRedoChanged);
  SetFocus(session.drawingView);
}
