#include "text/editor/display.h"

#include "text/editor/session.h"

void InplaceDisplay::placeInitialCaret(bool selectAll) {
  TextEditor& model = *session_.model;
  model.setSelectionRange(model.startLocation(),
                          selectAll ? model.lastParagraphEnd() : model.startLocation());
  model.columns().updateActiveColumn();
  model.cursor().syncInsertionAttributes();
}

void InplaceDisplay::followCaret() {}
