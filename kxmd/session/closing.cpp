#include "session/closing.h"

#include "access/complain.h"
#include "access/extras.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/command_line.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/frame_services.h"
#include "kxcore/main_window.h"
#include "kxcore/profile_values.h"
#include "kxcore/prompts.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "session/dialog_switch.h"
#include "win/dialog.h"

namespace {

int quitDepth = 0;  // workers of QUIT that have not finished

// Shows the host that several documents are being closed, unless it knows.
class ClosingSeveral {
 public:
  explicit ClosingSeveral(KxApDocManager& documents)
      : documents_(documents), isOurs_(!(documents.stateFlags() & KxAp::kClosingSeveral)) {
    if (isOurs_) documents_.setStateFlags(KxAp::kClosingSeveral);
  }
  ~ClosingSeveral() {
    if (isOurs_) documents_.clearStateFlags(KxAp::kClosingSeveral);
  }
  ClosingSeveral(const ClosingSeveral&) = delete;
  ClosingSeveral& operator=(const ClosingSeveral&) = delete;

 private:
  KxApDocManager& documents_;
  const bool isOurs_;
};

class QuitLevel {
 public:
  QuitLevel() { ++quitDepth; }
  ~QuitLevel() { --quitDepth; }
  QuitLevel(const QuitLevel&) = delete;
  QuitLevel& operator=(const QuitLevel&) = delete;
};

bool isSingleDocument() { return integerVariable(L"SDI") == 1; }

// Whether the current view keeps documents from being closed while a command runs in it.
bool viewRefusesApplicationContext() {
  CVrDocContext* context = currentViewContext();
  const CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  return view && !view->acceptsApplicationContext();
}

void cancelCommand(CVrDocContext* context) {
  CVrCommandLine* commandLine = context ? context->commandLineOf() : nullptr;
  if (commandLine && commandLine->isCommandActive()) commandLine->cancelCommand();
}

void postDeferredCall(void (*callback)(void*), void* data) {
  if (CVrFrameServices* frame = hostFrameServices()) frame->postDeferredCall(callback, data);
}

void closeCurrentDocument(void*) {
  KxApDocManager* documents = kxDocManagerPtr();
  if (KxApDocument* document = documents->currentDocument()) documents->closeDocument(document);
}

void resumeDeferredCommand(void* commandLine) { static_cast<CVrCommandLine*>(commandLine)->resumeCommand(); }

void resumeAfterRefusedClose() {
  CVrDocContext* context = documentViewContext();
  CVrCommandLine* commandLine = context ? context->commandLineOf() : nullptr;
  if (commandLine && !commandLine->isCommandActive() && !commandLine->isCommandWaiting())
    postDeferredCall(resumeDeferredCommand, commandLine);
}

// Closes none unless the user agrees to all, and ends with the first that stays open.
void closeAllDocuments(KxApDocManager& documents, bool endsApplication) {
  const ClosingSeveral whileClosing(documents);
  bool goesOn = agreeToCloseAll(nullptr, endsApplication);
  while (goesOn && documents.documentCount() > 0) {
    const int before = documents.documentCount();
    documents.closeDocument(documents.currentDocument());
    goesOn = documents.documentCount() != before;
  }
  if (!goesOn && viewRefusesApplicationContext()) resumeAfterRefusedClose();
}

void closeAllDocumentsWorker(void*) {
  if (KxApDocManager* documents = vrDocumentServices()) closeAllDocuments(*documents, false);
}

KxApDocument* anyOther(const KxApDocManager& documents, const KxApDocument* keep) {
  const auto walk = documents.documentIterator();
  while (!walk->done() && walk->document() == keep) walk->next();
  return walk->document();
}

void closeOtherDocuments(KxApDocManager& documents) {
  const ClosingSeveral whileClosing(documents);
  KxApDocument* keep = documents.currentDocument();
  bool closedAny = false;
  if (documents.documentCount() > 1 && !agreeToCloseAll(keep, false)) return;
  while (documents.documentCount() > 1) {
    const int before = documents.documentCount();
    KxApDocument* other = anyOther(documents, keep);
    if (!other) break;
    closedAny = true;
    documents.activateDocument(other, false, false);
    documents.closeDocument(other);
    if (documents.documentCount() == before) break;
  }
  if (closedAny) documents.activateDocument(keep, false, true);
}

void closeOtherDocumentsWorker(void*) {
  if (KxApDocManager* documents = kxDocManagerPtr()) closeOtherDocuments(*documents);
}

void keepCleanScreenState() {
  CVrSystem* system = CVrSystem::instance();
  CVrProfileValues* values = hostProfileValues();
  CVrMainWindow* window = system ? system->vrMainWindow() : nullptr;
  if (values) values->writeInt(L"General", L"CLEANSCREENSTATE", window && window->isCleanScreen());
}

void quitWorker(void*) {
  const QuitLevel level;
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  keepCleanScreenState();
  if (quitDepth > 1) return;
  closeAllDocuments(*documents, true);
  CVrFrameServices* frame = hostFrameServices();
  if (documents->documentCount() <= 0 && frame) frame->exitApplication();
}

bool saveBeforeEnd(KxApDocManager& documents, KxApDocument* document) {
  if (kxdbGetDbmod(document->documentDatabase()) == 0) return true;
  if (!document->isReadOnly()) return documents.saveDocument(document, KxAp::kQuickSave) == Kstx::eOk;
  if (CVrFrameServices* frame = hostFrameServices())
    frame->messageBox(nullptr, messageText(43627, L"File is write-protected."), MB_OK);
  return false;
}

}  // namespace

void cmdClose() {
  if (isSingleDocument()) {
    complain(messageText(31874, L"\nCommand _CLOSE is not available under SDI mode."));
    return;
  }
  if (KxApDocManager* documents = vrDocumentServices())
    documents->runInApplicationContext(closeCurrentDocument, nullptr);
}

void cmdCloseall() {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  if (isSingleDocument()) {
    complain(messageText(31875, L"\nCommand _CLOSEALL is not available under SDI mode."));
    return;
  }
  if (!viewRefusesApplicationContext()) {
    documents->runInApplicationContext(closeAllDocumentsWorker, nullptr);
    return;
  }
  postDeferredCall(closeAllDocumentsWorker, nullptr);
  cancelCommand(documentViewContext());
}

void cmdCloseothers() {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  if (viewRefusesApplicationContext())
    closeOtherDocuments(*documents);
  else
    documents->runInApplicationContext(closeOtherDocumentsWorker, nullptr);
}

void cmdQuit() {
  KxApDocManager* documents = vrDocumentServices();
  if (viewRefusesApplicationContext()) {
    postDeferredCall(quitWorker, nullptr);
    cancelCommand(currentViewContext());
  } else if (documents) {
    documents->runInApplicationContext(quitWorker, nullptr);
  }
}

void cmdEnd() {
  if (!isScriptOrAppCommandActive()) {
    complain(L"%s", messageText(43628, L"\nDiscontinued command. Use the QUIT command to exit Kestrix."));
    return;
  }
  KxApDocManager* documents = vrDocumentServices();
  KxApDocument* document = documents ? documents->currentDocument() : nullptr;
  if (!document || !document->documentDatabase()) return;
  const SavedDialogSwitch withoutDialogs;
  if (saveBeforeEnd(*documents, document))
    documents->endDocument(document);
  else
    kxedEatCommandThroat();
}
