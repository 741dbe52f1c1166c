#include "kxcore/file_dialog.h"

#include "kstx/nav_dialog.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"

int kxedGetFileNavDialog(const wchar_t* title, const wchar_t* proposed, const wchar_t* extensions,
                         const wchar_t* dialogName, int flags, KxResBuf** result) {
  KxString patterns;
  for (const KxString& extension : kxutSplitString(extensions, L';'))
    patterns += (patterns.isEmpty() ? L"*." : L";*.") + std::wstring(extension.view());
  const CNavFilterArray filters{CNavFilter(patterns)};
  CNavDataArray chosen;
  CKxUiNavDialog dialog(chosen, filters);
  dialog.SetDialogCaption(title);
  dialog.SetDialogName(dialogName);
  dialog.SetInitialFileName(proposed);
  dialog.SetDefaultExtension(patterns);
  dialog.SetCreatingFile(flags & kFileToCreate);
  dialog.SetReadOnlyHidden(true);
  dialog.SetChoosingFolder(flags & kFolderToChoose);
  if (dialog.DoModal() != 1) return RTCAN;
  *result = kxutNewRb(RTSTR);
  (*result)->text = kxutNewString(chosen.first().GetText());
  return RTNORM;
}

int kxedGetFileD(const wchar_t* title, const wchar_t* proposed, const wchar_t* extensions, int flags,
                 KxResBuf** result) {
  return kxedGetFileNavDialog(title, proposed, extensions, L"", flags, result);
}
