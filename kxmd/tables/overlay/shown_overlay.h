#pragma once

#include "tables/overlay/overlay_drawable.h"

class IKstxDrawingSurface;

// How the view shows it.
constexpr int kWithFrame = 0, kWithoutFrame = 32;

// An overlay that a drawing view shows until it is hidden, or until its end.
class ShownOverlay {
 public:
  ShownOverlay() = default;
  ~ShownOverlay() { hide(); }
  ShownOverlay(const ShownOverlay&) = delete;
  ShownOverlay& operator=(const ShownOverlay&) = delete;

  // In the current view, as it is now.
  void show(int options);
  void hide();
  bool isShown() const { return surface_ != nullptr; }

  CTableCellDrawable drawable;

 private:
  IKstxDrawingSurface* surface_ = nullptr;
};
