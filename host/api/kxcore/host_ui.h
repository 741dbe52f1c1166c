#pragma once

// The bars and panels of the host's main window.
class CVrHostUi {
 public:
  virtual ~CVrHostUi();
  virtual void showInterfaceBars(bool show) = 0;
};
