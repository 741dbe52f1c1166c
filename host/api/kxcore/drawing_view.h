#pragma once

#include "kxcore/input_state.h"
#include "kxgs/view.h"
#include "win/messages.h"

class CVrMessageFilter;
class KxApDocument;
class KxDbDatabase;
class KxGiDrawable;
class KxGsSlidePlayer;

// A cursor that spans a rectangle from its first to its second point, and a plain one.
constexpr int kRectangleCursor = 1;
constexpr int kPlainCursor = 7;
// The pan anchor that means none.
constexpr POINT kNoPanAnchor{2147483647, 2147483647};

// Drawables that a surface shows in front of the drawing, by what ends their being shown.
constexpr int kSlideGroup = 14;  // the next redraw
constexpr int kToolGroup = 29;   // only the command that shows them
// A text that is edited in place, in layers; its caret and what is selected have one of their own. While they
// are shown anew, the layers come without the group.
constexpr int kEditGroup = 30;
constexpr int kMarkLayer = 1;

// Where a drawing view shows its drawing.
class IKstxDrawingSurface {
 public:
  virtual ~IKstxDrawingSurface();

  virtual KxGsView* gsView() = 0;
  // The one that shows the layout as a whole.
  virtual KxGsView* layoutGsView() = 0;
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

  virtual void redrawSurface() = 0;
  virtual void resetSurface(int view, int options) = 0;
  virtual void update() = 0;
  virtual void paintNow() = 0;

  // While the surface is interactive, speed goes before quality.
  virtual void setInteractive(bool on) = 0;
  virtual void finishInteractiveDisplay(int options) = 0;

  // Where the surface lies in its window.
  virtual void getViewport(KxGsPixelRect& place) const = 0;
  virtual void setViewport(const KxGsPixelRect& place) = 0;

  // Both answer whether the view could be changed.
  virtual bool panByPixels(const POINT& offset, int options) = 0;
  virtual bool zoomAtPixel(const POINT& at, double factor, int options) = 0;
  // The pan that the surface shows while it lasts.
  virtual void setPanMode(bool on) = 0;
  virtual void setPanAnchor(const POINT& at) = 0;
  virtual void setPanPoint(const POINT& at) = 0;

  virtual void beginCursorDraw() = 0;
  virtual void endCursorDraw() = 0;
  virtual void drawCursor() = 0;
  virtual void setCursorShape(int kind, const KxGePoint3d& p1, const KxGePoint3d& p2, const KxGePoint3d& p3,
                              int options, int color) = 0;

  // The surface is one of the drawable's users until it no longer shows it. One that it shows already is
  // drawn anew.
  virtual void addTransient(KxGiDrawable* drawable, int group, int options) = 0;
  virtual void removeTransient(KxGiDrawable* drawable, int options) = 0;
  // Around changes that are to be seen at once.
  virtual void beginTransients() = 0;
  virtual void endTransients() = 0;
  // Whether the surface only shows them when it is updated.
  virtual bool hasPendingRedraw() const = 0;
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
  // Whether the graphics card can draw it, and does.
  virtual bool canBeAccelerated() const = 0;
  virtual void setAccelerated(bool on) = 0;
};

class CVrModalLoop {
 public:
  virtual ~CVrModalLoop();
  // Gives the view's messages to its filter until the loop is ended.
  virtual void run() = 0;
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
  // Whether it waits for the user's input itself while something in it is edited.
  virtual bool hasOwnInput() const = 0;

  // The filter belongs to the view, and goes when none is set; the one that was there before it then comes
  // back.
  virtual void setMessageFilter(CVrMessageFilter* filter) = 0;
  // The one that is set now; null when there is none.
  virtual CVrMessageFilter* messageFilter() const = 0;
  // What the view itself does with a message, for a filter that lets it; answers whether that was anything.
  virtual bool handleViewMessage(const MSG& message) = 0;
  virtual CVrModalLoop* modalLoop() = 0;
  // Of the innermost loop that runs.
  virtual void endModalLoop() = 0;

  // Whether what the user types reaches the view.
  virtual void setInputSwitch(bool on) = 0;
  virtual void setInteractionMode(int mode) = 0;
  virtual void setViewSwitch1(bool on) = 0;
  virtual void setViewSwitch2(bool on) = 0;
  virtual void setViewSwitch3(bool on) = 0;
  // While it is on, the current viewport stays current wherever the user presses.
  virtual void setViewSwitch4(bool on) = 0;
  virtual void setViewSwitch5(bool on) = 0;
  virtual void setViewSwitch6(bool on) = 0;
  // While it is on, a press in another viewport of model space only goes there.
  virtual void setViewportPick(bool on) = 0;
  // A busy view mustn't be refreshed now.
  virtual bool isBusy() const = 0;
  virtual void refreshView(bool regenerate) = 0;
  virtual void syncInputPoint(const KxGePoint3d& point) = 0;
  virtual void setCursorPoint(const KxGePoint3d& point) = 0;
  virtual void notifyInput(KxEdInputNotice& notice) = 0;
  virtual bool hasActiveCursor() const = 0;

  // Whether a filter may put many requests for an update together, and the messages that ask for it.
  virtual bool coalescesUpdates() const = 0;
  virtual UINT updateRequestMessage() const = 0;
  virtual UINT deferredUpdateMessage() const = 0;
  virtual bool isReadyForUpdate() const = 0;
};

// The current document's; null when there is none.
IKstxDrawingSurface* kxedGetCurDrawingSurface();
// Shows what has changed until now.
void kxedUpdateDisplay();
