#pragma once

#include <memory>
#include <set>
#include <vector>

#include "host/frame/host_window.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_surface.h"
#include "kxcore/message_filter.h"
#include "kxdb/reactor.h"

class Document;

class DrawingView : public CVrInputCenter,
                    public CVrViewDevice,
                    public CVrModalLoop,
                    private KxDbDatabaseReactor {
 public:
  explicit DrawingView(Document& document);
  ~DrawingView() override;
  DrawingView(const DrawingView&) = delete;
  DrawingView& operator=(const DrawingView&) = delete;

  CVrViewDevice* viewDevice() override { return devicePart; }
  IKstxDrawingSurface* drawingSurface() override { return surfacePart; }
  bool canBeAccelerated() const override { return canAccelerate; }
  void setAccelerated(bool on) override { accelerated = on; }
  KxDbDatabase* viewDatabase() override;
  KxApDocument* viewDocument() override;
  HWND viewWindow() override { return window_.handle(); }
  bool acceptsApplicationContext() const override { return acceptsApplication; }
  bool prefersCommandLine() const override;
  bool hasOwnInput() const override { return ownInput; }

  void setMessageFilter(CVrMessageFilter* filter) override;
  CVrMessageFilter* messageFilter() const override {
    return filters_.empty() ? nullptr : filters_.back().get();
  }
  bool handleViewMessage(const MSG& message) override;
  CVrModalLoop* modalLoop() override { return this; }
  void run() override;
  void endModalLoop() override;
  LRESULT handleMessage(const MSG& message);

  void setInputSwitch(bool on) override { inputSwitch = on; }
  void setInteractionMode(int mode) override;
  void setViewSwitch1(bool on) override { setSwitch(1, on); }
  void setViewSwitch2(bool on) override { setSwitch(2, on); }
  void setViewSwitch3(bool on) override { setSwitch(3, on); }
  void setViewSwitch4(bool on) override { setSwitch(kKeepsViewport, on); }
  void setViewSwitch5(bool on) override { setSwitch(5, on); }
  void setViewSwitch6(bool on) override { setSwitch(6, on); }
  void setViewportPick(bool on) override;
  bool isBusy() const override { return busy; }
  void refreshView(bool regenerate) override;
  void syncInputPoint(const KxGePoint3d& point) override;
  void setCursorPoint(const KxGePoint3d& point) override { cursorPoint = point; }
  void notifyInput(KxEdInputNotice& notice) override;
  bool hasActiveCursor() const override { return activeCursor; }

  bool coalescesUpdates() const override { return coalescing; }
  UINT updateRequestMessage() const override { return kUpdateRequest; }
  UINT deferredUpdateMessage() const override { return kDeferredUpdate; }
  bool isReadyForUpdate() const override { return readyForUpdate; }

  // Draws what the user drags in front of the drawing.
  void showDragged(KxGiDrawable& drawable);

  std::vector<Picture::Element> dragged;

 private:
  static constexpr int kKeepsViewport = 4;  // of the switches
  static constexpr UINT kUpdateRequest = WM_USER + 101, kDeferredUpdate = WM_USER + 102;

  void setSwitch(int number, bool on);
  void point(const MSG& message);
  void resize(const KxGsPixelRect& before, const POINT& size);
  // Undo and redo also take the views back. On a sheet, who changes a viewport changes what it shows.
  void showKept(const KxDbDatabase* database, const KxDbObject* object);
  void objectModified(const KxDbDatabase* database, const KxDbObject* object) override {
    showKept(database, object);
  }
  void objectUnAppended(const KxDbDatabase* database, const KxDbObject* object) override {
    showKept(database, object);
  }
  void objectReAppended(const KxDbDatabase* database, const KxDbObject* object) override {
    showKept(database, object);
  }
  void objectErased(const KxDbDatabase* database, const KxDbObject* object, bool) override {
    showKept(database, object);
  }

  Document& document_;
  const HostWindow window_;
  std::vector<std::unique_ptr<CVrMessageFilter>> filters_;
  LPARAM pressedAt_ = 0;          // where the left button went down
  std::vector<bool> loopsEnded_;  // of the loops that run, each inside the one before it

 public:
  DrawingSurface surface;
  // A part that is set to null is missing.
  CVrViewDevice* devicePart = this;
  IKstxDrawingSurface* surfacePart = &surface;
  bool acceptsApplication = true;
  bool commandLinePreferred = false;
  bool ownInput = false;

  std::set<int> switches = {6};  // those that are on
  bool inputSwitch = true;
  KxGePoint3d cursorPoint;
  bool activeCursor = true;
  bool canAccelerate = true;
  bool accelerated = false;
  bool busy = false;
  bool coalescing = true;
  bool readyForUpdate = true;
};
