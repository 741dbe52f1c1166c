#pragma once

#include <memory>

#include "dialogs/menu_row.h"
#include "kxcore/status_bar.h"
#include "kxcore/tray_item.h"

// A tray item with a menu. While the menu is open the item may go.
class CMenuTrayItem : public KxTrayItem {
 public:
  using KxTrayItem::KxTrayItem;

  void CloseAllBubbleWindows() const {
    if (KxApStatusBar* bar = kxedGetApplicationStatusBar()) bar->closeBalloons(this);
  }

 protected:
  // Answers the chosen entry, or 0. Then the caller must leave the item alone.
  template <typename State>
  int chooseFrom(std::type_identity_t<MenuRows<State>> rows, const State& state, POINT at) const {
    KxApStatusBar* bar = kxedGetApplicationStatusBar();
    if (!bar) return 0;
    const std::weak_ptr<const int> life = life_;
    CMenu menu;
    menu.CreatePopupMenu();
    fill(menu, rows, state);
    bar->toScreen(this, at);
    const int chosen = bar->showContextMenu(menu.m_hMenu, at);
    return life.expired() ? 0 : chosen;
  }

 private:
  const std::shared_ptr<const int> life_ = std::make_shared<const int>(0);
};
