/*
 * Implements two window interfaces: one for adding and removing message hooks, the other merely
 * remembering the clean screen flag without touching a window.
 */
#pragma once

#include "kxcore/main_window.h"

class MessageFilters : public CVrMessageFilters {
 public:
  void add(Hook hook) override;
  void remove(Hook hook) override;
};

class MainWindow : public CVrMainWindow {
 public:
  bool isCleanScreen() const override { return isClean_; }
  void setCleanScreen(bool clean) override { isClean_ = clean; }

 private:
  bool isClean_ = false;
};
