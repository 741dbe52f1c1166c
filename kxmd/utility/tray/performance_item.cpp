/*
 * Shows the state of hardware acceleration in the tray and opens its settings from a menu of one
 * entry, on either mouse button. refresh() carries the host's state over to the picture, the
 * tooltip and the pane; it runs when called, so a later change needs another call.
 */
#include "utility/tray/performance_item.h"

#include <algorithm>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/resource_scope.h"
#include "access/variables.h"
#include "kxcore/host_ui.h"
#include "utility/tray/performance_settings.h"

namespace {

constexpr int kSettings = 50000;

// Without the host's interface acceleration counts as off.
bool isAccelerated() {
  const CVrHostUi* host = getHostUiObject();
  return host && host->isAccelerated();
}

KxString toolTip() {
  return isAccelerated() ? messageText(42950, L"Hardware Acceleration - ON(GRAPHICSCONFIG)")
                         : messageText(42952, L"Hardware Acceleration - OFF(GRAPHICSCONFIG)");
}

// Greys the entry while the view is busy or not ready, or a command is active; without a view
// CMDACTIVE alone decides.
UINT settingsState(const CPerformanceItem&, unsigned) {
  const CVrInputCenter* view = drawingViewOf(documentViewContext());
  const bool isWorking = view && view->isBusy();
  const bool isCommandActive = integerVariable(L"CMDACTIVE").value_or(0) != 0;
  const bool isNotReady = view && !view->isReadyForUpdate();
  return isWorking || isCommandActive || isNotReady ? MF_DISABLED : MF_ENABLED;
}

constexpr MenuRow<CPerformanceItem> kMenu[] = {{42951, L"性能设置", kSettings, settingsState}};

}  // namespace

void CPerformanceItem::refresh() {
  const bool isOn = isAccelerated();
  // The pane is visible only while acceleration is off.
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar())
    if (KxPane* pane = bar->pane(bar->findPane(kPerformancePane))) pane->isVisible = !isOn;
  SetImageState(isOn ? L"STATUS_PERFORMANCE_ON" : L"STATUS_PERFORMANCE");
  SetToolTipText(toolTip());
}

void CPerformanceItem::ensureOnStatusBar() {
  KxApStatusBar* bar = kxedGetApplicationStatusBar();
  // An item already on the bar is left in its place, so this may be called repeatedly.
  if (!bar || bar->find(this) >= 0) return;
  SetToolTipText(toolTip());
  // Goes in before the last item: index 4 of 5 items, and 0 on an empty bar, where the difference
  // would be -1.
  bar->insert(std::max(bar->itemCount() - 1, 0), this, true);
}

void CPerformanceItem::showMenu(const POINT& at) {
  if (chooseFrom<CPerformanceItem>(kMenu, *this, at) != kSettings) return;
  const ResourceModuleScope resources;
  CPerformanceSettings().DoModal();
}
