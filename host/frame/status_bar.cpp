#include "host/frame/status_bar.h"

#include <algorithm>

#include "host/frame/balloon.h"
#include "host/host.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t *kItem = L"tray item", *kPane = L"status bar pane";
}

KxApStatusBar::~KxApStatusBar() = default;
KxStatusBarItem::~KxStatusBarItem() = default;
KxTrayItem::~KxTrayItem() = default;

StatusBar::StatusBar() = default;
StatusBar::~StatusBar() = default;

void StatusBar::showTraySettings() { Machine::current().calls.add(L"showTraySettings"); }

KxPane* StatusBar::pane(int index) {
  return index >= 0 && index < static_cast<int>(panes_.size()) ? panes_[static_cast<std::size_t>(index)]
                                                               : nullptr;
}

void StatusBar::insert(int index, KxPane& pane, bool) {
  panes_.insert(panes_.begin() + std::clamp(index, 0, static_cast<int>(panes_.size())), &pane);
  Machine::current().ledger.take(kPane);
}

void StatusBar::remove(KxPane& pane, bool) {
  if (std::erase(panes_, &pane)) Machine::current().ledger.give(kPane);
}

void StatusBar::add(KxTrayItem* item, bool) {
  tray_.push_back(item);
  Machine::current().ledger.take(kItem);
}

void StatusBar::remove(KxTrayItem* item, bool) {
  if (std::erase(tray_, item) == 0) return;
  Machine::current().ledger.give(kItem);
  for (std::size_t i = 0; i < balloons_.size(); ++i)
    if (balloons_[i]->item() == item) balloons_[i]->close(KxTrayItemBubbleWindowControl::kRemoved);
}

bool StatusBar::showBalloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control) {
  if (std::find(tray_.begin(), tray_.end(), item) == tray_.end()) return false;
  std::erase_if(balloons_, [](const auto& balloon) { return !balloon->isOpen(); });
  Balloon& balloon = *balloons_.emplace_back(std::make_unique<Balloon>(item, control));
  return balloon.Create(0) && (balloon.ShowWindow(SW_SHOWNOACTIVATE), true);
}

bool KxTrayItem::ShowBubbleWindow(const KxTrayItemBubbleWindowControl& control) {
  return Host::current().applicationStatusBar.showBalloon(this, control);
}

KxApStatusBar* kxedGetApplicationStatusBar() { return Host::current().statusBarPart; }
