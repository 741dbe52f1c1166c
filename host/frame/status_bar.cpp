#include "host/frame/status_bar.h"

#include <algorithm>

#include "host/frame/balloon.h"
#include "host/frame/host_window.h"
#include "host/host.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "win/window.h"

namespace {
constexpr const wchar_t *kItem = L"tray item", *kPane = L"status bar pane";
constexpr int kItemWidth = 24;
}  // namespace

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
  Machine::current().ledger.take(kPane, {&pane, &pane});
}

void StatusBar::remove(KxPane& pane, bool) {
  if (std::erase(panes_, &pane)) Machine::current().ledger.give(kPane, {&pane, &pane});
}

int StatusBar::findPane(int id) const {
  const auto found =
      std::find_if(panes_.begin(), panes_.end(), [&](const KxPane* pane) { return pane->id == id; });
  return found == panes_.end() ? -1 : static_cast<int>(found - panes_.begin());
}

void StatusBar::insert(int index, KxTrayItem* item, bool) {
  tray_.insert(tray_.begin() + std::clamp(index, 0, itemCount()), item);
  Machine::current().ledger.take(kItem, item);
}

void StatusBar::remove(KxTrayItem* item, bool) {
  if (std::erase(tray_, item) == 0) return;
  Machine::current().ledger.give(kItem, item);
  closeBalloons(item);
}

int StatusBar::find(const KxTrayItem* item) const {
  const auto found = std::find(tray_.begin(), tray_.end(), item);
  return found == tray_.end() ? -1 : static_cast<int>(found - tray_.begin());
}

// Who hears of one may show others.
void StatusBar::closeBalloons(const KxTrayItem* item) {
  const std::size_t count = balloons_.size();
  for (std::size_t i = 0; i < std::min(count, balloons_.size()); ++i)
    if (balloons_[i]->item() == item) balloons_[i]->close(KxTrayItemBubbleWindowControl::kRemoved);
}

void StatusBar::toScreen(const KxTrayItem* item, POINT& point) const {
  point.x += find(item) * kItemWidth;
  ClientToScreen(Host::current().statusBar.handle(), &point);
}

int StatusBar::showContextMenu(HMENU menu, const POINT& at) { return TrackPopupMenu(menu, at.x, at.y); }

void StatusBar::showTray() {
  Machine& machine = Machine::current();
  if (!mayTryAgain(machine.user.typist)) return;
  std::wstring look;
  for (const KxTrayItem* item : tray_)
    if (item->IsVisible() && !item->key().isEmpty())
      look += text::format(item->imageState().isEmpty() ? L"  %s: %s\n" : L"  %s: %s (%s)\n", item->key(),
                           item->toolTipText(), item->imageState());
  if (std::exchange(shown_, look) == look) return;
  // A prompt that was begun comes again below it.
  Transcript& transcript = machine.transcript;
  const std::wstring prompt = transcript.entries().empty() ? L"" : transcript.entries().back().text;
  const bool isAsking = !prompt.empty() && transcript.entries().back().channel == Channel::Prompt;
  transcript.endLine();
  transcript.show(Channel::Window, L"Tray:\n" + look);
  if (isAsking) transcript.show(Channel::Prompt, prompt);
}

KxTrayItem* StatusBar::itemNamed(std::wstring_view key) const {
  const auto item = std::find_if(tray_.begin(), tray_.end(), [&](const KxTrayItem* known) {
    return known->IsVisible() && !known->key().isEmpty() && text::equalNoCase(known->key().view(), key);
  });
  return item == tray_.end() ? nullptr : *item;
}

bool StatusBar::take(const Step& step) {
  const bool isRight = step.verb == L"rclick";
  if ((!isRight && step.verb != L"click") || !IsWindowEnabled(Host::current().frame.handle())) return false;
  KxTrayItem* item = itemNamed(step.argument);
  if (!item) return false;
  isRight ? item->OnRButtonDown(0, {}) : item->OnLButtonDown(0, {});
  return true;
}

bool StatusBar::showBalloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control) {
  if (std::find(tray_.begin(), tray_.end(), item) == tray_.end()) return false;
  std::erase_if(balloons_, [](const auto& balloon) { return !balloon->isOpen(); });
  Balloon& balloon = *balloons_.emplace_back(std::make_unique<Balloon>(item, control));
  return balloon.Create(0) && (balloon.show(), true);
}

bool KxTrayItem::ShowBubbleWindow(const KxTrayItemBubbleWindowControl& control) {
  return Host::current().applicationStatusBar.showBalloon(this, control);
}

KxApStatusBar* kxedGetApplicationStatusBar() { return Host::current().statusBarPart; }
