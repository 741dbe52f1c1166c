/*
 * Helps commands that load and unload customisation files: it chooses between dialog and command
 * line, finds a file by name or through a dialog, and tells the user how it went. An optional
 * without a value means that there is no file, whether the search failed or the user cancelled.
 */
#include "utility/customisation/customisation_files.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/menu_groups.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxcore/profile_values.h"
#include "win/dialog.h"

namespace {

// In the order in which a name without an extension is tried.
constexpr const wchar_t* kExtensions[] = {L".cuix", L".cui", L".mnu", L".mns"};

std::optional<KxString> find(const KxString& name) {
  wchar_t path[260];
  return findFileBuf260(name, path) == RTNORM ? std::optional(KxString(path)) : std::nullopt;
}

CNavFilter filter(const wchar_t* patterns, unsigned text, const wchar_t* defaultText) {
  CNavFilter filter(patterns);
  filter.SetDescription(messageText(text, defaultText));
  return filter;
}

}  // namespace

// Any one of the three conditions is enough. Without a drawing view the other two decide.
bool useCommandLineForm() {
  const CVrInputCenter* view = drawingViewOf(currentViewContext());
  return (view && view->prefersCommandLine()) || integerVariable(L"FILEDIA") == 0 ||
         isScriptOrAppCommandActive();
}

std::optional<KxString> resolveCustomizationFile(const KxString& name) {
  if (name == L"." || name == L"..") return std::nullopt;
  // A name with an extension is searched for as given. For "menu" the search goes menu.cuix,
  // menu.cui, menu.mnu, menu.mns, and the first one found wins.
  if (!kxutPathFindExtension(name).isEmpty()) return find(name);
  for (const wchar_t* extension : kExtensions)
    if (auto found = find(name + extension)) return found;
  return std::nullopt;
}

KxString mainCustomizationFile() {
  KxString file;
  // Without a profile the name stays empty.
  if (const CVrProfileValues* profile = hostProfileValues())
    profile->readString(L"General Configuration", L"MenuFile", file);
  return file;
}

std::optional<KxString> browseCustomizationFile() {
  CNavDataArray chosen;
  const CNavFilterArray filters{
      filter(L"*.cuix", 33200, L"自定义文件"), filter(L"*.cui", 33201, L"传统项自定义文件"),
      filter(L"*.mns;*.mnu", 33202, L"传统项菜单文件"), filter(L"*.*", 33203, L"所有文件")};
  const KxString name = messageText(33204, L"选择自定义文件");
  CKxUiNavDialog dialog(chosen, filters);
  dialog.SetDialogName(name);
  dialog.SetDialogCaption(name);
  dialog.SetAcceptAnyFileExtension(true);
  dialog.SetDefaultExtension(L"*.cuix");
  dialog.SetMultipleSelection(false);
  dialog.SetPreviewHidden(true);
  dialog.SetReadOnlyHidden(true);
  dialog.SetConfirmReplace(true);
  // Starts the dialog in the main file's folder with its name filled in; when that file isn't
  // known, neither is set.
  if (const KxString main = mainCustomizationFile(); !main.isEmpty()) {
    KxString folder, file;
    kxutSplitPath(main, folder, file);
    dialog.SetDefaultInitialFolder(folder);
    dialog.SetInitialFileName(file);
  }
  if (dialog.DoModal() != IDOK || chosen.isEmpty()) return std::nullopt;
  return chosen[0].GetText();
}

void reportLoaded(const KxString& group) {
  kxutPrintf(messageText(32112, L"加载自定义文件成功。 自定义组: %s\n"), group);
}

void unloadGroup(const KxString& group) {
  kxedUnloadMenuGroup(group);
  // Success is judged by whether the group is still loaded, not by a result of the unload call.
  if (kxedIsMenuGroupLoaded(group))
    complain(messageText(35126, L"无法卸载自定义组: %s\n"), group);
  else
    kxutPrintf(messageText(32113, L"已成功地卸载自定义文件。 自定义组: %s\n"), group);
}
