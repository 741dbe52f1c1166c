#include "fields/object_picking.h"

#include "access/host_access.h"
#include "access/missed_pick.h"
#include "access/working_drawing.h"
#include "dialogs/hidden_dialog.h"
#include "kxbase/status.h"
#include "kxcore/entity_picking.h"
#include "kxcore/general_services.h"
#include "kxdb/database.h"
#include "kxdb/entity_name.h"
#include "kxdb/viewport.h"

namespace {

// On paper, what bounds a viewport stands for it.
KxDbObjectId orItsViewport(KxDbObjectId picked) {
  const KxDbDatabase* drawing = workingDrawing();
  if (!drawing || drawing->currentSpaceId() == drawing->modelSpaceId()) return picked;
  const KxDbObjectPointer<KxDbEntity> entity(picked);
  if (!entity) return picked;
  for (const KxDbObjectId& id : hostGeneralServices()->viewportsBeside(entity.get()))
    if (const KxDbObjectPointer<KxDbViewport> viewport(id);
        viewport && viewport->nonRectClipEntityId() == picked)
      return id;
  return picked;
}

}  // namespace

KxDbObjectId pickFieldObject(CKdUiBaseDialog& dialog) {
  const HiddenDialog hidden(dialog);
  for (;;) {
    KxGdsName name;
    KxGePoint3d point;
    KxDbObjectId picked;
    const int status = kxedEntSel(nullptr, name, point);
    if (status == RTNORM && kxdbGetObjectId(picked, name) == Kstx::eOk && picked.isValid())
      return orItsViewport(picked);
    if (status != RTNORM && !(status == RTERROR && hasMissed())) return {};
  }
}
