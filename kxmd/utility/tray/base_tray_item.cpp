#include "utility/tray/base_tray_item.h"

#include "kxcore/menu_macro.h"

void CBaseTrayItem::install() {
  KxApStatusBar* bar = kxedGetApplicationStatusBar();
  if (!bar) return;
  initToolTip();
  setModified(false);
  bar->insert(bar->itemCount(), this, true);
}

void CBaseTrayItem::removeFromStatusBar() {
  CloseAllBubbleWindows();
  if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->remove(this, true);
  requests_.drop(this);
}

void CBaseTrayItem::forget(const KxDbDatabase* drawing) {
  KxArray<KxDbObjectId> others;
  for (const KxDbObjectId& id : pending_)
    if (id.database() != drawing) others.append(id);
  pending_ = others;
}

void CBaseTrayItem::showBalloon(const KxString& title, const KxString& text, const KxString& linkText,
                                const KxArray<KxDbObjectId>& ids) {
  constexpr int kInformation = 1;
  // An earlier one would lead to what this one is about.
  CloseAllBubbleWindows();
  pending_ = ids;
  ShowBubbleWindow({.iconType = kInformation,
                    .title = title,
                    .text = text,
                    .linkText = linkText,
                    .callback =
                        [](void* item, int result) {
                          if (result == KxTrayItemBubbleWindowControl::kLinkFollowed)
                            static_cast<CBaseTrayItem*>(item)->onLink();
                        },
                    .data = this});
}

bool sendTrayMacro(const wchar_t* text) {
  kxedMenuMacro(text, false, true);
  return true;
}
