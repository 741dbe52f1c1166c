#include "session/undo.h"

#include "access/complain.h"
#include "access/editor.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "kxcore/general_services.h"
#include "kxcore/print.h"
#include "kxcore/system.h"
#include "kxcore/text_window.h"

int undoControl() { return integerVariable(L"UNDOCTL").value_or(0); }

UndoHistory workingHistory() {
  KxEdGeneralServices* services = hostGeneralServices();
  return {workingDrawing(), services ? services->undoController() : nullptr};
}

bool UndoHistory::isReady() const {
  return database && controller && controller->undoBusyLevel(database) <= 0;
}

void showUndoResult() {
  kxedGraphScr();
  KxApDocManager* documents = vrDocumentServices();
  CVrFrameServices* frame = documents ? CVrSystem::instance()->vrFrameServices() : nullptr;
  if (frame) frame->afterUndoRedo(documents->currentDocument());
}

void cmdU() {
  const UndoHistory history = workingHistory();
  if (!history.isReady()) return;
  if (!(undoControl() & kUndoOn)) {
    complain(L"%s", messageText(30131, L"\nU 命令已禁用。使用 UNDO 命令将其打开"));
  } else {
    notifyEditorReactors([](KxEditorReactor& reactor) { reactor.undoStepsRequested(0, 1); });
    if (history.controller->canUndo(history.database)) {
      history.controller->undoStep(history.database);
      if (!history.controller->canUndo(history.database)) kxedPrompt(messageText(30133, L"\n已放弃所有操作"));
      showUndoResult();
    } else {
      complain(L"%s", messageText(30132, L"\n没有操作可放弃"));
    }
  }
  if (integerVariable(L"VPMAXIMIZEDSTATE") == 1)
    if (IKstxDrawingSurface* surface = kxedGetCurDrawingSurface()) surface->refresh(nullptr, true);
}

void cmdRedo() {
  const UndoHistory history = workingHistory();
  if (!history.isReady()) return;
  if (!(undoControl() & kUndoOn)) {
    complain(L"%s", messageText(30151, L"\nREDO 命令已禁用。使用 UNDO C 将其打开。"));
    return;
  }
  if (!history.controller->canRedo(history.database)) {
    complain(L"%s", messageText(30152, L"\n无操作可重做"));
    return;
  }
  notifyEditorReactors([](KxEditorReactor& reactor) { reactor.redoStepsRequested(0, 1); });
  history.controller->redoStep(history.database);
  if (!history.controller->canRedo(history.database)) kxedPrompt(messageText(30153, L"\n所有操作都已重做"));
  showUndoResult();
}
