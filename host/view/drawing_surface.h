#pragma once

#include <optional>
#include <vector>

#include "host/kxgs/camera.h"
#include "host/view/surface_views.h"
#include "kxcore/drawing_view.h"
#include "kxgi/table_overlay.h"

class Document;

class DrawingSurface : public IKstxDrawingSurface {
 public:
  DrawingSurface(const Document& document, HWND window);
  ~DrawingSurface() override;

  KxGsView* gsView() override { return hasView ? &views.current() : nullptr; }
  KxGsView* layoutGsView() override { return &views.ofPaper(); }
  HWND windowHandle() override { return window_; }
  bool displayModeFlag() const override { return displayMode; }

  void refresh(const KxGsPixelRect* region, bool immediate) override;
  void refreshView(int view, int options) override;
  void redraw(int options) override;
  void redrawAll() override;
  void regen(int options) override;
  void regenAll(bool all) override;

  void redrawSurface() override;
  void resetSurface(int view, int options) override;
  void update() override;
  void paintNow() override;

  void setInteractive(bool on) override;
  void finishInteractiveDisplay(int options) override;

  void getViewport(KxGsPixelRect& place) const override { place = views.place(); }
  void setViewport(const KxGsPixelRect& place) override { views.setPlace(place); }

  bool panByPixels(const POINT& offset, int options) override;
  bool zoomAtPixel(const POINT& at, double factor, int options) override;
  void setPanMode(bool on) override;
  void setPanAnchor(const POINT& at) override;
  void setPanPoint(const POINT& at) override;

  void beginCursorDraw() override;
  void endCursorDraw() override;
  void drawCursor() override;
  void setCursorShape(int kind, const KxGePoint3d& p1, const KxGePoint3d& p2, const KxGePoint3d& p3,
                      int options, int color) override;

  void addTransient(KxGiDrawable* drawable, int group, int options) override;
  void removeTransient(KxGiDrawable* drawable, int options) override;
  void beginTransients() override;
  void endTransients() override;
  bool hasPendingRedraw() const override { return pendingRedraw; }
  void replay(KxGsSlidePlayer* player, int options) override;
  // Draws what stands in front of the drawing.
  void paint();
  // What is shown around a table whose cells are selected; null when there is nothing.
  const KxGiTableOverlay* overlayOf(KxDbObjectId table) const;
  // Shows no slides any more.
  void dropSlides();

  bool magnifierShown() const override { return magnifierState_ != 0; }
  void setMagnifierState(int state) override;
  void startMagnifier(int x, int y, int size, bool flagA, bool flagB, int fade) override;
  void setMagnifierView(const POINT& point, double factor, KxGsView* view) override;
  void toMagnifierPoint(int& x, int& y) override;
  void moveMagnifier(int x, int y) override;

  SurfaceViews views;
  bool hasView = true;
  std::wstring editLook;       // the text that is edited in place, as it was painted last
  std::wstring selectedCells;  // the same of a table
  bool displayMode = false;
  bool pendingRedraw = false;

 private:
  void paintOverlays();
  // A slide stands in front of one view of the drawing.
  void dropSlidesOfOtherViews();

  struct Transient {
    KxGiDrawable* drawable;
    int group;
  };

  const Document& document_;
  HWND window_;
  bool isInteractive_ = false;
  bool isPanning_ = false;
  std::vector<Transient> transients_;
  std::optional<Camera> slideCamera_;  // what was shown when the last slide came
  int magnifierState_ = 0;
};
