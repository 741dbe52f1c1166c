#include "access/host_view.h"

#include "access/host_access.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/system.h"

CVrDocContext* contextOfWindow(HWND window) {
  CVrSystem* system = CVrSystem::instance();
  CVrFrameServices* frame = system ? system->vrFrameServices() : nullptr;
  KxApDocument* document = frame ? frame->documentOfWindow(window) : nullptr;
  return document ? document->documentViewContextOf() : nullptr;
}

CVrInputCenter* currentDrawingView() { return drawingViewOf(documentViewContext()); }

CVrInputCenter* drawingViewOf(CVrDocContext* context) {
  return context ? context->drawingView(true) : nullptr;
}

IKstxDrawingSurface* surfaceOf(CVrInputCenter* view) {
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  return device ? device->drawingSurface() : nullptr;
}

KxGsView* gsViewOf(CVrInputCenter* view) {
  IKstxDrawingSurface* surface = surfaceOf(view);
  return surface ? surface->gsView() : nullptr;
}

KxGsView* currentGraphicsView() { return gsViewOf(currentDrawingView()); }
