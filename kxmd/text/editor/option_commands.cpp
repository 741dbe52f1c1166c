/*
 * Flips two settings of the edit and tells the observers. The ruler's is an editor option and
 * needs a redraw, while automatic capitals belong to the model.
 */
#include "text/editor/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

void InplaceCommands::toggleRuler(InplaceSession& session, unsigned) {
  session.editor.options.hideRuler = !session.editor.options.hideRuler;
  session.redraw(true);
  session.notifyObservers(kRulerShownChanged);
}

void InplaceCommands::toggleAutoCaps(InplaceSession& session, unsigned) {
  session.model->autoCaps = !session.model->autoCaps;
  session.notifyObservers(kDisplayModeChanged);
}
