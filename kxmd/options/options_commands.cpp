#include "options/options_commands.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/resource_scope.h"
#include "kxbase/status.h"
#include "kxcore/display_settings.h"
#include "kxcore/documents.h"
#include "kxcore/prompts.h"
#include "kxcore/units.h"
#include "options/options_dialog.h"

namespace {

void refreshCurrentDocument() {
  if (KxApDocument* document = vrDocumentServices()->currentDocument()) kxedRefreshDocumentWindows(document);
}

// A number that is no tab's is the first one's; one below 0 is the tab that was left last.
int tabOf(const wchar_t* typed) {
  constexpr int kCurrentUnits = -1, kTabs = 8;
  if (!*typed) return COptionsDlg::kStoredTab;
  double number = 0;
  if (kxdbDisToF(typed, kCurrentUnits, &number) != RTNORM || !(number < kTabs)) return 0;
  return number <= -1 ? COptionsDlg::kStoredTab : static_cast<int>(number);
}

}  // namespace

void cmdOptions() {
  const ResourceModuleScope resources;
  COptionsDlg dialog;
  dialog.DoModal();
  refreshCurrentDocument();
}

void cmdConfig() { cmdOptions(); }

void cmdOptionsTab() {
  constexpr int kMostCharacters = 511;
  kxedInitGet(0, nullptr);
  KxString typed;
  const int status = kxedGetString(0, messageText(31001, L"\n选项卡索引 <0>: "), typed);
  const bool isUsable = status == RTNORM && typed.length() <= kMostCharacters;
  COptionsDlg dialog(isUsable ? tabOf(typed) : 0);
  dialog.DoModal();
  refreshCurrentDocument();
}
