/*
 * Runs, restarts, resumes and delays command scripts. SCRIPT gets a file name from a dialog or
 * from the command line, looks for the file and hands it to the script runner of the default view.
 * The other commands act on that same runner. Where a dialog is allowed, a missing file is
 * reported by an alert, otherwise on the command line.
 */
#include "session/scripts.h"

#include <algorithm>

#include "access/complain.h"
#include "access/current_document.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxcore/files.h"
#include "kxcore/frame_services.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/script_runner.h"
#include "kxcore/system.h"
#include "strings/characters.h"
#include "win/time.h"

namespace {

constexpr const wchar_t* kExtension = L".scr";
constexpr const wchar_t* kPattern = L"*.scr";

// Whether SCRIPT offers the file dialog.
bool useScriptFileDialog() {
  const auto* services = KxDbHostAppServices::cast(kxdbHostApplicationServices());
  CVrDocContext* context = documentViewContext();
  // The request for the command line holds once: it is cleared as it is read.
  if (context && context->forceCommandLine()) {
    context->setForceCommandLine(false);
    return false;
  }
  return services && services->hostDialogSwitch() && !isScriptOrAppCommandActive();
}

// Beside the drawing, or for one that was never saved in the user's own folder.
KxString defaultScriptName() {
  KxApDocument* document = currentDocument();
  KxString name = document ? document->documentName() : L"";
  KxString folder;
  // A name that exists on disk keeps its folder. Otherwise the user's folder is put in front, with
  // a copy of the name as input because name also receives the result. A saved "plan.dwg" gives
  // "plan.scr" beside it.
  if (!kxutPathExists(name) && kxutGetUserDocumentDir(folder)) kxutCombinePath(folder, KxString(name), name);
  kxutPathRenameExtension(name, kExtension);
  return name;
}

bool chooseScriptFile(const KxString& initialName, KxString& name) {
  CNavFilterArray filters{CNavFilter(kPattern)};
  filters.first().SetDescription(messageText(33723, L"脚本"));
  CNavDataArray chosen;
  CKxUiNavDialog dialog(chosen, filters);
  dialog.SetDialogName(L"ScriptDialog");
  dialog.SetDialogCaption(messageText(33724, L"选择脚本文件"));
  dialog.SetAcceptAnyFileExtension(false);
  dialog.SetDefaultExtension(kPattern);
  dialog.SetMultipleSelection(false);
  dialog.SetPreviewHidden(true);
  dialog.SetReadOnlyHidden(true);
  dialog.SetConfirmReplace(true);
  dialog.SetInitialFileName(initialName);
  KxString folder;
  if (GetCurntWorkingDirectory(folder)) dialog.SetDefaultInitialFolder(folder);
  // The caller's name is changed only when the dialog was confirmed.
  if (dialog.DoModal() != 1) return false;
  name = chosen.first().GetText();
  return true;
}

bool prefersCommandLine() {
  CVrDocContext* context = currentViewContext();
  CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  // A missing context or view counts as no preference.
  return view && view->prefersCommandLine();
}

bool getScriptFileName(bool dialogAllowed, KxString& name) {
  const KxString defaultName = defaultScriptName();
  // A preference for the command line overrules a dialog that would be allowed.
  if (dialogAllowed && !prefersCommandLine()) return chooseScriptFile(defaultName, name);
  KxString question;
  question.format(messageText(33722, L"输入脚本文件名 <%s>: "), defaultName);
  wchar_t typed[260];
  if (getStringBuf260(1, question, typed) != RTNORM) return false;
  // A tilde asks for the dialog even where it was not offered.
  if (text::equalNoCase(typed, L"~")) return chooseScriptFile(defaultName, name);
  // Enter alone takes the default. Blanks and quotes are cut from both ends, so a quoted path can
  // be typed.
  name = text::trim(*typed ? typed : defaultName.view(), L" \"");
  // The extension is added, not exchanged: "plan" becomes "plan.scr" and "plan.txt" becomes
  // "plan.txt.scr", while "PLAN.SCR" stays because case is ignored.
  if (kxutPathFindExtension(name).compareNoCase(kExtension) != 0) name += kExtension;
  return true;
}

}  // namespace

void cmdScript() {
  KxString name;
  if (!getScriptFileName(useScriptFileDialog(), name)) return;
  KxString found;
  // If the search finds nothing, the name is still tried as it was given.
  if (kxedFindFile(name, found) == RTNORM) name = found;
  if (kxutPathExists(name)) {
    if (CVrScriptRunner* runner = defaultViewChild()) runner->runScript(name);
    return;
  }
  KxString complaint;
  complaint.format(messageText(33725, L"\"%s\": 未找到文件。"), name);
  if (useScriptFileDialog())
    kxedAlert(complaint);
  else
    complain(L"%s", complaint);
}

void cmdRscript() {
  CVrScriptRunner* runner = defaultViewChild();
  // A missing runner and a script that cannot be restarted get the same message.
  if (!runner || !runner->restartScript()) complain(messageText(33726, L"*无效*\n"));
}

void cmdResume() {
  if (CVrScriptRunner* runner = defaultViewChild()) runner->resumeScript();
}

void cmdDelay() {
  constexpr int kSlice = 10;
  int milliseconds = 0;
  // Negative numbers are refused at the prompt, so the count of slices below starts from 0 or
  // more.
  kxedInitGet(RSG_NONEG, nullptr);
  if (kxedGetIntInRange(messageText(33727, L"输入延迟时间 (毫秒): "), 0, 32767, milliseconds) != RTNORM)
    return;
  // The frame is brought up to date first, because the sleeping loop holds up this thread.
  if (CVrFrameServices* frame = CVrSystem::instance()->vrFrameServices()) {
    frame->refreshFrame();
    frame->updateFrame();
  }
  // The wait is cut into slices so that a break is noticed soon. 250 ms make 25 slices; anything
  // under 10, even 0, still waits one. A break pauses the script, but the countdown goes on. The
  // runner is fetched anew for each slice.
  for (int left = std::max(milliseconds / kSlice, 1); left > 0; --left) {
    CVrScriptRunner* runner = defaultViewChild();
    if (kxedUsrBrk() && runner) runner->pauseScript();
    Sleep(kSlice);
  }
}
