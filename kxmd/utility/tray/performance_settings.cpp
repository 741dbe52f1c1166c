/*
 * Runs the dialog for smooth lines, fine drawing and hardware acceleration. OnInitDialog keeps the
 * present settings in members, and showAcceleration then either offers the acceleration box or
 * disables it, with a reason if the host gives one. OnOK compares the boxes with those members,
 * writes only what differs and switches acceleration last, once the base class has ended the
 * dialog.
 */
#include "utility/tray/performance_settings.h"

#include <algorithm>

#include "access/display_scale.h"
#include "access/host_access.h"
#include "access/host_view.h"
#include "access/resource_modules.h"
#include "access/variables.h"
#include "dialogs/control_place.h"
#include "kxcore/help.h"
#include "kxcore/host_ui.h"
#include "utility/tray/acceleration.h"
#include "utility/tray/bubble_mgr.h"

namespace {

constexpr UINT kTemplate = 43000;
// The position in this array is the number handed to graphicsText(), so the order counts.
constexpr int kTexts[] = {43001, 43002, 43004};
constexpr int kSmoothLines = 43019, kAccelerate = 43020, kDrawFinely = 43021;
constexpr int kReason = 43003, kReasonHelp = 43103, kLinesText = 43102, kAccelerationText = 43104,
              kFineText = 43105;
constexpr int kReasonOffset = 6;

// One reason why acceleration can't be had: the number the host gives, the text shown in the
// dialog and the longer tip on the help icon. Each text has a message number and a default.
struct Obstacle {
  int reason;
  std::uint32_t text;
  const wchar_t* defaultText;
  std::uint32_t tip;
  const wchar_t* defaultTip;
};

constexpr Obstacle kObstacles[] = {
    {2, 45407, L"The current operating system does not meet the requirements for opening.", 45411,
     L"For the best software experience, Windows 7 and below operating systems are not supported."},
    {3, 45408,
     L"The graphics card is not detected or the graphics card driver is not updated, and the hardware "
     L"acceleration cannot be enabled.",
     45412,
     L"To make sure you get the best software experience, you can try checking your graphics card and "
     L"upgrading your drivers to the latest version."},
    {4, 45406, L"The current driver version is not supported, please try to upgrade the driver.", 45410,
     L"For the best software experience, you can try upgrading the driver to the latest version."},
    {5, 45405, L"The current graphics card model does not meet the requirements for enablement.", 45409,
     L"Current graphics card fails launch requirements."},
    {6, 45406, L"The current driver version is not supported, please try to upgrade the driver.", 45410,
     L"For the best software experience, you can try upgrading the driver to the latest version."},
};
// Its reason is never compared; it is what obstacleFor falls back on.
constexpr Obstacle kOtherObstacle = {0, 45404, L"It cannot be enabled in this current hardware environment.",
                                     45404, L"It cannot be enabled in this current hardware environment."};

// Reason 5 gives the text on the card's model; a number not listed, such as 7, gives
// kOtherObstacle. The reference points to a constant and stays valid.
const Obstacle& obstacleFor(int reason) {
  const auto* found = std::find_if(std::begin(kObstacles), std::end(kObstacles),
                                   [&](const Obstacle& known) { return known.reason == reason; });
  return found == std::end(kObstacles) ? kOtherObstacle : *found;
}

// A missing view or device counts as one that can't be accelerated.
bool canViewBeAccelerated() {
  CVrInputCenter* view = drawingViewOf(documentViewContext());
  const CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  return device && device->canBeAccelerated();
}

}  // namespace

BEGIN_MESSAGE_MAP(CPerformanceSettings, CExplainedDialog)
ON_BN_CLICKED(IDHELP, &CPerformanceSettings::OnHelp)
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

CPerformanceSettings::CPerformanceSettings() : CExplainedDialog(kTemplate) {}

