/*
 * Fills, watches and stores a page of display options. A table of settings drives it: each row
 * describes a control and, where something keeps its value, names a variable, a value in a section
 * or a pair of host functions. The constructor hands the table to CSettingsPage, and the overrides
 * here add what a row can't express, such as the real-valued smoothness, the colour scheme and the
 * updates that toolbars and scroll bars need after saving. Between loading and saving, the values
 * wait in shown() and smoothness_.
 */
#include "options/pages/display_page.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "dialogs/dialog_exchange.h"
#include "kxbase/status.h"
#include "kxcore/color_scheme.h"
#include "kxcore/display_settings.h"
#include "kxcore/documents.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "kxcore/ui_manager.h"
#include "options/pages/command_font_dialog.h"

namespace {

constexpr int kScheme = 42062, kScrollBars = 42063, kScreenMenu = 42065, kLargeButtons = 42066,
              kTipKeys = 42068, kLongTips = 42069, kTipDelay = 42070, kColors = 42072, kFont = 42073,
              kPaper = 42077, kPaperShadow = 42078, kCircleSides = 42083, kSmoothness = 42090,
              kRegeneration = 42114, kFileTabs = 42118;

// Empty when the host can't tell the number for the current viewport. The table row reads through
// this function, and loadSettings uses it to decide whether the control is enabled.
std::optional<int> circleSides() {
  int sides = 0;
  return kxedGetCurVportCircleSides(sides) == RTNORM ? std::optional(sides) : std::nullopt;
}

// Makes one pair of functions for each option number, so that a row can simply name
// layoutOption<3>. The lambdas ask for the layout display at each call instead of keeping it. A
// number is turned into on or off when written: 0 is off and anything else is on.
template <int number>
constexpr HostValue layoutOption{[]() -> std::optional<int> { return kxedLayoutDisplay()->option(number); },
                                 [](int on) { kxedLayoutDisplay()->setOption(number, on != 0); }};

CVrColorScheme& colorScheme() { return *CVrSystem::instance()->vrUiManager()->colorScheme(); }

// clang-format off
constexpr Setting kSettings[] = {
    {.control = 42086, .kind = Setting::Number, .variable = L"SPLINESEGS", .unread = 8, .least = -32768, .most = 32767, .isNeverZero = true, .help = {30820, L"设置每条多段线曲线的线段数目。（SPLINESEGS 系统变量）"}},
    {.control = 42092, .kind = Setting::Number, .variable = L"ISOLINES", .unread = 4, .most = 2047, .help = {30822, L"设置对象上每个曲面的轮廓线数目。（ISOLINES 系统变量）"}},
    {.control = 42095, .kind = Setting::Check, .variable = L"RTDISPLAY", .unread = 1, .on = 0, .off = 1, .help = {30825, L"平移和缩放时只显示光栅图像的边框。（RTDISPLAY 系统变量）"}},
    {.control = 42097, .kind = Setting::Check, .variable = L"IMAGEHLT", .on = 0, .off = 1, .help = {30826, L"选择光栅图像时只亮显其边框。（IMAGEHLT 系统变量）"}},
    {.control = 42099, .kind = Setting::Check, .variable = L"FILLMODE", .unread = 1, .help = {30827, L"显示图案填充、二维实体和宽多段线的填充。（FILLMODE 系统变量）"}},
    {.control = 42101, .kind = Setting::Check, .variable = L"QTEXTMODE", .help = {30828, L"只显示文字的边框。（QTEXTMODE 系统变量）"}},
    {.control = 42102, .kind = Setting::Check, .variable = L"DISPSILH", .help = {30829, L"将三维实体的轮廓曲线显示为线框。（DISPSILH 系统变量）"}},
    {.control = 42104, .kind = Setting::Number, .variable = L"CURSORSIZE", .unread = 5, .least = 1, .most = 100, .slider = 42105, .help = {30823, L"设置十字光标的大小。（CURSORSIZE 系统变量）"}},
    {.control = 42105, .help = {30824, L"设置十字光标的大小。（CURSORSIZE 系统变量）"}},
    {.control = 42108, .kind = Setting::Number, .variable = L"XDWGFADECTL", .unread = 50, .least = -90, .most = 90, .slider = 42109, .help = {30830, L"设置外部参照的淡入度。（XDWGFADECTL 系统变量）"}},
    {.control = 42109, .help = {30831, L"设置外部参照的淡入度。（XDWGFADECTL 系统变量）"}},
    {.control = 42111, .kind = Setting::Number, .variable = L"XFADECTL", .unread = 70, .most = 90, .slider = 42112, .help = {30832, L"设置在位编辑参照时其他对象的淡入度。（XFADECTL 系统变量）"}},
    {.control = 42112, .help = {30833, L"设置在位编辑参照时其他对象的淡入度。（XFADECTL 系统变量）"}},
    {.control = 42067, .kind = Setting::Check, .variable = L"TOOLTIPS", .unread = 1, .help = {30806, L"鼠标停在工具栏按钮上时显示提示。（TOOLTIPS 系统变量）"}},
    {.control = 42071, .kind = Setting::Check, .variable = L"ROLLOVERTIPS", .unread = 1, .help = {30810, L"鼠标停在对象上时显示提示。（ROLLOVERTIPS 系统变量）"}},
    {.control = kRegeneration, .kind = Setting::Radio, .variable = L"LAYOUTREGENCTL", .unread = 2, .help = {30838, L"切换布局时重生成图形。（LAYOUTREGENCTL 系统变量）"}},
    {.control = 42115, .kind = Setting::Other, .help = {30839, L"缓存模型选项卡和上一个布局。（LAYOUTREGENCTL 系统变量）"}},
    {.control = 42116, .kind = Setting::Other, .help = {30840, L"缓存模型选项卡和所有布局。（LAYOUTREGENCTL 系统变量）"}},
    {.control = 42117, .kind = Setting::Check, .variable = L"MENUBAR", .unread = 1, .help = {30841, L"显示菜单栏。（MENUBAR 系统变量）"}},
    {.control = 42064, .kind = Setting::Check, .variable = L"STATUSBAR", .unread = 1, .help = {30804, L"显示状态栏。（STATUSBAR 系统变量）"}},
    {.control = kFileTabs, .kind = Setting::Check, .variable = L"MDITAB", .unread = 1, .help = {30842, L"显示文件选项卡。（MDITAB 系统变量）"}},
    {.control = kSmoothness, .kind = Setting::Own, .help = {30821, L"设置渲染对象和消隐对象的平滑度。（FACETRES 系统变量）"}},
    {.control = kCircleSides, .kind = Setting::Number, .host = {circleSides, [](int sides) { kxedSetCurVportCircleSides(sides); }}, .unread = 1, .least = 1, .most = 20000, .help = {30819, L"设置当前视口中圆和圆弧的平滑度。（VIEWRES 命令）"}},
    {.control = kScrollBars, .kind = Setting::Check, .variable = L"Scrollbars", .section = L"General", .help = {30803, L"在绘图区域的底部和右侧显示滚动条。"}},
    {.control = kLargeButtons, .kind = Setting::Check, .variable = L"ToolbarBitmapSize", .section = L"General", .help = {30802, L"以大尺寸显示工具栏按钮。"}},
    {.control = 42075, .kind = Setting::Check, .host = layoutOption<1>, .help = {30813, L"在绘图区域的底部显示布局和模型选项卡。"}},
    {.control = 42076, .kind = Setting::Check, .host = layoutOption<2>, .help = {30814, L"在布局中显示可打印区域。"}},
    {.control = kPaper, .kind = Setting::Check, .host = layoutOption<3>, .help = {30815, L"在布局中显示图纸背景。"}},
    {.control = kPaperShadow, .kind = Setting::Check, .host = layoutOption<4>, .help = {30816, L"在图纸背景的周围显示阴影。"}},
    {.control = 42079, .kind = Setting::Check, .host = layoutOption<5>, .help = {30817, L"首次打开新布局时显示页面设置管理器。"}},
    {.control = 42080, .kind = Setting::Check, .host = layoutOption<6>, .help = {30818, L"在新布局中创建一个视口。"}},
    {.control = kScheme, .kind = Setting::Choice, .help = {30801, L"指定用户界面的颜色方案。"}},
    // Nothing keeps these.
    {.control = kScreenMenu, .kind = Setting::Check, .help = {30805, L"在绘图区域的右侧显示屏幕菜单。"}},
    {.control = kTipKeys, .kind = Setting::Check, .help = {30807, L"在提示中显示快捷键。"}},
    {.control = kLongTips, .kind = Setting::Check, .help = {30808, L"显示更详细的提示。"}},
    {.control = kTipDelay, .kind = Setting::Number, .unread = 2, .most = 60, .help = {30809, L"指定显示详细提示之前的秒数。"}},
    {.control = kColors, .help = {30811, L"指定绘图窗口中各元素的颜色。"}},
    {.control = kFont, .help = {30812, L"指定命令行的字体。"}},
};
// clang-format on

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPageDisplay, CSettingsPage)
ON_BN_CLICKED(kColors, &COptionsPageDisplay::OnColors)
ON_BN_CLICKED(kFont, &COptionsPageDisplay::OnCommandFont)
END_MESSAGE_MAP()

