/*
 * Fills, loads and saves the page of user preferences. Most rows of the table are handled by
 * CSettingsPage; this code adds the unit lists, the right-click value and the source of the help,
 * which the table can't describe. The right-click value lives in shortcutMenu_, which the box, the
 * dialog behind the button and save() share. The unit lists must be filled before their values are
 * shown, since a choice is the place of an entry.
 */
#include "options/pages/user_page.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kxcore/display_settings.h"
#include "kxcore/environment.h"
#include "kxcore/profile_values.h"
#include "kxcore/unit_names.h"
#include "options/pages/field_update_dialog.h"
#include "options/pages/hidden_messages_dialog.h"
#include "options/pages/right_click_dialog.h"

namespace {

// Named are the controls that code outside the table needs too; the rest stand as plain numbers.
constexpr int kMenus = 42203, kRightClick = 42204, kSourceUnit = 42206, kTargetUnit = 42207,
              kFieldUpdate = 42212, kBlockEditor = 42223, kLineweights = 42224, kScales = 42225,
              kHiddenMessages = 42231, kHelpOnline = 42280, kHelpLabel = 42281;
constexpr const wchar_t *kGeneral = L"General", *kEditor = L"Editor Configuration",
                        *kHelpValue = L"KstxHelpOnline";
// Taken when SHORTCUTMENU can't be read, and again whenever the user ticks the box.
constexpr int kUsualMenus = 11;

// clang-format off
constexpr Setting kSettings[] = {
    {.control = 42202, .kind = Setting::Check, .variable = L"DBLCLKEDIT", .unread = 1, .help = {30215, L"双击对象时编辑对象。（DBLCLKEDIT 系统变量）"}},
    {.control = kMenus, .kind = Setting::Check, .help = {30216, L"在绘图区域中使用快捷菜单。（SHORTCUTMENU 系统变量）"}},
    {.control = kSourceUnit, .kind = Setting::Choice, .variable = L"INSUNITSDEFSOURCE", .help = {30221, L"指定源内容没有单位时使用的单位。（INSUNITSDEFSOURCE 系统变量）"}},
    {.control = kTargetUnit, .kind = Setting::Choice, .variable = L"INSUNITSDEFTARGET", .help = {30222, L"指定目标图形没有单位时使用的单位。（INSUNITSDEFTARGET 系统变量）"}},
    {.control = 42211, .kind = Setting::Check, .variable = L"FIELDDISPLAY", .unread = 1, .help = {30225, L"用浅灰色背景显示字段。（FIELDDISPLAY 系统变量）"}},
    {.control = 42214, .kind = Setting::Radio, .variable = L"OSNAPCOORD", .unread = 2, .help = {30218, L"对象捕捉替代键盘输入的坐标。（OSNAPCOORD 系统变量）"}},
    {.control = 42215, .kind = Setting::Other, .help = {30219, L"键盘输入的坐标替代对象捕捉。（OSNAPCOORD 系统变量）"}},
    {.control = 42216, .kind = Setting::Other, .help = {30220, L"键盘输入的坐标替代对象捕捉，脚本除外。（OSNAPCOORD 系统变量）"}},
    {.control = 42219, .kind = Setting::Check, .variable = L"DIMASSOC", .unread = 1, .on = 2, .off = 1, .help = {30223, L"创建关联标注。（DIMASSOC 系统变量）"}},
    {.control = 42209, .kind = Setting::Check, .variable = L"ShowHyperlinkCursor", .section = L"Drawing Window", .unread = 1, .help = {30224, L"光标移到包含超链接的对象上时显示超链接光标和快捷菜单。"}},
    {.control = kHelpOnline, .kind = Setting::Check, .help = {30235, L"从联机来源访问帮助。"}},
    {.control = 42221, .kind = Setting::Check, .variable = L"UndoZoomPanGrouping", .section = kEditor, .unread = 1, .help = {30227, L"将连续的缩放和平移编组为一个放弃步骤。"}},
    {.control = 42222, .kind = Setting::Check, .variable = L"UndoLayerGrouping", .section = kEditor, .unread = 1, .help = {30228, L"将图层特性的更改编组为一个放弃步骤。"}},
    {.control = 42459, .kind = Setting::Check, .variable = L"OLEBOXCHECK", .section = L"Config", .unread = 1},
    {.control = kRightClick, .help = {30217, L"显示“自定义右键单击”对话框。"}},
    {.control = kFieldUpdate, .help = {30226, L"显示“字段更新设置”对话框。"}},
    {.control = kBlockEditor, .help = {30229, L"显示“块编辑器设置”对话框。"}},
    {.control = kLineweights, .help = {30230, L"显示“线宽设置”对话框。"}},
    {.control = kScales, .help = {30231, L"显示“默认比例列表”对话框。"}},
};
// clang-format on

// Whether there is help on the web.
enum class HelpOnline { Offered = 1, Disabled = 2 };
// The result may be neither of the two named values; initHelpTexts hides the controls then.
HelpOnline helpOnline() { return static_cast<HelpOnline>(kxapDisableFeature(0)); }

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPageUserSettings, CSettingsPage)
ON_BN_CLICKED(kRightClick, &COptionsPageUserSettings::OnRightClick)
ON_BN_CLICKED(kFieldUpdate, &COptionsPageUserSettings::OnFieldUpdate)
ON_BN_CLICKED(kBlockEditor, &COptionsPageUserSettings::OnBlockEditor)
ON_BN_CLICKED(kLineweights, &COptionsPageUserSettings::OnLineweights)
ON_BN_CLICKED(kScales, &COptionsPageUserSettings::OnScales)
ON_BN_CLICKED(kHiddenMessages, &COptionsPageUserSettings::OnHiddenMessages)
END_MESSAGE_MAP()

