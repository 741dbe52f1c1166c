/*
 * Tells of unreconciled new layers by an icon, a balloon and a menu. The left click, the balloon's
 * link and the menu's view entry all end in viewNewLayers, which queues macros in the manager's
 * TrayRequests. Requests are filed under the item's address, by which the manager drops them when
 * it removes the item.
 */
#include "utility/tray/new_layer_item.h"

#include "access/resource_scope.h"
#include "kstx/load_image.h"
#include "kxcore/help.h"
#include "utility/tray/base_tray_item.h"
#include "utility/tray/new_layer_settings.h"
#include "win/metrics.h"

namespace {

constexpr int kAbout = 50000, kView = 50001, kSettings = 50003;

constexpr MenuRow<CNewLayerNotifyItem> kMenu[] = {
    {42958, L"&About Reconciling Layers", kAbout},
    {42959, L"&View Unreconciled New Layers...", kView},
    MenuRow<CNewLayerNotifyItem>::separator(),
    {42960, L"&New Layer Notification Settings...", kSettings},
};

// The host's filter for these layers has the same name.
KxString title() { return messageText(42955, L"Unreconciled New Layers"); }

}  // namespace

CNewLayerNotifyItem::CNewLayerNotifyItem(TrayRequests& requests)
    : CMenuTrayItem(L"KxSbNewLayerNotify"),
      requests_(requests),
      icon_(kstxLoadImage(L"STATUS_RECONCILEDLAYER", GetSystemMetrics(SM_CXSMICON),
                          GetSystemMetrics(SM_CYSMICON))) {
  SetIcon(icon_);
  SetToolTipText(title());
}

CNewLayerNotifyItem::~CNewLayerNotifyItem() { DestroyIcon(icon_); }

// Dropping first leaves one balloon waiting however often this is called; a queued view of the
// layers is dropped with it.
void CNewLayerNotifyItem::requestBalloon() {
  requests_.drop(this);
  requests_.add(this, [this] {
    showBalloon();
    return false;
  });
}

void CNewLayerNotifyItem::showBalloon() {
  constexpr int kNewLayers = 3;
  CloseAllBubbleWindows();
  // The callback captures nothing, so the item travels in .data and must be cast back to the very
  // type that was put in.
  ShowBubbleWindow(
      {.iconType = kNewLayers,
       .title = title(),
       .text = messageText(42956, L"New layers were found that may need to be reconciled."),
       .linkText = messageText(42957, L"View unreconciled new layers in layer Properties Manager."),
       .callback =
           [](void* item, int result) {
             if (result == KxTrayItemBubbleWindowControl::kLinkFollowed)
               static_cast<CNewLayerNotifyItem*>(item)->viewNewLayers();
           },
       .data = this});
}

void CNewLayerNotifyItem::viewNewLayers() {
  // The filter is set first, ^C^C then cancels what is left of that command, and the layer command
  // opens last. Only the last result is passed on.
  requests_.add(this, [] {
    sendTrayMacro(KxString().format(L"'_.-layer _filter _Set %s", title()));
    sendTrayMacro(L"^C^C");
    return sendTrayMacro(L"'_.layer");
  });
}

void CNewLayerNotifyItem::OnRButtonDown(UINT, const POINT& at) {
  const int chosen = chooseFrom<CNewLayerNotifyItem>(kMenu, *this, at);
  if (chosen == kAbout) kxedFunHelp(nullptr);
  if (chosen == kView) viewNewLayers();
  if (chosen != kSettings) return;
  // Stays in force until the dialog is closed, as DoModal loads it meanwhile.
  const ResourceModuleScope resources;
  CNewLayerNotifySettings().DoModal();
}
