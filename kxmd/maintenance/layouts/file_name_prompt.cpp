/*
 * Asks for one file name and hands it back through path. The navigation dialog is used when the
 * host has dialogs switched on and a command is active outside a script; otherwise the command
 * line asks until a name is valid or the input ends. Both ways start from the same initial name,
 * and typing ~ on the command line changes over to the dialog.
 */
#include "maintenance/layouts/file_name_prompt.h"

#include "access/current_document.h"
#include "access/extras.h"
#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kstx/message_box.h"
#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "kxcore/documents.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"
#include "strings/format.h"
#include "win/dialog.h"

namespace {

// Counts the closing zero of the input buffer, so isValid takes names of at most 259 characters.
constexpr std::size_t kMostCharacters = 260;

KxString initialName(const FileNameRequest& request) {
  if (request.initialFile) return request.initialFile;
  KxApDocument* document = currentDocument();
  return document ? document->documentName() : L"";
}

bool usesDialog() {
  const auto* services = dynamic_cast<KxDbHostAppServices*>(kxdbHostApplicationServices());
  return services && services->hostDialogSwitch() && integerVariable(L"CMDACTIVE") &&
         !isScriptOrAppCommandActive();
}

bool nameFromDialog(const FileNameRequest& request, KxString initial, KxString& path) {
  // The extension has to bring its own dot: .dwg makes the pattern *.dwg.
  const KxString pattern = KxString(L"*") + request.extension;
  CNavFilter filter(pattern);
  filter.SetDescription(request.filterDescription);
  const CNavFilterArray filters{filter};
  CNavDataArray chosen;
  // Compared without regard to case: PLAN.DWG stays as it is, while plan.v2 becomes plan.v2.dwg.
  if (kxutPathFindExtension(initial).compareNoCase(request.extension) != 0) initial += request.extension;
  CKxUiNavDialog dialog(chosen, filters);
  dialog.SetDialogName(request.dialogName);
  dialog.SetCreatingFile(request.creatingFile);
  dialog.SetAcceptAnyFileExtension(false);
  dialog.SetDefaultExtension(pattern);
  dialog.SetDialogCaption(request.caption ? request.caption : request.prompt);
  dialog.SetPreviewHidden(true);
  dialog.SetInitialFileName(initial);
  if (dialog.DoModal() != IDOK || chosen.isEmpty()) return false;
  path = chosen[0].GetText();
  return true;
}

bool isValid(const KxString& name) {
  // Colons and slashes pass, because a whole path may be typed.
  return name.view().size() < kMostCharacters &&
         name.view().find_first_of(L"*?\"<>|") == std::wstring_view::npos;
}

}  // namespace

bool promptForFileName(const FileNameRequest& request, KxString& path) {
  const KxString initial = initialName(request);
  if (usesDialog()) return nameFromDialog(request, initial, path);
  const std::wstring prompt =
      text::format(L"%s <%s>: ", request.prompt ? request.prompt : L"Input file name ", initial);
  for (;;) {
    wchar_t typed[kMostCharacters] = L"";
    const int status = getStringBuf260(1, prompt.c_str(), typed);
    if (status != RTNORM) return false;
    // An empty answer takes the name shown between the angle brackets.
    KxString name = *typed ? KxString(typed) : initial;
    if (name == L"~") return nameFromDialog(request, initial, path);
    if (kxutPathFindExtension(name).compareNoCase(request.extension) != 0) name += request.extension;
    if (isValid(name)) {
      path = request.creatingFile ? newFilePath(name) : name;
      // A refusal to replace the file ends the prompt with false instead of asking again, and path
      // has been set by then. Names of files to be read return without a look at the disk.
      return !request.creatingFile || !kxutPathExists(path) || mayReplaceFile(path);
    }
    KxUiMessageBox((name + L"\n") + messageText(43006, L"Invalid file name.").view(), nullptr, 0);
  }
}
