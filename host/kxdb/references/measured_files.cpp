/*
 * Moves associative dimensions to the present geometry of external files. The drawings that are
 * shown are done first and the drawing itself last, while locked layers stay open throughout.
 * Changes to the shown drawings go unnoticed in either case; followFilesUnnoticed extends that to
 * the drawing itself.
 */
#include "host/kxdb/references/measured_files.h"

#include <vector>

#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "kxdb/database.h"
#include "kxdb/dimension_association.h"

namespace {

// A single snapped point with a handle path into an external file is enough; points of other kinds
// and empty slots are passed over.
bool measuresFile(const KxDbDimAssoc& association) {
  for (int i = 0; i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const KxDbPointRefPtr point = association.pointRef(i);
    const auto* snapped = dynamic_cast<const KxDbOsnapPointRef*>(point.get());
    if (snapped && !(snapped->getXrefHandles().isEmpty() && snapped->getXrefIntHandles().isEmpty()))
      return true;
  }
  return false;
}

void followFilesIn(KxDbDatabase& drawing) {
  // The ids are gathered before anything moves, so that changes made by moving can't disturb the
  // walk through the drawing's objects.
  std::vector<KxDbObjectId> following;
  for (const auto& [handle, id] : drawing.state().objects)
    if (const auto* association = liveObject<KxDbDimAssoc>(id); association && measuresFile(*association))
      following.push_back(id);
  for (const KxDbObjectId& id : following) moveToGeometry(id);
}

}  // namespace

void followFiles(KxDbDatabase& drawing) {
  if (drawing.state().externalFiles.empty()) return;
  const LockedLayersOpen all;
  for (const auto& [name, file] : drawing.state().externalFiles)
    if (KxDbDatabase* shown = file->drawing()) {
      const UnnoticedChange quiet(*shown);
      followFilesIn(*shown);
    }
  followFilesIn(drawing);
}

void followFilesUnnoticed(KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  followFiles(drawing);
}
