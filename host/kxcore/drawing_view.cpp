/*
 * Sets up a document's view as a child window of the host's frame with a surface on it, and finds
 * the surface of the current document. That search goes from document to context, view and device.
 */
#include "host/kxcore/drawing_view.h"

#include "host/host.h"

CVrViewDevice::~CVrViewDevice() = default;
CVrInputCenter::~CVrInputCenter() = default;

DrawingView::DrawingView(Document& document)
    : document_(document),
      window_({.parent = Host::current().frame.handle(),
               .style = WS_CHILD | WS_VISIBLE,
               .place = {20, 60, 1220, 860}}),
      surface(document, window_.handle()) {}

KxDbDatabase* DrawingView::viewDatabase() { return document_.database.get(); }
KxApDocument* DrawingView::viewDocument() { return &document_; }

// Any link of the chain may be missing, and the answer is then null, so callers must check it.
IKstxDrawingSurface* kxedGetCurDrawingSurface() {
  KxApDocument* document = Host::current().documents.currentDocument();
  CVrDocContext* context = document ? document->documentViewContextOf() : nullptr;
  CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  return device ? device->drawingSurface() : nullptr;
}
