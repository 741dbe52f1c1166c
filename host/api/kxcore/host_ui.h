#pragma once

#include "win/gdi.h"

// The bars and panels of the host's main window.
class CVrHostUi {
 public:
  virtual ~CVrHostUi();
  virtual void showInterfaceBars(bool show) = 0;
  // Of the table that the host draws its own windows with.
  virtual COLORREF interfaceColor(int number) const = 0;
  // How objects are marked that a pick would choose; below 0 they aren't for now.
  virtual short pickPreview() const = 0;
  virtual void setPickPreview(short mode) = 0;
};
