/*
 * Turns clicks on a list of profiles into immediate calls on the profile manager. The list box
 * holds the selection: handlers ask selected() for a name, compare it with the current profile
 * where that one must stay untouched, ask before replacing another, and then call the manager.
 * After a success the list or the other pages are brought up to date; after a refusal
 * tellFailure() names the profile and reloads the list. Profile names are compared without regard
 * to case.
 */
#include "options/pages/profile_page.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/open_file.h"
#include "afx/data_exchange.h"
#include "kstx/message_box.h"
#include "kxcore/profile_manager.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "options/options_dialog.h"
#include "options/pages/profile_description.h"
#include "options/pages/profile_dialog.h"
#include "options/pages/profile_file_choice.h"

namespace {

constexpr int kList = 42352, kDescription = 42353, kMakeCurrent = 42354, kAdd = 42355, kModify = 42356,
              kDelete = 42357, kExport = 42358, kImport = 42359, kReset = 42360;

constexpr ControlTip kTips[] = {
    {kList, 30405, L"显示可用配置的列表。要设置当前配置，请选择配置并选择“置为当前”。"},
    {kMakeCurrent, 30406, L"使选定的配置成为当前配置。"},
    {kAdd, 30407, L"显示“添加配置”对话框，用其他名称保存选定配置。"},
    {kModify, 30408,
     L"显示“修改配置”对话框，修改选定配置的名称和说明。要重命名一个配置但又希望保留其当前设置时，请使用“重命"
     L"名”。"},
    {kDelete, 30409, L"删除选定的配置（除非它是当前配置）。"},
    {kExport, 30410,
     L"将配置文件输出为扩展名为 arg "
     L"的文件，以便可以与其他用户共享该文件。可以在同一计算机或其他计算机上输入该文件。"},
    {kImport, 30411, L"输入使用“输出”选项创建的配置文件（文件扩展名为 .arg）。"},
    {kReset, 30412, L"将选定配置中的值重置为系统默认设置。"}};

CVrProfileManager& profiles() { return *CVrSystem::instance()->vrProfileManager(); }
CVrUiManager& userInterface() { return *CVrSystem::instance()->vrUiManager(); }

KxString currentName() { return hostAppInfo()->currentProfileName(); }
// "Draft" and "DRAFT" count as one profile here; the guards against overwriting or deleting the
// profile in use rest on this.
bool isCurrent(const KxString& name) { return name.compareNoCase(currentName().view()) == 0; }

// Returns TRUE in any case, so a handler can report something and leave in a single return
// statement.
BOOL tell(const KxString& text, UINT style = MB_OK) {
  KxUiMessageBox(text, nullptr, style);
  return TRUE;
}

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPageProfile, COptionsPageBase)
ON_LBN_SELCHANGE(kList, &COptionsPageProfile::showDescription)
ON_LBN_DBLCLK(kList, &COptionsPageProfile::makeCurrent)
ON_BN_CLICKED(kMakeCurrent, &COptionsPageProfile::makeCurrent)
ON_BN_CLICKED(kAdd, &COptionsPageProfile::addProfile)
ON_BN_CLICKED(kModify, &COptionsPageProfile::modifyProfile)
ON_BN_CLICKED(kDelete, &COptionsPageProfile::deleteProfile)
ON_BN_CLICKED(kExport, &COptionsPageProfile::exportProfile)
ON_BN_CLICKED(kImport, &COptionsPageProfile::importProfile)
ON_BN_CLICKED(kReset, &COptionsPageProfile::resetProfile)
END_MESSAGE_MAP()

void COptionsPageProfile::DoDataExchange(CDataExchange* exchange) {
  COptionsPageBase::DoDataExchange(exchange);
  // Ties list_ to its list box during the exchange; the calls on list_ below need that window.
  DDX_Control(exchange, kList, list_);
}

void COptionsPageProfile::initHelpTexts() {
  letFollow(kWidens, 100, {kList});
  // The list takes up the growth in height, so the description has to move down by the same share
  // to stay clear of it.
  letFollow(kHeightens, 100, {kList});
  letFollow(kWidens, 100, {kDescription});
  letFollow(kMovesDown, 100, {kDescription});
  letFollow(kMovesRight, 100, {kMakeCurrent, kModify, kDelete, kImport, kExport, kAdd, kReset});
  explainControls(kTips);
}

