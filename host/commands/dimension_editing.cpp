/*
 * Two commands that change dimensions already drawn. One takes a single chosen dimension and moves
 * its text to a given point or back to its default place. The other walks through the entities of
 * the current space and has the associations it finds evaluated anew. They share nothing but their
 * registration at the end.
 */
#include "host/commands/dimension_commands.h"
#include "host/commands/dimension_input.h"
#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"
#include "kxdb/dimension_association.h"
#include "kxdb/services.h"

namespace {

KxDbObjectPointer<KxDbDimension> chooseDimension() {
  const std::vector<KxDbObjectId> chosen =
      Host::current().selection.ask(true, L"Select objects: ", Selection::isOfKind<KxDbDimension>);
  // With nothing chosen a null id is opened, so the result is empty without a complaint. The
  // message is for a choice that can't be opened for writing.
  KxDbObjectPointer<KxDbDimension> dimension(chosen.empty() ? KxDbObjectId() : chosen.front(),
                                             KxDb::kForWrite);
  if (!dimension && !chosen.empty()) kxutComplain(L"The object is no dimension that can be changed.\n");
  return dimension;
}

void moveText() {
  KxGePoint3d location;
  KxDbObjectId id;
  // Only the id outlives this line, so the dimension isn't held open for writing while the user is
  // asked for a point.
  if (const auto dimension = chooseDimension()) id = dimension->objectId();
  if (id.isNull()) return;
  kxedInitGet(0, L"Home");
  const int status = kxedGetPoint(nullptr, L"Specify new location for dimension text or [Home]: ", location);
  const KxDbObjectPointer<KxDbDimension> dimension(id, KxDb::kForWrite);
  // The new place is raised along the normal to the depth of the old text, so the text stays in
  // its plane.
  if (dimension && status == RTNORM)
    dimension->setTextPosition(
        levelWith(dimension->textPosition(), kxdbUcs2Wcs(location), dimension->normal()));
  if (dimension && status == RTKWORD) dimension->useDefaultTextPosition();
}

// Has all dimensions of the space brought to where their geometry is now.
void updateAll() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(drawing->currentSpaceId())->entityIds()) {
    const auto* entity = liveObject<KxDbEntity>(id);
    const KxDbDimAssoc* found = entity ? associationOf(*entity) : nullptr;
    if (!found) continue;
    const KxDbObjectPointer<KxDbDimAssoc> association(found->objectId(), KxDb::kForWrite);
    auto* watcher = dynamic_cast<KxDbDimAssocWatcherPE*>(KxDbEvalWatcherPE::cast(association.get()));
    if (watcher) watcher->evaluate(association.get());
  }
}

}  // namespace

void addDimensionEditing(Commands& commands) {
  addOwnCommands(commands, {{L"DIMTEDIT", moveText}, {L"DIMREGEN", updateAll}});
}
