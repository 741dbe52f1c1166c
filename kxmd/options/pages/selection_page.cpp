/*
 * Runs the page of selection and grip options, mostly from a table that ties controls to system
 * variables, bits and limits and is handled by CSettingsPage. What the table can't express is done
 * here: PICKAUTO and GROUPDISPLAYMODE, each spread over several check boxes, the on/off switch for
 * GRIPS, and five color lists. Loading fills the shown values and then the previews, onChanged()
 * keeps dependent controls and previews in step, and save() joins the check boxes into one value
 * again.
 */
#include "options/pages/selection_page.h"

#include <cstdlib>

#include "access/local_message.h"
#include "access/variables.h"
#include "afx/data_exchange.h"
#include "kxgi/selection_style.h"
#include "options/pages/chosen_color.h"
#include "options/pages/effect_dialog.h"

namespace {

constexpr int kPickboxSize = 42302, kEffects = 42305, kImplied = 42309, kGripSize = 42314, kGripColor = 42316,
              kHotColor = 42318, kHoverColor = 42320, kGrips = 42321, kPickbox = 42330, kGrip = 42331,
              kContourColor = 42337, kGroupGrip = 42338, kGroupBox = 42339, kLasso = 42340,
              kSelectionColor = 42342, kWindow = 42345;
// Not a palette index, so GetRGBColor() and loadColors() both treat it apart from the other
// colors.
constexpr int kDefaultColor = -1;

// clang-format off
constexpr Setting kSettings[] = {
    {.control = 42303, .kind = Setting::Check, .variable = L"SELECTIONPREVIEW", .unread = 3, .bit = 2, .help = {30305, L"命令处于活动状态时显示选择预览。（SELECTIONPREVIEW 系统变量）"}},
    {.control = 42304, .kind = Setting::Check, .variable = L"SELECTIONPREVIEW", .unread = 3, .bit = 1, .help = {30306, L"未激活任何命令时显示选择预览。（SELECTIONPREVIEW 系统变量）"}},
    {.control = 42333, .kind = Setting::Check, .variable = L"COMMANDPREVIEW", .unread = 1, .help = {30321, L"显示命令结果的预览。（COMMANDPREVIEW 系统变量）"}},
    {.control = 42310, .kind = Setting::Check, .variable = L"PICKSTYLE", .unread = 1, .bit = 1, .help = {30311, L"选择编组中的一个对象即选择全部。（PICKSTYLE 系统变量）"}},
    {.control = 42311, .kind = Setting::Check, .variable = L"PICKSTYLE", .unread = 1, .bit = 2, .help = {30312, L"选择关联填充时也选择其边界。（PICKSTYLE 系统变量）"}},
    {.control = 42306, .kind = Setting::Check, .variable = L"PICKFIRST", .unread = 1, .help = {30307, L"先选择对象，再执行命令。（PICKFIRST 系统变量）"}},
    {.control = 42307, .kind = Setting::Check, .variable = L"PICKADD", .unread = 2, .on = 0, .off = 2, .help = {30308, L"按住 Shift 键将对象添加到选择集。（PICKADD 系统变量）"}},
    {.control = 42308, .kind = Setting::Check, .variable = L"PICKDRAG", .unread = 1, .help = {30309, L"按住并拖动以绘制选择窗口。（PICKDRAG 系统变量）"}},
    {.control = kImplied, .kind = Setting::Check, .help = {30310, L"在空白处单击时开始窗口选择。（PICKAUTO 系统变量）"}},
    {.control = kWindow, .kind = Setting::Check, .help = {30331, L"允许在对象上开始绘制选择窗口。（PICKAUTO 系统变量）"}},
    {.control = kLasso, .kind = Setting::Check, .help = {30327, L"允许按住并拖动进行套索选择。（PICKAUTO 系统变量）"}},
    {.control = kGrips, .kind = Setting::Check, .variable = L"GRIPS", .unread = 1, .help = {30313, L"在选定的对象上显示夹点。（GRIPS 系统变量）"}},
    {.control = kGroupGrip, .kind = Setting::Check, .unread = 1, .help = {30325, L"在对象编组上显示单个夹点。（GROUPDISPLAYMODE 系统变量）"}},
    {.control = kGroupBox, .kind = Setting::Check, .unread = 1, .help = {30326, L"显示编组的边界框。（GROUPDISPLAYMODE 系统变量）"}},
    {.control = 42322, .kind = Setting::Check, .variable = L"GRIPBLOCK", .unread = 1, .help = {30314, L"在块中的对象上显示夹点。（GRIPBLOCK 系统变量）"}},
    {.control = 42323, .kind = Setting::Check, .variable = L"GRIPTIPS", .unread = 1, .help = {30315, L"光标停在夹点上时显示提示。（GRIPTIPS 系统变量）"}},
    {.control = 42334, .kind = Setting::Check, .variable = L"GRIPMULTIFUNCTIONAL", .unread = 3, .bit = 2, .help = {30322, L"显示动态夹点菜单。（GRIPMULTIFUNCTIONAL 系统变量）"}},
    {.control = 42335, .kind = Setting::Check, .variable = L"GRIPMULTIFUNCTIONAL", .unread = 3, .bit = 1, .help = {30323, L"允许按 Ctrl 键循环切换夹点选项。（GRIPMULTIFUNCTIONAL 系统变量）"}},
    {.control = 42325, .kind = Setting::Number, .variable = L"GRIPOBJLIMIT", .unread = 1000, .most = 32767, .help = {30319, L"选定的对象多于此数时不显示夹点。（GRIPOBJLIMIT 系统变量）"}},
    {.control = 42344, .kind = Setting::Number, .variable = L"PROPOBJLIMIT", .unread = 25000, .most = 32767, .help = {30330, L"选定的对象多于此数时“特性”选项板不显示特性。（PROPOBJLIMIT 系统变量）"}},
    {.control = kPickboxSize, .kind = Setting::Slider, .variable = L"PICKBOX", .unread = 3, .most = 20, .help = {30302, L"设置拾取框的大小。（PICKBOX 系统变量）"}},
    {.control = kGripSize, .kind = Setting::Slider, .variable = L"GRIPSIZE", .unread = 5, .least = 1, .most = 20, .help = {30304, L"设置夹点的大小。（GRIPSIZE 系统变量）"}},
    {.control = kGripColor, .kind = Setting::Own, .help = {30316, L"指定未选定夹点的颜色。（GRIPCOLOR 系统变量）"}},
    {.control = kSelectionColor, .kind = Setting::Own, .help = {30328, L"指定选定对象亮显的颜色。（SELECTIONEFFECTCOLOR 系统变量）"}},
    {.control = kHotColor, .kind = Setting::Own, .help = {30317, L"指定选定夹点的颜色。（GRIPHOT 系统变量）"}},
    {.control = kHoverColor, .kind = Setting::Own, .help = {30318, L"指定光标停在其上的夹点的颜色。（GRIPHOVER 系统变量）"}},
    {.control = kContourColor, .kind = Setting::Own, .help = {30324, L"指定夹点轮廓的颜色。（GRIPCONTOUR 系统变量）"}},
    {.control = kPickbox, .help = {30301, L"显示拾取框的大小。"}},
    {.control = kGrip, .help = {30303, L"显示夹点的大小。"}},
    {.control = kEffects, .help = {30320, L"显示“视觉效果设置”对话框。"}},
};
// clang-format on

}  // namespace