COptionsPageDisplay::COptionsPageDisplay() : CSettingsPage(kSettings) {}

void COptionsPageDisplay::initHelpTexts() {
  CSettingsPage::initHelpTexts();
  // 42081, 42094, 42103 and 42106 stand in both lists, so they move as well as widen when the page
  // is resized. A new control has to be added here too, or it stays where the template puts it.
  letFollow(kWidens, 50, {42061, 42113, 42074, 42081, 42094, 42103, 42106});
  letFollow(kMovesRight, 50, {42081, 42094, 42103, 42106, 42082, 42083, 42084, 42085, 42086, 42087, 42088,
                              42090, 42089, 42091, 42092, 42093, 42095, 42096, 42097, 42098, 42099, 42100,
                              42101, 42102, 42104, 42105, 42108, 42109, 42111, 42112, 42107, 42110});
  setSliderSteps(42105, 4, 20);
  setSliderSteps(42109, 10, 18);
  setSliderSteps(42112, 10, 18);
  // The places must match the rows of the list filled next: 0 is the dark scheme and 1 the light
  // one. loadSettings and saveScheme translate between scheme and row by these places, so a change
  // of order has to be made in both lines.
  schemes_ = {colorScheme().darkScheme(), CVrColorScheme::kLight};
  fillList(kScheme, {messageText(30909, L"Dark"), messageText(30910, L"Light")});
  // The disabled window is also the mark by which load() later knows that the tabs are hidden.
  if (kxedHidesFileTabs()) enable(kFileTabs, false);
  // No variable or host function stands behind these four rows, so a change made by the user would
  // be lost.
  for (const int unkept : {kScreenMenu, kTipKeys, kLongTips, kTipDelay}) enable(unkept, false);
}

