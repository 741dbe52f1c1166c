/*
 * Creates, opens, saves and recovers drawings by handing each request to the host's document
 * manager, and drives a few panes of the frame. The save commands differ only in the mode they
 * give to saveCurrentDocument(). A missing document manager or frame makes a command end without
 * effect. QNEW is the one with two stages: a template first, a plain new document if that fails.
 */
#include "session/documents.h"

#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/command_line.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "kxcore/profile_values.h"
#include "kxcore/spaces.h"
#include "kxcore/variables.h"
#include "kxdb/database.h"

namespace {

// Must differ from 0, which cmdQnew() takes for success.
constexpr int kNoTemplate = 2;

// Answers whether there is a template and the host took it.
void newDocumentFromQnewTemplate(void* data) {
  // The pointer leads to the local variable of cmdQnew(), which has to be an int and to outlive
  // the call.
  int& status = *static_cast<int*>(data);
  KxString path;
  const CVrProfileValues* values = hostProfileValues();
  // An entry that exists but is empty counts as no template.
  const bool isKnown = values && values->readString(L"General", L"QnewTemplate", path) && !path.isEmpty();
  const int result = isKnown ? kxDocManagerPtr()->newDocumentFromTemplate(path) : kNoTemplate;
  // With the status at 2 on entry, a template that the host took makes it 0 and cmdQnew() stops
  // there; no template leaves 2 and a plain document follows.
  if (status != 0) status = result;
}

void leaveMaximizedViewport(KxApDocument& document) {
  KxResBuf maximized;
  if (kxedGetVarEx(L"VPMAXIMIZEDSTATE", &maximized, document.documentDatabase()) != RTNORM) return;
  // Only a maximized viewport, state 1, has to be left. The variable is reset first, then paper
  // space is entered, and the surface is refreshed last to show the result.
  if (static_cast<short>(maximized.integer) != 1) return;
  kxedSetVarVpMax(false);
  kxedPspace();
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (surface && !surface->displayModeFlag()) surface->refresh(nullptr, true);
}

void saveCurrentDocument(KxAp::SaveMode mode) {
  KxApDocManager* documents = vrDocumentServices();
  KxApDocument* document = documents ? documents->currentDocument() : nullptr;
  if (document) documents->saveDocument(document, mode);
}

void showRecoveryPane(bool show) {
  if (CVrFrameServices* frame = hostFrameServices()) frame->showRecoveryPane(show);
}

}  // namespace

void cmdNew() {
  if (KxApDocManager* documents = vrDocumentServices()) documents->newDocument();
}

void cmdQnew() {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  // Starts as a failure, so that the fallback also runs if the callback never sets it.
  int status = kNoTemplate;
  documents->runInApplicationContext(newDocumentFromQnewTemplate, &status);
  if (status == 0) return;
  // This concerns the drawing being left, so it comes before the new document becomes current.
  if (KxApDocument* document = documents->currentDocument()) leaveMaximizedViewport(*document);
  documents->newDocument();
}

void cmdOpen() {
  const auto singleDocument = integerVariable(L"SDI");
  // Under Lisp a drawing is opened only with SDI at 1. If the variable cannot be read, the command
  // goes on.
  if (isLispActive() && singleDocument && *singleDocument != 1) return;
  if (KxApDocManager* documents = vrDocumentServices()) documents->openDocument();
}

void cmdRecover() {
  KxApDocManager* documents = vrDocumentServices();
  // Recovery is not offered to a Lisp caller. The empty name leaves the choice of file to the
  // manager.
  if (documents && !isLispActive()) documents->openByMode(KxAp::kRecover, L"");
}

void cmdQsave() { saveCurrentDocument(KxAp::kQuickSave); }
void cmdSave() { saveCurrentDocument(KxAp::kSave); }
void cmdSaveas() { saveCurrentDocument(KxAp::kSaveAs); }
void cmdDxfout() { saveCurrentDocument(KxAp::kDxfOut); }

void cmdSaveall() {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  // Drawings whose DBMOD is 0 have no changes and are skipped. One failed save does not stop the
  // walk, as the result is not looked at.
  for (const auto walk = documents->documentIterator(); !walk->done(); walk->next())
    if (kxdbGetDbmod(walk->document()->documentDatabase()) != 0)
      documents->saveDocument(walk->document(), KxAp::kQuickSave);
}

void cmdDrawingrecovery() { showRecoveryPane(true); }
void cmdDrawingrecoveryhide() { showRecoveryPane(false); }

void cmdLayoutControl() {
  KxApDocManager* documents = vrDocumentServices();
  CVrFrameServices* frame = hostFrameServices();
  if (documents && documents->currentDocument() && frame) frame->showLayoutControl();
}

void cmdMultiple() {
  CVrDocContext* context = documentViewContext();
  // The repeater hangs on the document's view context, so without a drawing there is nothing to
  // set.
  CVrCommandRepeater* repeater = context ? context->commandRepeaterOf() : nullptr;
  if (repeater) repeater->setRepeat(true);
}
