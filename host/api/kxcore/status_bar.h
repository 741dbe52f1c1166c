#pragma once

// The bar at the lower edge of the main window.
class KxApStatusBar {
 public:
  virtual ~KxApStatusBar();
  virtual void showTraySettings() = 0;
};

// Null when there is none.
KxApStatusBar* kxedGetApplicationStatusBar();
