/*
 * Declares the view of one document, which is both the center for its input and the device that
 * gives its surface. The parts it hands out go through pointers that can be changed, while the
 * window and the surface themselves stay.
 */
#pragma once

#include "host/kxcore/drawing_surface.h"
#include "host/kxcore/host_window.h"

class Document;

class DrawingView : public CVrInputCenter, public CVrViewDevice {
 public:
  explicit DrawingView(Document& document);

  CVrViewDevice* viewDevice() override { return devicePart; }
  IKstxDrawingSurface* drawingSurface() override { return surfacePart; }
  KxDbDatabase* viewDatabase() override;
  KxApDocument* viewDocument() override;
  HWND viewWindow() override { return window_.handle(); }
  bool acceptsApplicationContext() const override { return acceptsApplication; }
  bool prefersCommandLine() const override { return commandLinePreferred; }

 private:
  Document& document_;
  // Must stay declared before the surface: members are made in the order of their declaration, and
  // the surface is made with this window's handle.
  const HostWindow window_;

 public:
  DrawingSurface surface;
  // A part that is set to null is missing.
  CVrViewDevice* devicePart = this;
  IKstxDrawingSurface* surfacePart = &surface;
  bool acceptsApplication = true;
  bool commandLinePreferred = false;
};
