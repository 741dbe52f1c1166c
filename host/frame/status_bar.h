#pragma once

#include <memory>
#include <vector>

#include "kxcore/status_bar.h"
#include "kxcore/tray_item.h"

class Balloon;

class StatusBar : public KxApStatusBar {
 public:
  StatusBar();
  ~StatusBar() override;

  void showTraySettings() override;
  KxPane* pane(int index) override;
  void insert(int index, KxPane& pane, bool updateNow) override;
  void remove(KxPane& pane, bool updateNow) override;
  void add(KxTrayItem* item, bool update) override;
  void remove(KxTrayItem* item, bool update) override;

  bool showBalloon(const KxTrayItem* item, const KxTrayItemBubbleWindowControl& control);
  const std::vector<KxTrayItem*>& tray() const { return tray_; }

  const std::vector<KxPane*>& panes() const { return panes_; }

 private:
  KxPane coordinates_{.name = L"Coordinates"};
  KxPane modes_{.name = L"Modes"};
  KxPane scale_{.name = L"Scale"};
  std::vector<KxPane*> panes_{&coordinates_, &modes_, &scale_};
  std::vector<KxTrayItem*> tray_;
  std::vector<std::unique_ptr<Balloon>> balloons_;  // also some that are closed, which may still be at work
};
