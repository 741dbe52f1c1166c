/*
 * Replaces the only open drawing by another one. The command first refuses if several documents
 * are open, then settles what becomes of unsaved changes, then lets the user choose a file. The
 * new drawing is opened before the old one is closed, so a failed or cancelled opening leaves the
 * old one in place. Two host switches are held off during all this and come back on every way out.
 */
#include "access/complain.h"
#include "access/extras.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/script_runner.h"
#include "kxdb/database.h"
#include "session/dialog_switch.h"
#include "session/documents.h"
#include "strings/characters.h"
#include "win/dialog.h"

namespace {

constexpr int kChooseForFileopen = 2;

// Holds both host switches off for the life of the object. The second one is read in the
// initializer list, before the body sets it to 0. On the way out the destructor body restores it
// first, and the dialog switch follows when its member is destroyed.
class SavedHostSwitches {
 public:
  SavedHostSwitches() : second_(services() ? services()->hostSecondSwitch() : short{0}) { setSecond(0); }
  ~SavedHostSwitches() { restore(); }
  SavedHostSwitches(const SavedHostSwitches&) = delete;
  SavedHostSwitches& operator=(const SavedHostSwitches&) = delete;

 private:
  static KxDbHostAppServices* services() { return KxDbHostAppServices::cast(kxdbHostApplicationServices()); }
  static void setSecond(short value) {
    if (services()) services()->setHostSecondSwitch(value);
  }
  void restore() { setSecond(second_); }

  const SavedDialogSwitch dialogs_;
  const short second_;
};

int saveChanges(KxApDocument* document) {
  // Any failed save is turned into a cancellation, so callers need to tell only consent from
  // refusal.
  return vrDocumentServices()->saveDocument(document, KxAp::kQuickSave) == Kstx::eOk ? Kstx::eOk
                                                                                     : Kstx::eUserCancelled;
}

int saveUnlessProtected(KxApDocument* document) {
  // A read-only drawing cannot be saved in place, so the user is told and the drawing stays open.
  if (!document->isReadOnly()) return saveChanges(document);
  if (CVrFrameServices* frame = hostFrameServices())
    frame->messageBox(nullptr, messageText(43627, L"File is write-protected."), MB_OK);
  return Kstx::eUserCancelled;
}

// Both answer 0 when the document may be closed.
int confirmDiscardChanges(KxApDocument* document) {
  if (!document) return Kstx::eNoDocument;
  // Runs until there is a usable answer. "Yes" discards the changes; "No" or Enter, the default,
  // keeps them by saving first; cancelling refuses. Other text is met with a reminder, and pending
  // input is dropped before the question is put again.
  for (;;) {
    wchar_t answer[256];
    kxedInitGet(RSG_OTHER, keywordText(10001, L"Yes No _Yes No"));
    const int status =
        getKwordBuf256(messageText(43625, L"Really want to discard all changes to drawing? <N> "), answer);
    if (status != RTNORM && status != RTNONE) return Kstx::eUserCancelled;
    if (text::equalNoCase(answer, L"Yes")) return Kstx::eOk;
    if (status == RTNONE || text::equalNoCase(answer, L"No")) return saveUnlessProtected(document);
    kxutPrintf(messageText(43626, L"Please answer yes or no. \n"));
    kxedEatCommandThroat();
  }
}

int confirmSaveChanges(KxApDocument* document) {
  if (!document) return Kstx::eNoDocument;
  KxString question;
  question.format(messageText(43624, L"Save changes to %s? "), document->documentName());
  CVrFrameServices* frame = hostFrameServices();
  // Without a frame the button is 0, which counts as a cancellation, so changes are not lost
  // unasked.
  const int button = frame ? frame->messageBox(nullptr, question, MB_YESNOCANCEL | MB_ICONQUESTION) : 0;
  if (button == IDYES) return saveChanges(document);
  return button == IDNO ? Kstx::eOk : Kstx::eUserCancelled;
}

bool isScriptRunning() { return defaultViewChild()->activeScript() != nullptr; }

void closeReplaced(KxApDocManager& documents, KxApDocument* document) {
  // There may have been no drawing to replace.
  if (!document) return;
  documents.beforeDocumentClose(document, false);
  documents.appContextCloseDocument(document);
}

// The document closes under the script that runs in it.
void closeReplacedInScript(KxApDocManager& documents, KxApDocument* document) {
  // Noted before the close, so that the script is resumed only if it was paused here.
  const bool isRunning = isScriptRunning();
  if (isRunning) defaultViewChild()->pauseScript();
  closeReplaced(documents, document);
  if (isRunning) defaultViewChild()->resumeScript();
}

bool mayReplace(KxApDocument* document) {
  // The tests run from condition to question, and the first that decides ends them. An unchanged
  // drawing, DBMOD 0, may go without asking. A running script gets the command line question,
  // which it can answer, and a user at work gets the message box.
  if (!givesUpReferenceEdit(document)) return false;
  if (document->documentDatabase() && kxdbGetDbmod(document->documentDatabase()) == 0) return true;
  if (givesUpView(document)) return true;
  return (isScriptRunning() ? confirmDiscardChanges(document) : confirmSaveChanges(document)) == 0;
}

}  // namespace

// What a script does after a refusal was meant for the other drawing.
void cmdFileopen() {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  // One document at most can be open, because the command replaces it instead of adding another.
  if (documents->documentCount() > 1) {
    complain(L"%s", messageText(43623, L"\nCannot run FILEOPEN if SDI mode cannot be established."));
    kxedEatCommandThroat();
    return;
  }
  const SavedHostSwitches switches;
  // Kept from before the opening, since the current document may be a different one afterwards.
  KxApDocument* document = documents->currentDocument();
  if (document && !mayReplace(document)) {
    kxedEatCommandThroat();
    return;
  }
  KxArray<KxString> names(0, 8);
  bool readOnly = false;
  CVrFrameServices* frame = hostFrameServices();
  // Giving up here leaves the old drawing open, though its changes may have been saved already.
  if (!frame || frame->chooseDrawingFiles(names, readOnly, kChooseForFileopen, L"") != 0 || names.isEmpty())
    return;
  // On success the old drawing closes with its script paused. If the opening was cancelled, the
  // manager's own open command gets a try, and the old drawing goes only if another one has become
  // current. Any other status changes nothing.
  const int status = documents->openNamedDocument(names[0], 0, readOnly, false);
  if (status == Kstx::eOk)
    closeReplacedInScript(*documents, document);
  else if (status == Kstx::eUserCancelled && documents->openDocument() == Kstx::eOk &&
           documents->currentDocument() != document)
    closeReplaced(*documents, document);
}
