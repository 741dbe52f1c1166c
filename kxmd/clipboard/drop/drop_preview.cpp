#include "clipboard/drop/drop_preview.h"

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/preselection.h"
#include "access/working_drawing.h"
#include "kxbase/registry.h"
#include "kxbase/rx_object_impl.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/view_at_pixel.h"
#include "kxdb/associative_network.h"
#include "kxdb/block.h"
#include "kxgi/draw.h"
#include "win/keys.h"

namespace {

KxDbNetworkEvaluator* constraintService() {
  return KxDbNetworkEvaluator::cast(kxrxGetService(KxDbNetworkEvaluator::kNumber));
}

}  // namespace

CPreviewInterrupt::Mouse CPreviewInterrupt::mouse() {
  Mouse now;
  GetCursorPos(&now.at);
  now.left = GetAsyncKeyState(VK_LBUTTON);
  now.right = GetAsyncKeyState(VK_RBUTTON);
  return now;
}

int CPreviewInterrupt::check() {
  const Mouse now = mouse();
  return now.at.x != before_.at.x || now.at.y != before_.at.y || now.left != before_.left ||
         now.right != before_.right;
}

KxRxObject* CGrDatabasePreview::pseudoConstructor() { return new KxRxObjectImpl<CGrDatabasePreview>; }
RuntimeClass databasePreviewClass{L"CGrDatabasePreview", CGrDatabasePreview::pseudoConstructor};

KxRxClass* CGrDatabasePreview::isA() const { return databasePreviewClass.descriptor; }

void CGrDatabasePreview::setDatabase(std::unique_ptr<KxDbDatabase> drawing, const KxGePoint3d& basePoint) {
  drawing_ = std::move(drawing);
  basePoint_ = basePoint;
}

bool CGrDatabasePreview::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGeVector3d way = cursor_ - basePoint_;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing_ ? drawing_->modelSpaceId() : KxDbObjectId());
  if (!space || way.length() == 0) return true;
  KxGeMatrix3d ucsToWorld;
  kxdbUcsMatrix(ucsToWorld, workingDrawing());
  const KxGiModelTransform placed(draw->geometry(), ucsToWorld * KxGeMatrix3d::translation(way));
  CPreviewInterrupt interrupt;
  for (const KxDbObjectId& id : space->entityIds()) {
    if (draw->regenAbort() || interrupt.check()) break;
    if (const KxDbObjectPointer<KxDbEntity> entity(id); entity) draw->geometry().draw(*entity);
  }
  return true;
}

OwnObjectsDrag::OwnObjectsDrag() {
  const KxArray<KxDbObjectId> chosen = preselectedObjects();
  auto* service = constraintService();
  if (service && !chosen.isEmpty()) isWatched_ = service->beginObjectDrag(chosen);
}

OwnObjectsDrag::~OwnObjectsDrag() {
  if (auto* service = isWatched_ ? constraintService() : nullptr) service->endObjectDrag(isFinished_);
}

ShownPreview::ShownPreview(std::unique_ptr<KxDbDatabase> drawing, const KxGePoint3d& basePoint, bool isOwn)
    : preview_(static_cast<CGrDatabasePreview*>(CGrDatabasePreview::pseudoConstructor())),
      own_(isOwn ? std::make_unique<OwnObjectsDrag>() : nullptr) {
  preview_->setDatabase(std::move(drawing), basePoint);
}

ShownPreview::~ShownPreview() {
  if (IKstxDrawingSurface* surface = surfaceOf(drawingViewOf(contextOfWindow(window_))))
    surface->removeTransient(preview_, 0);
  preview_->release();
}

void ShownPreview::update(HWND window, const POINT& pixel) {
  if (pixel.x == pixel_.x && pixel.y == pixel_.y) return;
  IKstxDrawingSurface* surface = surfaceOf(drawingViewOf(contextOfWindow(window)));
  if (!surface) return;
  window_ = window;
  pixel_ = pixel;
  preview_->moveTo(pixelToUcs(window, pixel));
  surface->addTransient(preview_, kToolGroup, 0);
}

KxGePoint3d pixelToUcs(HWND window, const POINT& pixel) {
  CVrFrameServices* frame = hostFrameServices();
  KxApDocument* document = frame ? frame->documentOfWindow(window) : nullptr;
  KxGsView* view = document ? vrtfViewAtPixel(pixel, document) : nullptr;
  return view ? vrtfPixel2Ucs(pixel.x, pixel.y, view, document) : KxGePoint3d();
}