void COptionsPageDisplay::DoDataExchange(CDataExchange* exchange) {
  CSettingsPage::DoDataExchange(exchange);
  // The table marks the smoothness as Own, so its exchange is done here, as a real number that has
  // to lie between 0.01 and 10.
  ddxRealInRange(*exchange, kSmoothness, smoothness_, 0.01, 10);
}

void COptionsPageDisplay::loadSettings() {
  // Checked at each load, because the host answers for the viewport that is current at the time.
  enable(kCircleSides, circleSides().has_value());
  CSettingsPage::loadSettings();
  // 0.5 stands in when the variable can't be read; it lies within the range that DoDataExchange
  // accepts.
  smoothness_ = realVariable(L"FACETRES").value_or(0.5);
  // The row has no variable to read, so the number is put in directly.
  shown(kTipDelay) = 2;
  // A scheme that is neither of the two gives -1, meaning no choice, and saveScheme then leaves
  // the current scheme alone. If the light one is current, it is found at the second place and the
  // row is 1.
  const auto scheme = std::find(schemes_.begin(), schemes_.end(), colorScheme().currentScheme());
  shown(kScheme) = scheme == schemes_.end() ? -1 : static_cast<int>(scheme - schemes_.begin());
  // The shadow can be chosen only while the paper background is on. This sets the state for the
  // loaded value, and onChanged keeps it right while the user clicks.
  enable(kPaperShadow, isOn(kPaper));
}

// Loads one row. A disabled box for the file tabs shows 0 whatever MDITAB holds, so initHelpTexts
// must have disabled it before the settings are loaded.
void COptionsPageDisplay::load(const Setting& setting) {
  CSettingsPage::load(setting);
  if (setting.control == kFileTabs && !GetDlgItem(kFileTabs)->IsWindowEnabled()) shown(kFileTabs) = 0;
}

void COptionsPageDisplay::onChanged(int control) {
  // The box itself is asked, so this doesn't depend on the page's values having been exchanged
  // first.
  if (control == kPaper) enable(kPaperShadow, IsDlgButtonChecked(kPaper) != 0);
}

// Stores one row. Smoothness and scheme go their own ways, the toolbar size is stored only if it
// changed, and the other rows are left to the base class.
void COptionsPageDisplay::save(const Setting& setting) {
  if (setting.control == kSmoothness) {
    setRealVariable(L"FACETRES", smoothness_);
  } else if (setting.control == kScheme) {
    saveScheme();
  } else if (setting.control == kLargeButtons) {
    // The comparison has to come before the save, since afterwards both sides agree. An unreadable
    // value counts as 0: a ticked box, 1, is then stored and the toolbars are refreshed, while an
    // unticked one ends here.
    if (readSetting(setting).value_or(0) == shown(kLargeButtons)) return;
    CSettingsPage::save(setting);
    CVrSystem::instance()->vrUiManager()->refreshToolbars();
  } else {
    CSettingsPage::save(setting);
  }
  // From here on only the scroll bar row matters. Its value has been stored just above, and each
  // open document is now told to update its scroll bars, not just the active one.
  if (setting.control != kScrollBars) return;
  for (const auto open = vrDocumentServices()->documentIterator(); !open->done(); open->next())
    kxedUpdateScrollBars(open->document());
}

void COptionsPageDisplay::saveScheme() {
  const int chosen = shown(kScheme);
  // -1 means that no row is chosen. The check must come before the cast, which would turn -1 into
  // a huge index and make at() throw.
  if (chosen >= 0) colorScheme().setCurrentScheme(schemes_.at(static_cast<std::size_t>(chosen)));
}

BOOL COptionsPageDisplay::OnColors() {
  kxedEnvColorDialog(CVrSystem::instance()->vrEnvironmentColors()->currentContext(), 0);
  return TRUE;
}

BOOL COptionsPageDisplay::OnCommandFont() {
  // The font is stored as soon as its own dialog is confirmed, so cancelling the options
  // afterwards doesn't take it back.
  chooseCommandFont(this);
  return TRUE;
}
