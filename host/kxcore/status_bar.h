/*
 * A status bar as an ordered list of pointers to panes, which starts with three of its own.
 */
#pragma once

#include <vector>

#include "kxcore/status_bar.h"

class StatusBar : public KxApStatusBar {
 public:
  void showTraySettings() override;
  KxPane* pane(int index) override;
  void insert(int index, KxPane& pane, bool updateNow) override;
  void remove(KxPane& pane, bool updateNow) override;

  const std::vector<KxPane*>& panes() const { return panes_; }

 private:
  KxPane coordinates_{.name = L"Coordinates"};
  KxPane modes_{.name = L"Modes"};
  KxPane scale_{.name = L"Scale"};
  /* Inserted panes aren't owned, so they must live until they are removed. */
  std::vector<KxPane*> panes_{&coordinates_, &modes_, &scale_};
};
