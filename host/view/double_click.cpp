/*
 * Starts editing the entity under a world point through the edit protocol registered for its
 * class. Nothing happens while a command runs, when nothing is hit, or when the class has no such
 * protocol.
 */
#include "host/view/double_click.h"

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/view/picking.h"
#include "kxcore/coordinates.h"
#include "kxcore/double_click.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"

KXRX_DEFINE_ABSTRACT(KxDbDoubleClickEdit, KxRxObject)

void editObjectAt(const KxDbDatabase& drawing, const KxGePoint3d& point) {
  if (Host::current().commandLine.isCommandActive()) return;
  // The search takes user coordinates.
  const std::vector<KxDbObjectId> path = entityPathAt(drawing, kxdbWcs2Ucs(point));
  if (path.empty()) return;
  const KxDbObjectPointer<KxDbEntity> entity(path.back());
  if (!entity) return;
  auto* protocol = static_cast<KxDbDoubleClickEdit*>(entity->isA()->getX(KxDbDoubleClickEdit::desc()));
  if (protocol) protocol->startEdit(entity.get());
}
