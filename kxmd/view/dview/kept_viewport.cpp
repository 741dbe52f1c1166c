/*
 * Clones the current viewport on construction and copies the clone back later into the object with
 * the same id, even if another viewport is current by then.
 */
#include "view/dview/kept_viewport.h"

#include "access/host_access.h"
#include "access/object_access.h"
#include "access/working_drawing.h"
#include "kxcore/general_services.h"

KxDbObjectId currentViewportId() {
  const KxDbDatabase* drawing = workingDrawing();
  const KxEdGeneralServices* services = hostGeneralServices();
  return drawing && services ? services->currentViewport(drawing) : KxDbObjectId();
}

KeptViewport::KeptViewport() : id_(currentViewportId()) {
  const KxDbObjectPointer<KxDbObject> viewport(id_);
  if (viewport) copy_ = KxDbObjectPointer<KxDbObject>(viewport->clone());
}

void KeptViewport::restore() const {
  const auto viewport = openObjectSafe(id_, KxDb::kForWrite);
  // Without a clone or an open viewport nothing is written.
  if (viewport && copy_) viewport->copyFrom(copy_.get());
}