// The default is looked up on each call and not stored; other indexes go to the base class.
COLORREF CSSEffctColorComboBox::GetRGBColor(int index) const {
  return index == kDefaultColor ? KxGiSelectionStyle::defalutHLColor()
                                : CKxUiColorComboBox::GetRGBColor(index);
}

BEGIN_MESSAGE_MAP(COptionsPageSSet, CSettingsPage)
ON_BN_CLICKED(kEffects, &COptionsPageSSet::OnEffects)
END_MESSAGE_MAP()

COptionsPageSSet::COptionsPageSSet()
    : CSettingsPage(kSettings),
      colors_{{{kGripColor, L"GRIPCOLOR", &gripColor_},
               {kSelectionColor, L"SELECTIONEFFECTCOLOR", &selectionColor_},
               {kHotColor, L"GRIPHOT", &hotColor_},
               {kHoverColor, L"GRIPHOVER", &hoverColor_},
               {kContourColor, L"GRIPCONTOUR", &contourColor_}}} {}

BOOL COptionsPageSSet::OnInitDialog() {
  for (const NamedColor& color : colors_) {
    // ByLayer and ByBlock take a color from an object's layer or block, which means nothing for
    // grips or highlighting. They are turned off before the base class sets up the page.
    color.list->SetUseByLayer(FALSE);
    color.list->SetUseByBlock(FALSE);
  }
  return CSettingsPage::OnInitDialog();
}

void COptionsPageSSet::DoDataExchange(CDataExchange* exchange) {
  CSettingsPage::DoDataExchange(exchange);
  // The same table serves loading and saving, so a new color list needs an entry there and a row
  // in kSettings.
  for (const NamedColor& color : colors_) DDX_Control(exchange, color.control, *color.list);
  DDX_Control(exchange, kPickbox, pickbox_);
  DDX_Control(exchange, kGrip, grip_);
}

void COptionsPageSSet::initHelpTexts() {
  GetDlgItem(kEffects)->ShowWindow(SW_SHOW);
  CSettingsPage::initHelpTexts();
  // The page has two columns that share extra width equally. If it grows by 40, each column widens
  // by 20 and the right one also moves by 20, which is why its frames are in both lists.
  letFollow(kWidens, 50, {42301, 42313, 42326, 42327, 42329, 42328});
  letFollow(kMovesRight, 50, {42313, 42329, 42331, 42316, 42318, 42320, 42337, 42321, 42322, 42323, 42325,
                              42324, 42315, 42317, 42319, 42336, 42314, 42334, 42335, 42338, 42339});
}

// --- loading

