#pragma once

#include "kxbase/string.h"
#include "win/menus.h"

class KxTrayItem;

// A part of the status bar with a text of its own.
struct KxPane {
  KxString name;
  KxString text = {};
  int leastWidth = 0;  // in pixels
  int mostWidth = 0;
  bool isVisible = true;
  int id = 0;  // of those that others look for
};

constexpr int kPerformancePane = 53;  // tells of slow graphics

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
  // -1 when there is none.
  virtual int findPane(int id) const = 0;

  virtual int itemCount() const = 0;
  // The item stays its maker's, who removes it before he deletes it.
  virtual void insert(int index, KxTrayItem* item, bool update) = 0;
  // Closes the item's balloons too, which tell of that.
  virtual void remove(KxTrayItem* item, bool update) = 0;
  // -1 when it isn't there.
  virtual int find(const KxTrayItem* item) const = 0;
  virtual void closeBalloons(const KxTrayItem* item) = 0;

  // From an item's own points to those of the screen.
  virtual void toScreen(const KxTrayItem* item, POINT& point) const = 0;
  // Answers the chosen entry's id, or 0.
  virtual int showContextMenu(HMENU menu, const POINT& at) = 0;
};

// Null when there is none.
KxApStatusBar* kxedGetApplicationStatusBar();
