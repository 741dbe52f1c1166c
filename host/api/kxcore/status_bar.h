#pragma once

#include "kxbase/string.h"

class KxTrayItem;

// A part of the status bar with a text of its own.
struct KxPane {
  KxString name;
  KxString text = {};
  int leastWidth = 0;  // in pixels
  int mostWidth = 0;
  bool isVisible = true;
};

// The bar at the lower edge of the main window, with a tray of small pictures at its end.
class KxApStatusBar {
 public:
  virtual ~KxApStatusBar();
  virtual void showTraySettings() = 0;

  // Counted from the left; null when there are fewer.
  virtual KxPane* pane(int index) = 0;
  // The pane stays the caller's, who has to remove it.
  virtual void insert(int index, KxPane& pane, bool updateNow) = 0;
  virtual void remove(KxPane& pane, bool updateNow) = 0;

  // The item stays its maker's, who removes it before he deletes it.
  virtual void add(KxTrayItem* item, bool update) = 0;
  // Closes the item's balloon too, which tells of that.
  virtual void remove(KxTrayItem* item, bool update) = 0;
};

// Null when there is none.
KxApStatusBar* kxedGetApplicationStatusBar();
