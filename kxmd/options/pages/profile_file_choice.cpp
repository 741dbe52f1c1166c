/*
 * Asks for a profile file to write or read, and derives names between profiles and files.
 * Cancelling either dialog gives an empty string, which the caller has to check for.
 */
#include "options/pages/profile_file_choice.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "kstx/nav_dialog.h"
#include "kxcore/documents.h"
#include "kxcore/files.h"
#include "win/dialog.h"

namespace {

constexpr const wchar_t *kPattern = L"*.ARG", *kExtension = L".arg";

KxString choose(const KxString& caption, const KxString& proposed, bool writes) {
  CNavFilterArray filters{CNavFilter(kPattern)};
  filters[0].SetDescription(messageText(30427, L"配置文件"));
  CNavDataArray chosen;
  CKxUiNavDialog dialog(chosen, filters);
  dialog.SetDialogCaption(caption);
  dialog.SetInitialFileName(proposed);
  dialog.SetDefaultExtension(kExtension);
  dialog.SetCreatingFile(writes);
  dialog.SetReadOnlyHidden(writes);
  dialog.SetConfirmReplace(true);
  if (KxString folder; GetCurntWorkingDirectory(folder)) dialog.SetDefaultInitialFolder(folder);
  return dialog.DoModal() == IDOK ? chosen.first().GetText() : KxString();
}

}  // namespace

KxString chooseProfileToWrite(const KxString& caption, const KxString& profile) {
  const KxApDocument* document = vrDocumentServices()->currentDocument();
  const KxString name = document ? document->documentName() : L"";
  // Plan.v2.dwg proposes Plan.v2.arg, as only the last dot counts; without a drawing the profile's
  // name is used. The view points into name, which must therefore outlive it.
  const std::wstring_view base = document ? name.view().substr(0, name.view().rfind(L'.')) : profile.view();
  return choose(caption, KxString(base) + kExtension, true);
}

KxString chooseProfileToRead(const KxString& caption) { return choose(caption, L"", false); }

KxString profileNameOf(const KxString& file) {
  std::wstring_view name = file.view();
  // Without a separator the search gives npos, and adding 1 wraps to 0, so a bare name stays
  // whole. C:\Sets\Office.ARG becomes Office.
  name.remove_prefix(name.find_last_of(L"\\/") + 1);
  const std::size_t length = std::wstring_view(kExtension).size();
  if (name.size() >= length && text::equalNoCase(name.substr(name.size() - length), kExtension))
    name.remove_suffix(length);
  return name;
}
