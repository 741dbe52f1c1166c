/*
 * Edits the right-click behavior packed into SHORTCUTMENU, along with the long-click time kept in
 * the profile. The constructor splits the value into one member per group of controls, the data
 * exchange moves these to and from the controls, and shortcutMenu() packs them again. Only the
 * time is stored here; the variable itself is left to whoever opened the dialog.
 */
#include "options/pages/right_click_dialog.h"

#include "access/host_access.h"
#include "afx/data_exchange.h"
#include "dialogs/dialog_exchange.h"
#include "kxcore/profile_values.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42420;
constexpr int kTimeSensitive = 42421, kLongClick = 42423, kDefaultRepeats = 42426, kDefaultMenu = 42427,
              kEditRepeats = 42429, kEditMenu = 42430, kCommandEnter = 42432, kCommandMenu = 42433,
              kCommandOptions = 42460;

constexpr ControlTip kTips[] = {
    {kTimeSensitive, 30201, L"快速单击相当于按 Enter 键，长时间单击显示快捷菜单。（SHORTCUTMENU 系统变量）"},
    {kLongClick, 30202, L"指定长时间单击的毫秒数。"},
    {kDefaultRepeats, 30203, L"没有选定对象时，右键单击重复上一个命令。（SHORTCUTMENU 系统变量）"},
    {kDefaultMenu, 30204, L"没有选定对象时，右键单击显示快捷菜单。（SHORTCUTMENU 系统变量）"},
    {kEditRepeats, 30205, L"选定对象时，右键单击重复上一个命令。（SHORTCUTMENU 系统变量）"},
    {kEditMenu, 30206, L"选定对象时，右键单击显示快捷菜单。（SHORTCUTMENU 系统变量）"},
    {kCommandEnter, 30207, L"命令正在进行时，右键单击相当于按 Enter 键。（SHORTCUTMENU 系统变量）"},
    {kCommandMenu, 30208, L"命令正在进行时，右键单击显示快捷菜单。（SHORTCUTMENU 系统变量）"},
    {kCommandOptions, 30209, L"仅当命令提供选项时，右键单击显示快捷菜单。（SHORTCUTMENU 系统变量）"}};

// The bits of SHORTCUTMENU.
constexpr int kInDefault = 1, kInEdit = 2, kInCommand = 4, kWithOptions = 8, kAfterLongClick = 16;

constexpr const wchar_t *kSection = L"Editor Configuration", *kTime = L"RClickContextMenuTime";

}  // namespace

BEGIN_MESSAGE_MAP(CRClickDialog, Explained<CKxUiDialog>)
ON_BN_CLICKED(kTimeSensitive, &CRClickDialog::OnTimeSensitive)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CRClickDialog::CRClickDialog(int shortcutMenu)
    : Explained<CKxUiDialog>(kTemplate),
      defaultMode_((shortcutMenu & kInDefault) != 0),
      editMode_((shortcutMenu & kInEdit) != 0),
      commandMode_(shortcutMenu & kInCommand     ? 1
                   : shortcutMenu & kWithOptions ? 2
                                                 : 0),
      isTimeSensitive_(shortcutMenu >= kAfterLongClick) {}

// Reverses the constructor: 11 is split into default 1, edit 1 and command 2, and gives 1 + 2 + 8
// = 11 again. The command modes exclude each other and 4 takes precedence, so 12 comes back as 4.
int CRClickDialog::shortcutMenu() const {
  return defaultMode_ * kInDefault + editMode_ * kInEdit + (commandMode_ == 1 ? kInCommand : 0) +
         (commandMode_ == 2 ? kWithOptions : 0) + (isTimeSensitive_ ? kAfterLongClick : 0);
}

void CRClickDialog::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Check(exchange, kTimeSensitive, isTimeSensitive_);
  // A radio group is exchanged as the index of its chosen button, counted from the first. The
  // members rely on that order: 0 repeats or enters, 1 shows the menu, and 2, for commands only,
  // shows it with options.
  DDX_Radio(exchange, kDefaultRepeats, defaultMode_);
  DDX_Radio(exchange, kEditRepeats, editMode_);
  DDX_Radio(exchange, kCommandEnter, commandMode_);
  ddxIntInRange(*exchange, kLongClick, longClick_, 100, 10000, false);
}

BOOL CRClickDialog::OnInitDialog() {
  CVrProfileValues* profile = hostProfileValues();
  // Has to precede the base call, which fills the controls from the members. If no time is stored
  // yet, the default of 250 is written.
  if (!profile->readInt(kSection, kTime, longClick_)) profile->writeInt(kSection, kTime, longClick_);
  CKxUiDialog::OnInitDialog();
  explainControls(kTips);
  enableControls();
  return TRUE;
}

BOOL CRClickDialog::OnTimeSensitive() {
  enableControls();
  return TRUE;
}

// A short click is the Enter key then.
void CRClickDialog::enableControls() {
  const bool isTimeSensitive = IsDlgButtonChecked(kTimeSensitive) != 0;
  GetDlgItem(kLongClick)->EnableWindow(isTimeSensitive);
  // The two edit-mode buttons are left out, so they stay usable with a time-sensitive click.
  for (const int mode : {kDefaultRepeats, kDefaultMenu, kCommandEnter, kCommandMenu, kCommandOptions})
    GetDlgItem(mode)->EnableWindow(!isTimeSensitive);
}

void CRClickDialog::OnOK() {
  // When the exchange rejects an entry, the dialog stays open and nothing is written.
  if (!UpdateData(TRUE)) return;
  hostProfileValues()->writeInt(kSection, kTime, longClick_);
  EndDialog(IDOK);
}
