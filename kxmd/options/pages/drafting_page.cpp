/*
 * Offers the options for snap markers, tracking and the aperture. The table covers reading and
 * storing, while the class adds two previews that showSizes updates when the page is loaded or one
 * of the two size sliders moves. Several check boxes share one variable and own a single bit of
 * it: an AUTOSNAP of 5 stands for the boxes with bits 1 and 4.
 */
#include "options/pages/drafting_page.h"

#include "afx/data_exchange.h"
#include "kxcore/display_settings.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"

namespace {

// kMarker and kAperture are the previews, and kMarkerSize and kApertureSize are the sliders that
// set the size drawn in them.
constexpr int kColors = 42256, kMarker = 42258, kMarkerSize = 42260, kIgnoresNegativeZ = 42264,
              kAperture = 42273, kApertureSize = 42275;

// clang-format off
constexpr Setting kSettings[] = {
    {.control = 42252, .kind = Setting::Check, .variable = L"AUTOSNAP", .bit = 1, .needsReading = true, .help = {30701, L"显示自动捕捉标记。（AUTOSNAP 系统变量）"}},
    {.control = 42253, .kind = Setting::Check, .variable = L"AUTOSNAP", .bit = 4, .needsReading = true, .help = {30702, L"光标靠近捕捉点时自动吸附。（AUTOSNAP 系统变量）"}},
    {.control = 42254, .kind = Setting::Check, .variable = L"AUTOSNAP", .bit = 2, .needsReading = true, .help = {30703, L"显示自动捕捉的提示。（AUTOSNAP 系统变量）"}},
    {.control = 42268, .kind = Setting::Check, .variable = L"AUTOSNAP", .bit = 32, .needsReading = true, .help = {30713, L"显示自动追踪的提示。（AUTOSNAP 系统变量）"}},
    {.control = 42255, .kind = Setting::Check, .variable = L"APBOX", .unread = 1, .help = {30704, L"捕捉对象时在十字光标中心显示靶框。（APBOX 系统变量）"}},
    {.control = 42263, .kind = Setting::Check, .variable = L"OSNAPZ", .help = {30709, L"对象捕捉使用当前标高代替 Z 值。（OSNAPZ 系统变量）"}},
    {.control = kApertureSize, .kind = Setting::Slider, .variable = L"APERTURE", .unread = 10, .least = 1, .most = 20, .help = {30717, L"设置靶框的大小。（APERTURE 系统变量）"}},
    {.control = 42262, .kind = Setting::Check, .variable = L"OSOPTIONS", .unread = 7, .bit = 1, .help = {30708, L"对象捕捉忽略图案填充对象。（OSOPTIONS 系统变量）"}},
    {.control = kIgnoresNegativeZ, .kind = Setting::Check, .variable = L"OSOPTIONS", .unread = 7, .bit = 2, .help = {30710, L"使用动态 UCS 时忽略负 Z 值的对象捕捉。（OSOPTIONS 系统变量）"}},
    {.control = 42279, .kind = Setting::Check, .variable = L"OSOPTIONS", .unread = 7, .bit = 4, .help = {30723, L"对象捕捉包括尺寸界线。（OSOPTIONS 系统变量）"}},
    {.control = kMarkerSize, .kind = Setting::Slider, .variable = L"OSNAPMARKERSIZE", .unread = 1, .least = 1, .most = 20, .help = {30707, L"设置自动捕捉标记的大小。（OSNAPMARKERSIZE 系统变量）"}},
    {.control = 42266, .kind = Setting::Check, .variable = L"TRACKPATH", .unread = 3, .bit = 2, .isInverted = true, .help = {30711, L"显示极轴追踪矢量。（TRACKPATH 系统变量）"}},
    {.control = 42267, .kind = Setting::Check, .variable = L"TRACKPATH", .unread = 3, .bit = 1, .isInverted = true, .help = {30712, L"显示全屏追踪矢量。（TRACKPATH 系统变量）"}},
    {.control = 42270, .kind = Setting::Radio, .variable = L"POLARMODE", .bit = 8, .needsReading = true, .help = {30714, L"自动获取追踪点。（POLARMODE 系统变量）"}},
    {.control = 42271, .kind = Setting::Other, .help = {30715, L"按住 Shift 键时获取追踪点。（POLARMODE 系统变量）"}},
    {.control = kColors, .help = {30705, L"指定绘图窗口中各元素的颜色。"}},
    {.control = kMarker, .help = {30706, L"显示自动捕捉标记的大小。"}},
    {.control = kAperture, .help = {30716, L"显示靶框的大小。"}},
    // They only change the page.
    {.control = 42276, .kind = Setting::Own, .help = {30718, L"控制绘图工具提示的外观。"}},
    {.control = 42277, .kind = Setting::Own, .help = {30719, L"控制光线轮廓的外观。"}},
    {.control = 42278, .kind = Setting::Own, .help = {30720, L"控制相机轮廓的外观。"}},
};
// clang-format on

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPageDrawing, CSettingsPage)
ON_BN_CLICKED(kColors, &COptionsPageDrawing::OnColors)
END_MESSAGE_MAP()

