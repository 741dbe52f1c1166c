/*
 * Declares the surface that a document's view draws on, with the drawables shown on it for a time
 * and the state of its magnifier. It reads the document at each replay but owns neither the
 * document nor the window.
 */
#pragma once

#include <vector>

#include "kxcore/drawing_view.h"

class Document;

class DrawingSurface : public IKstxDrawingSurface {
 public:
  DrawingSurface(const Document& document, HWND window);
  ~DrawingSurface() override;

  KxGsView* gsView() override { return viewPart; }
  HWND windowHandle() override { return window_; }
  bool displayModeFlag() const override { return displayMode; }

  void refresh(const KxGsPixelRect* region, bool immediate) override;
  void refreshView(int view, int options) override;
  void redraw(int options) override;
  void redrawAll() override;
  void regen(int options) override;
  void regenAll(bool all) override;

  void addTransient(KxGiDrawable* drawable, int group, int options) override;
  void removeTransient(KxGiDrawable* drawable, int options) override;
  void replay(KxGsSlidePlayer* player, int options) override;
  // Shows no slides any more.
  void dropSlides();

  bool magnifierShown() const override { return magnifierState_ != 0; }
  void setMagnifierState(int state) override;
  void startMagnifier(int x, int y, int size, bool flagA, bool flagB, int fade) override;
  void setMagnifierView(const POINT& point, double factor, KxGsView* view) override;
  void toMagnifierPoint(int& x, int& y) override;
  void moveMagnifier(int x, int y) override;

  KxGsViewEx view;
  // What gsView hands out. It is apart from the view itself, so pointing it elsewhere doesn't
  // disturb replay, which uses the view directly.
  KxGsView* viewPart = &view;
  bool displayMode = false;

 private:
  // The pointer stands for a reference that addTransient took. Whoever erases an entry has to
  // release it.
  struct Transient {
    KxGiDrawable* drawable;
    int group;
  };

  // Kept by reference, so the document must outlive the surface.
  const Document& document_;
  HWND window_;
  std::vector<Transient> transients_;
  int magnifierState_ = 0;
};
