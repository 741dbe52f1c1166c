#pragma once

#include <memory>
#include <vector>

#include "kxcore/status_bar.h"
#include "kxcore/tray_item.h"

class Balloon;
struct Step;

class StatusBar : public KxApStatusBar {
 public:
  StatusBar();
  ~StatusBar() override;

  void showTraySettings() override;
  KxPane* pane(int index) override;
  void insert(int index, KxPane& pane, bool updateNow) override;
  void remove(KxPane& pane, bool updateNow) override;
  int findPane(int id) const override;
  int itemCount() const override { return static_cast<int>(tray_.size()); }
  void insert(int index, KxTrayItem* item, bool update) override;
  void remove(KxTrayItem* item, bool update) override;
  int find(const KxTrayItem* item) const override;
  void closeBalloons(const KxTrayItem* item) override;
  void toScreen(const KxTrayItem* item, POINT& point) const override;
  int showContextMenu(HMENU menu, const POINT& at) override;

  bool showBalloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control);
  const std::vector<KxTrayItem*>& tray() const { return tray_; }
  // Tells a person what the tray shows, when that has changed.
  void showTray();
  // "!click KEY" and "!rclick KEY" press an item of the tray; answers whether the step was for one.
  bool take(const Step& step);
  bool hasItem(std::wstring_view key) const { return itemNamed(key) != nullptr; }

  const std::vector<KxPane*>& panes() const { return panes_; }

 private:
  KxTrayItem* itemNamed(std::wstring_view key) const;

  KxPane coordinates_{.name = L"Coordinates"};
  KxPane modes_{.name = L"Modes"};
  KxPane scale_{.name = L"Scale"};
  KxPane performance_{.name = L"Performance", .id = kPerformancePane};
  std::vector<KxPane*> panes_{&coordinates_, &modes_, &scale_, &performance_};
  std::vector<KxTrayItem*> tray_;
  std::wstring shown_;
  std::vector<std::unique_ptr<Balloon>> balloons_;  // also some that are closed, which may still be at work
};