COptionsPageDrawing::COptionsPageDrawing() : CSettingsPage(kSettings) {}

void COptionsPageDrawing::DoDataExchange(CDataExchange* exchange) {
  CSettingsPage::DoDataExchange(exchange);
  // Until these lines have bound the two previews to their windows, showSizes and OnColors have
  // nothing to draw on.
  DDX_Control(exchange, kMarker, marker_);
  DDX_Control(exchange, kAperture, aperture_);
}

void COptionsPageDrawing::initHelpTexts() {
  CSettingsPage::initHelpTexts();
  // 42265 to 42272 stand in both lists with 50, so they move and widen. 42251, 42257 and 42261
  // only widen, the aperture and its slider only move, and 42276 to 42278 move by 50 but widen by
  // 25.
  letFollow(kWidens, 25, {42276, 42277, 42278});
  letFollow(kWidens, 50, {42269, 42270, 42271, 42272, 42261, 42251, 42257, 42265, 42266, 42267, 42268});
  letFollow(kMovesRight, 50,
            {42276, 42277, 42278, 42265, 42266, 42267, 42268, 42269, 42270, 42271, 42272, 42273, 42275});
  for (const int slider : {kMarkerSize, kApertureSize}) setSliderSteps(slider, 1, 5);
  // Only the window is hidden. The row stays in the table, so bit 2 of OSOPTIONS is still
  // described there like its neighbours.
  GetDlgItem(kIgnoresNegativeZ)->ShowWindow(SW_HIDE);
}

void COptionsPageDrawing::loadSettings() {
  CSettingsPage::loadSettings();
  // Comes after the base call, which loads the stored sizes; earlier, the previews would get the
  // old ones.
  showSizes();
}

// Takes the sizes from shown() and not from the variables, so the previews follow a slider before
// anything is saved.
void COptionsPageDrawing::showSizes() {
  marker_.setSize(shown(kMarkerSize));
  aperture_.setSize(shown(kApertureSize));
}

void COptionsPageDrawing::onChanged(int control) {
  // shown() must already hold the new slider position when this is called, because showSizes
  // doesn't ask the windows.
  if (control == kMarkerSize || control == kApertureSize) showSizes();
}

BOOL COptionsPageDrawing::OnColors() {
  constexpr int kSnapMarker = 7;
  kxedEnvColorDialog(CVrSystem::instance()->vrEnvironmentColors()->currentContext(), kSnapMarker);
  // The result of the colour dialog isn't looked at, so the page counts as modified even if no
  // colour was changed.
  setModified();
  // The sizes are the same as before, so no setter runs; the previews have to be told to paint
  // again in case a colour changed.
  marker_.Invalidate();
  aperture_.Invalidate();
  return TRUE;
}