void COptionsPageSSet::loadSettings() {
  // Goes first, because the steps below replace shown values that the table alone can't supply,
  // and the previews need the sizes it has loaded.
  CSettingsPage::loadSettings();
  loadWindowing();
  loadGroupDisplay();
  loadColors();
  pickbox_.setSize(shown(kPickboxSize));
  grip_.setSize(shown(kGripSize));
}

// PICKAUTO: below 0 it is off, and keeps its two methods.
void COptionsPageSSet::loadWindowing() {
  // The magnitude holds the methods and the sign the switch: -5 leaves the implied window off,
  // window selection off and lasso on, with both method boxes disabled. A variable that can't be
  // read counts as 0.
  const int value = integerVariable(L"PICKAUTO").value_or(0), methods = std::abs(value);
  shown(kImplied) = value > 0;
  shown(kWindow) = (methods & 2) != 0;
  shown(kLasso) = (methods & 4) != 0;
  for (const int method : {kWindow, kLasso}) enable(method, value > 0);
}

void COptionsPageSSet::loadGroupDisplay() {
  // 0 shows each object's grips, 1 a single grip, 2 a single grip with the bounding box. So the
  // box implies the single grip and is disabled without it. An unreadable variable counts as 2.
  const int mode = integerVariable(L"GROUPDISPLAYMODE").value_or(2);
  shown(kGroupGrip) = mode != 0;
  shown(kGroupBox) = mode == 2;
  enable(kGroupBox, mode != 0);
}

void COptionsPageSSet::loadColors() {
  selectionColor_.SetBlockColorIndex(kDefaultColor);
  // Loading can happen more than once, so the default entry is added only if it is missing. It has
  // to be there before the colors are chosen below, as the variable may hold -1.
  if (selectionColor_.FindItemByColorIndex(kDefaultColor) < 0)
    selectionColor_.AddColorItem(kDefaultColor, messageText(30329, L"默认"));
  for (const NamedColor& color : colors_) chooseColor(*color.list, integerVariable(color.variable));
  // Without a chosen color the preview keeps the one it has.
  if (const auto color = chosenColor(gripColor_)) grip_.setColor(*color);
}

// --- what the user does

void COptionsPageSSet::onChanged(int control) {
  // The method boxes are only disabled and keep their checks, because PICKAUTO can store them
  // while it is off.
  if (control == kImplied)
    for (const int method : {kWindow, kLasso}) enable(method, IsDlgButtonChecked(kImplied) != 0);
  if (control == kGroupGrip) {
    const bool isOn = IsDlgButtonChecked(kGroupGrip) != 0;
    // Unlike the PICKAUTO methods, the box is cleared, since mode 0 has no way to remember it.
    if (!isOn) CheckDlgButton(kGroupBox, BST_UNCHECKED);
    enable(kGroupBox, isOn);
  }
  if (control == kGripColor)
    if (const auto color = chosenColor(gripColor_)) grip_.setColor(*color);
  // Relies on shown() already holding the slider's new position.
  if (control == kPickboxSize) pickbox_.setSize(shown(kPickboxSize));
  if (control == kGripSize) grip_.setSize(shown(kGripSize));
}

BOOL COptionsPageSSet::OnEffects() {
  // Marks the page as changed before the dialog opens, whatever the user then does in it.
  setModified();
  CEffectSettingDlg().DoModal();
  return TRUE;
}

// --- saving

int COptionsPageSSet::windowing() {
  // The counterpart of loadWindowing(). With both methods on, the result is 7 when the implied
  // window is on and -7 when it is off; with neither it is 1 or 0. Bit 1 is set in the negative
  // values too, so switching on or off changes only the sign.
  const int methods = 4 * isOn(kLasso) + 2 * isOn(kWindow);
  if (isOn(kImplied)) return methods | 1;
  return methods ? -(methods | 1) : 0;
}

void COptionsPageSSet::save(const Setting& setting) {
  // Three check boxes share PICKAUTO, and it is written once, on the turn of this one.
  if (setting.control == kImplied) {
    setIntegerVariable(L"PICKAUTO", windowing());
  } else if (setting.control == kGrips) {
    const auto before = readSetting(setting);
    // The check box can't tell GRIPS 1 from 2, so the variable is written only when on and off
    // change places: a stored 1 stays 1 while the box is checked, unchecking makes it 0, and
    // checking it again later makes it 2. If the old value can't be read, nothing is written.
    if (before && (*before != 0) != isOn(kGrips)) writeSetting(setting, isOn(kGrips) ? 2 : 0);
  } else if (setting.control == kGroupGrip) {
    // Both boxes give 1 + 1 = 2, the single grip alone 1, and neither 0.
    setIntegerVariable(L"GROUPDISPLAYMODE", isOn(kGroupGrip) ? 1 + isOn(kGroupBox) : 0);
  } else {
    CSettingsPage::save(setting);
  }
  // Stands after the chain because the color settings pass through the base class as well. At most
  // one entry matches the setting, and a list without a chosen color leaves its variable alone.
  for (const NamedColor& color : colors_)
    if (const auto chosen = color.control == setting.control ? chosenColor(*color.list) : std::nullopt)
      setIntegerVariable(color.variable, *chosen);
}