// --- the list

void COptionsPageProfile::loadSettings() {
  // The list is also reloaded after changes, and without this the names would then appear twice.
  list_.ResetContent();
  KxArray<KxString> names;
  profiles().profiles(names);
  for (const KxString& name : names) list_.AddString(name);
  // A reload puts the selection back on the current profile; a caller that wants another one must
  // select it afterwards, as reloadAndSelect() does.
  select(currentName());
}

KxString COptionsPageProfile::selected() const {
  // Without a selection the index is -1, the text is not fetched and the name stays empty.
  const int at = list_.GetCurSel();
  CString name;
  if (at >= 0) list_.GetText(at, name);
  return static_cast<const wchar_t*>(name);
}

void COptionsPageProfile::select(const KxString& name) {
  // Searches the whole list, ignoring case. A name that isn't found gives -1, which clears the
  // selection.
  list_.SetCurSel(list_.FindStringExact(-1, name));
  // A list box sends no LBN_SELCHANGE when code sets the selection, so the description is
  // refreshed by hand.
  showDescription();
}

void COptionsPageProfile::reloadAndSelect(const KxString& name) {
  loadSettings();
  select(name);
}

BOOL COptionsPageProfile::showDescription() {
  const KxString name = selected();
  if (!name.isEmpty()) SetDlgItemText(kDescription, profileDescription(name));
  return TRUE;
}

bool COptionsPageProfile::mayReplace(const KxString& name) {
  // The list stands in for the manager's profiles here, so it has to be up to date when this is
  // asked.
  if (list_.FindStringExact(-1, name) < 0) return true;
  return KxUiMessageBox(KxString().format(messageText(30415, L"%s已经存在。\n是否覆盖？"), name), nullptr,
                        MB_YESNO | MB_ICONEXCLAMATION) == IDYES;
}

BOOL COptionsPageProfile::tellFailure(const KxString& name) {
  // The list is read again because it may no longer match what the manager holds; the selection
  // thereby returns to the current profile.
  tell(KxString().format(messageText(35121, L"操作未完成: %s"), name), MB_ICONEXCLAMATION);
  loadSettings();
  return TRUE;
}

// --- what the user does with a profile

BOOL COptionsPageProfile::makeCurrent() {
  userInterface().keepLayoutOf(nullptr);
  const KxString name = selected();
  // With nothing selected no switch is tried, but the pages are still reloaded below.
  if (!name.isEmpty() && !profiles().setCurrentProfile(name)) return tellFailure(name);
  dialog_.reloadPages(true);
  return TRUE;
}

BOOL COptionsPageProfile::addProfile() {
  CProfileInfoDialog dialog(messageText(30413, L"添加配置"), L"", L"", false);
  if (dialog.DoModal() != IDOK) return TRUE;
  // Comes before the other checks, so a copy never goes over the profile in use, not even with
  // consent.
  if (isCurrent(dialog.name())) return tell(messageText(30414, L"不能将配置复制到当前使用的配置。"));
  const KxString source = selected();
  // Entering the source's own name means no copy but an edit: with "A" selected, "a" goes to
  // rename(), which treats it as a kept name.
  if (dialog.name().compareNoCase(source.view()) == 0) {
    rename(dialog.name(), source, dialog.description());
    return TRUE;
  }
  if (!mayReplace(dialog.name()) || source.isEmpty()) return TRUE;
  if (!profiles().copyProfile(dialog.name(), source, dialog.description())) return tellFailure(dialog.name());
  // The selection stays on the source and does not move to the new copy.
  reloadAndSelect(source);
  return TRUE;
}

// A profile that keeps its name only gets another description.
void COptionsPageProfile::rename(const KxString& name, const KxString& oldName, const KxString& description) {
  const bool keepsName = name.compareNoCase(oldName.view()) == 0;
  // When neither the name nor the description differs, case aside, the manager isn't called.
  if (keepsName && description.compareNoCase(profileDescription(oldName).view()) == 0) return;
  if (!profiles().renameProfile(name, oldName, description)) {
    tellFailure(oldName);
    return;
  }
  reloadAndSelect(name);
  // The renamed profile may be the current one, whose name the dialog shows.
  dialog_.showProfileName();
}

