/*
 * Writes chosen objects of a drawing into a new drawing, together with the header variables and
 * what those refer to. copyInto clones the objects into the new model space and carries the
 * variables over; wblock then sets what must differ from the source.
 */
#include "host/kxdb/copied_relations.h"
#include "host/kxdb/deep_clone.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/successors.h"
#include "host/kxdb/header.h"
#include "host/kxdb/user_axes.h"
#include "kxdb/database.h"

namespace {

// Without the tables, which a drawing has for itself.
ObjectRecord variablesOf(const KxDbDatabase& drawing) {
  ObjectRecord variables(headerOf(drawing));
  variables.translate(
      [](const StoredId& reference) { return reference.isOwned() ? KxDbObjectId() : reference.id; });
  return variables;
}

Kstx::ErrorStatus copyInto(KxDbDatabase& made, const KxDbDatabase& source, const KxArray<KxDbObjectId>& ids,
                           KxDbIdMapping& mapping) {
  DeepClone work(const_cast<KxDbDatabase*>(&source), &made, mapping, SameNames::Replaced);
  for (const KxDbObjectId& id : ids) {
    // The first unfit id ends the work; wblock then drops the half-made drawing and leaves output
    // untouched.
    if (id.isErased()) return Kstx::eWasErased;
    if (id.database() != &source) return Kstx::eWrongDatabase;
    const Kstx::ErrorStatus status = work.copyInto(made.modelSpaceId(), id, true);
    if (status != Kstx::eOk) return status;
  }
  ObjectRecord variables = variablesOf(source);
  // The order matters: what the variables refer to is cloned first, and only after finish are
  // their ids translated to those of the copies.
  work.bringUsed(variables, {});
  work.finish();
  work.translate(variables);
  return KxDbObjectPointer<KxDbHeader>(made.state().header, KxDb::kForWrite)->takeVariables(variables);
}

}  // namespace

Kstx::ErrorStatus KxDbDatabase::wblock(KxDbDatabase*& output, const KxArray<KxDbObjectId>& ids,
                                       const KxGePoint3d& basePoint) const {
  auto made = std::make_unique<KxDbDatabase>();
  KxDbIdMapping mapping;
  const Kstx::ErrorStatus status = copyInto(*made, *this, ids, mapping);
  if (status != Kstx::eOk) return status;
  keepRelations(mapping, made->modelSpaceId());
  rememberNamedOriginals(*this, mapping);
  // From here on, values just taken over from the source are replaced, so this must follow
  // copyInto.
  made->setTilemode(true);
  UserAxes axes(*this);
  axes.isOfPaper = false;  // where the copies stand now
  axes.applyTo(*made);
  made->setInsbase(basePoint);
  // Of the source's contents; the next regeneration finds its own.
  made->setExtmin(kKxDbNoExtmin);
  made->setExtmax(kKxDbNoExtmax);
  made->setPextmin(kKxDbNoExtmin);
  made->setPextmax(kKxDbNoExtmax);
  // Comes after all the changes above, so that the new drawing starts with an empty journal and
  // counts as unmodified.
  made->state().journal.discard();
  made->state().dbmod = 0;
  // The caller owns the new drawing from here on.
  output = made.release();
  return status;
}