BOOL CPerformanceSettings::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
  constexpr int kIconSize = 12;
  // The control exists only after the base class has set up the dialog, so it is attached here and
  // not in the constructor.
  helpIcon_.SubclassDlgItem(kReasonHelp, this);
  // Loaded without LR_SHARED, so the icon belongs to the control, which destroys it.
  helpIcon_.setIcon(static_cast<HICON>(LoadImageW(messageResourceModule, L"PERFORMANCE_HELP", IMAGE_ICON,
                                                  scaleForDpi(kIconSize), scaleForDpi(kIconSize), 0)));
  // Stays hidden unless showObstacle has something to explain.
  helpIcon_.ShowWindow(SW_HIDE);
  smoothsLines_ = integerVariable(L"LINESMOOTHING").value_or(0) == 1;
  CheckDlgButton(kSmoothLines, smoothsLines_);
  // Without the host the texts stay as the template has them, and both flags keep their false.
  if (const CVrHostUi* host = getHostUiObject()) {
    for (int i = 0; i < static_cast<int>(std::size(kTexts)); ++i)
      SetDlgItemText(kTexts[i], host->graphicsText(i));
    drawsFinely_ = host->drawsFinely();
    isAccelerated_ = host->isAccelerated();
  }
  CheckDlgButton(kDrawFinely, drawsFinely_);
  // Comes after isAccelerated_ has been read, which it shows in the box.
  showAcceleration();
  return TRUE;
}

// There are three outcomes: no host or no suitable view disables the box without a reason, support
// from the host shows the present state, and anything else disables it and says why.
void CPerformanceSettings::showAcceleration() {
  const CVrHostUi* host = getHostUiObject();
  if (!host || !canViewBeAccelerated())
    GetDlgItem(kAccelerate)->EnableWindow(FALSE);
  else if (host->isAccelerationSupported())
    CheckDlgButton(kAccelerate, isAccelerated_);
  else
    showObstacle(host->accelerationObstacle());
}

void CPerformanceSettings::showObstacle(int reason) {
  const Obstacle& obstacle = obstacleFor(reason);
  GetDlgItem(kAccelerate)->EnableWindow(FALSE);
  SetDlgItemText(kReason, messageText(obstacle.text, obstacle.defaultText));
  const ControlTip tip{kReasonHelp, obstacle.tip, obstacle.defaultTip};
  explainControls({&tip, 1});
  helpIcon_.ShowWindow(SW_SHOW);
  // Both move by the same amount, so the icon keeps its place beside the text.
  for (const int id : {kReason, kReasonHelp}) moveControl(*this, id, 0, kReasonOffset);
  GetDlgItem(kAccelerationText)->ShowWindow(SW_HIDE);
}

HBRUSH CPerformanceSettings::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  // The base class goes first, as it may set a text colour of its own that would replace the grey.
  const HBRUSH brush = CExplainedDialog::OnCtlColor(context, control, kind);
  constexpr COLORREF kGrey = 0x6D6D6D;
  const int id = control->GetDlgCtrlID();
  if (id == kReason || id == kLinesText || id == kAccelerationText || id == kFineText)
    context->SetTextColor(kGrey);
  return brush;
}

void CPerformanceSettings::OnHelp() { kxedFunHelp(L"GRAPHICSCONFIG"); }

void CPerformanceSettings::OnOK() {
  CVrHostUi* host = getHostUiObject();
  const auto isChecked = [&](int id) { return IsDlgButtonChecked(id) == 1; };
  const bool accelerates = isChecked(kAccelerate);
  // A disabled box is no choice of the user's: it may stand unchecked while isAccelerated_ is
  // true, which must not switch anything.
  const bool isChanged = GetDlgItem(kAccelerate)->IsWindowEnabled() && accelerates != isAccelerated_;
  if (host) {
    // A box that differs from the member can only mean its opposite, so that is written.
    // LINESMOOTHING at a value other than 0 or 1 shows as off and is kept unless the box is
    // changed.
    if (isChecked(kSmoothLines) != smoothsLines_) setIntegerVariable(L"LINESMOOTHING", !smoothsLines_);
    if (isChecked(kDrawFinely) != drawsFinely_) host->setDrawsFinely(!drawsFinely_);
  }
  CExplainedDialog::OnOK();
  if (!host || !isChanged) return;
  switchAcceleration(accelerates);
}

// The tray is optional here: without a manager the dialog opens all the same. With one, the item
// is made if need be and put back on the bar.
void cmdGraphicsconfig() {
  if (CBubbleMgr* tray = trayManager()) tray->performanceItem().ensureOnStatusBar();
  CPerformanceSettings().DoModal();
}