BOOL COptionsPageProfile::modifyProfile() {
  const KxString name = selected();
  if (name.isEmpty()) {
    dialog_.showProfileName();
    return TRUE;
  }
  CProfileInfoDialog dialog(messageText(30416, L"修改配置"), name, profileDescription(name), false);
  if (dialog.DoModal() != IDOK) return TRUE;
  // These checks apply to a new name only. A kept name is in the list already and may be the
  // current one, so they would get in the way of editing just a description.
  if (dialog.name().compareNoCase(name.view()) != 0) {
    if (isCurrent(dialog.name())) return tell(messageText(30417, L"不能把配置名改为正在使用的名称。"));
    if (!mayReplace(dialog.name())) return TRUE;
  }
  rename(dialog.name(), name, dialog.description());
  return TRUE;
}

BOOL COptionsPageProfile::deleteProfile() {
  const KxString name = selected();
  if (name.isEmpty()) return TRUE;
  if (isCurrent(name)) return tell(messageText(30419, L"不能删除正在使用的配置。"), MB_ICONEXCLAMATION);
  // MB_DEFBUTTON2 makes No the default, so a hasty Enter deletes nothing.
  if (KxUiMessageBox(messageText(30420, L"是否确实要删除此配置？"), nullptr,
                     MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) != IDYES)
    return TRUE;
  if (!profiles().deleteProfile(name)) return tellFailure(name);
  // The index is taken before the deletion, since the list box loses its selection with the
  // deleted entry.
  const int at = list_.GetCurSel();
  list_.DeleteString(at);
  // Selects the entry above: deleting entry 3 selects 2. Deleting entry 0 selects 0 again, which
  // is now the one that followed.
  list_.SetCurSel(std::max(at - 1, 0));
  return showDescription();
}

BOOL COptionsPageProfile::exportProfile() {
  // Without a selection the current profile is exported.
  const KxString name = selected().isEmpty() ? currentName() : selected();
  const KxString file = chooseProfileToWrite(messageText(30421, L"输出配置"), name);
  if (file.isEmpty()) return TRUE;
  if (isOpenFile(file)) return refuseOpenFile(), TRUE;
  userInterface().keepLayoutOf(name);
  // Yields TRUE either way; tellFailure() runs only when the export fails.
  return profiles().exportProfile(name, file) || tellFailure(name);
}

BOOL COptionsPageProfile::importProfile() {
  const KxString title = messageText(30422, L"输入配置"), file = chooseProfileToRead(title);
  if (file.isEmpty()) return TRUE;
  CProfileInfoDialog dialog(title, profileNameOf(file), L"", true);
  if (dialog.DoModal() != IDOK) return TRUE;
  const KxString name = dialog.name();
  // The current profile is refused as a target before mayReplace() could offer to overwrite it.
  if (isCurrent(name)) return tell(messageText(30423, L"不能输入到正在使用的配置中。"));
  if (!mayReplace(name)) return TRUE;
  if (!profiles().importProfile(name, file, dialog.description(), profileImportOption != 0))
    return tellFailure(name);
  // Must come before makeCurrent(), which takes its profile from the selection; this is how the
  // imported profile becomes the current one.
  reloadAndSelect(name);
  return makeCurrent();
}

BOOL COptionsPageProfile::resetProfile() {
  const KxString name = selected(), product = hostAppInfo()->productName();
  if (name.isEmpty()) return TRUE;
  // Resetting the current profile also changes the state of the running program, so that case gets
  // its own warning. No is the default in both.
  const bool resets =
      isCurrent(name)
          ? KxUiMessageBox(
                KxString().format(
                    messageText(30425, L"您要重置正在使用的配置，\n这将重置%s的状态。\n是否继续？"), product),
                product, MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) == IDYES
          : KxUiMessageBox(messageText(30426, L"是否确实要重置此配置？"), product,
                           MB_YESNO | MB_ICONERROR | MB_DEFBUTTON2) == IDYES;
  if (!resets) return TRUE;
  if (!profiles().resetProfile(name)) return tellFailure(name);
  dialog_.reloadPages(true);
  return TRUE;
}
