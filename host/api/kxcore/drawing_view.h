#pragma once

#include "kxgs/view.h"
#include "win/types.h"

class KxApDocument;
class KxDbDatabase;
class KxGiDrawable;
class KxGsSlidePlayer;

// Drawables that a surface shows in front of the drawing, by what ends their being shown.
constexpr int kSlideGroup = 14;  // the next redraw

// Where a drawing view shows its drawing.
class IKstxDrawingSurface {
 public:
  virtual ~IKstxDrawingSurface();

  virtual KxGsView* gsView() = 0;
  virtual HWND windowHandle() = 0;
  // Whether the surface keeps its picture up to date by itself.
  virtual bool displayModeFlag() const = 0;

  // The whole surface when no region is given.
  virtual void refresh(const KxGsPixelRect* region, bool immediate) = 0;
  virtual void refreshView(int view, int options) = 0;
  virtual void redraw(int options) = 0;
  virtual void redrawAll() = 0;
  virtual void regen(int options) = 0;
  virtual void regenAll(bool all) = 0;

  // The surface is one of the drawable's users until it no longer shows it.
  virtual void addTransient(KxGiDrawable* drawable, int group, int options) = 0;
  virtual void removeTransient(KxGiDrawable* drawable, int options) = 0;
  // Tells the player all that the view shows.
  virtual void replay(KxGsSlidePlayer* player, int options) = 0;

  virtual bool magnifierShown() const = 0;
  virtual void setMagnifierState(int state) = 0;
  virtual void startMagnifier(int x, int y, int size, bool flagA, bool flagB, int fade) = 0;
  virtual void setMagnifierView(const POINT& point, double factor, KxGsView* view) = 0;
  virtual void toMagnifierPoint(int& x, int& y) = 0;
  virtual void moveMagnifier(int x, int y) = 0;
};

class CVrViewDevice {
 public:
  virtual ~CVrViewDevice();
  virtual IKstxDrawingSurface* drawingSurface() = 0;
};

// The view in which the user works on a drawing: its window, its picture and what the mouse does there.
class CVrInputCenter {
 public:
  virtual ~CVrInputCenter();
  virtual CVrViewDevice* viewDevice() = 0;
  virtual KxDbDatabase* viewDatabase() = 0;
  virtual KxApDocument* viewDocument() = 0;
  virtual HWND viewWindow() = 0;
  virtual bool acceptsApplicationContext() const = 0;
  // Whether commands ask on the command line rather than in dialogs.
  virtual bool prefersCommandLine() const = 0;
};

// The current document's; null when there is none.
IKstxDrawingSurface* kxedGetCurDrawingSurface();