COptionsPageUserSettings::COptionsPageUserSettings() : CSettingsPage(kSettings) {}

void COptionsPageUserSettings::initHelpTexts() {
  CSettingsPage::initHelpTexts();
  // Controls in both lists, such as 42213 and 42220, are given both ways of following.
  letFollow(kWidens, 50, {42206, 42207, 42201, 42205, 42210, 42458, 42213, 42217, 42281, 42208, 42220});
  letFollow(kMovesRight, 50,
            {42213, 42217, 42281, 42208, 42220, 42214, 42215, 42216, 42219, 42280, 42209, 42221, 42222, 42218,
             42223, 42224, 42225});
  constexpr int kUnits = 24;
  for (int unit = 0; unit < kUnits; ++unit) {
    const KxString name = kxedGetUnitsValueString(unit);
    // The place in the list is the number written to the variable, so the entries must go in by
    // rising unit, from 0 to 23, without a gap. Unit 0 gets the words for "not specified" in front
    // of its name.
    const KxString entry = unit ? name : messageText(30194, L"不指定") + L" - " + name.view();
    for (const int list : {kSourceUnit, kTargetUnit}) fillList(list, {entry});
  }
  const HelpOnline help = helpOnline();
  // Three cases: Offered leaves the box usable, Disabled leaves it visible but grey, and any other
  // value hides the box together with its label.
  if (help == HelpOnline::Disabled) enable(kHelpOnline, false);
  if (help == HelpOnline::Disabled || help == HelpOnline::Offered) return;
  for (const int control : {kHelpOnline, kHelpLabel}) GetDlgItem(control)->ShowWindow(SW_HIDE);
}

void COptionsPageUserSettings::loadSettings() {
  CSettingsPage::loadSettings();
  // The whole number is kept because the box can show no more than zero or not zero: a stored 2
  // ticks it and is still 2 when saved, unless the user changes it.
  shortcutMenu_ = integerVariable(L"SHORTCUTMENU").value_or(kUsualMenus);
  shown(kMenus) = shortcutMenu_ != 0;
  enable(kRightClick, shortcutMenu_ != 0);
  loadHelpSource();
}

void COptionsPageUserSettings::loadHelpSource() {
  // Otherwise the box keeps the 0 it got from the table's unread value.
  if (helpOnline() != HelpOnline::Offered) return;
  int isOnline = 1;
  // A profile without the value gets it at once, as 1, so merely loading the page can write to the
  // profile.
  if (!hostProfileValues()->readInt(kGeneral, kHelpValue, isOnline))
    hostProfileValues()->writeInt(kGeneral, kHelpValue, isOnline);
  shown(kHelpOnline) = isOnline != 0;
}

// The rows for the menus and the online help name no variable, so the base class would pass over
// them. The menus write shortcutMenu_ and not the state of the box. Where online help isn't
// offered, 0 is written whatever the box shows.
void COptionsPageUserSettings::save(const Setting& setting) {
  if (setting.control == kMenus)
    setIntegerVariable(L"SHORTCUTMENU", shortcutMenu_);
  else if (setting.control == kHelpOnline)
    hostProfileValues()->writeInt(kGeneral, kHelpValue,
                                  helpOnline() == HelpOnline::Offered && isOn(kHelpOnline));
  else
    CSettingsPage::save(setting);
}

void COptionsPageUserSettings::onChanged(int control) {
  // The button itself is asked, since shown() still has the value from before the click. Clearing
  // and ticking the box again gives 11, even if the right-click dialog had set another value.
  if (control == kMenus) setShortcutMenu(IsDlgButtonChecked(kMenus) ? kUsualMenus : 0);
}

void COptionsPageUserSettings::setShortcutMenu(int value) {
  shortcutMenu_ = value;
  enable(kRightClick, value != 0);
}

BOOL COptionsPageUserSettings::OnRightClick() {
  CRClickDialog dialog(shortcutMenu_);
  if (dialog.DoModal() == IDOK) {
    setShortcutMenu(dialog.shortcutMenu());
    // CheckDlgButton sends no click, so onChanged doesn't run and the value just set stays. The
    // opposite case needs no line, as the button can be pressed only while the value isn't 0.
    if (!shortcutMenu_) CheckDlgButton(kMenus, BST_UNCHECKED);
  }
  setModified();
  return TRUE;
}

BOOL COptionsPageUserSettings::OnFieldUpdate() {
  // Leaves the page's modified mark as it is, unlike the handlers of the block editor, the
  // lineweights and the scales.
  CFieldUpdateDialog().DoModal();
  return TRUE;
}

BOOL COptionsPageUserSettings::OnBlockEditor() {
  kxedBeditSettingsDialog();
  setModified();
  return TRUE;
}

BOOL COptionsPageUserSettings::OnLineweights() {
  kxedLWeightDialog();
  setModified();
  return TRUE;
}

BOOL COptionsPageUserSettings::OnScales() {
  // The function may be null; then no dialog opens.
  if (const KxScaleListDialog show = getScaleListEditDialogFun()) show();
  setModified();
  return TRUE;
}

BOOL COptionsPageUserSettings::OnHiddenMessages() {
  CHideMsg().DoModal();
  return TRUE;
}
