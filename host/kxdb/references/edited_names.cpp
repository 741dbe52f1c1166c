/*
 * Remembers how the styles and similar objects that edited copies use looked when the edit began,
 * and later tells which of them differ. The constructor splits the targets of a clone mapping:
 * what was cloned becomes a guest, and what the drawing had already is its own. Each is kept with
 * an ObjectRecord, and a change is found by making a new record and comparing the two. Objects
 * that are gone by then are left out of the answers.
 */
#include "host/kxdb/references/edited_names.h"

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/registered_application.h"

namespace {

// Blocks and data links find their way back by what they show.
bool isStyleOrLike(const KxDbObject& object) {
  // These have to be refused before the next test, which takes symbol table records in general.
  if (object.isKindOf(KxDbBlockTableRecord::desc()) || object.isKindOf(KxDbRegAppTableRecord::desc()) ||
      object.isKindOf(KxDbDataLink::desc()))
    return false;
  if (object.isKindOf(KxDbSymbolTableRecord::desc())) return true;
  const auto* dictionary = liveObject<KxDbDictionary>(object.ownerId());
  // An entry counts only if its dictionary lies directly in the named objects dictionary, not
  // deeper.
  return dictionary && dictionary->ownerId() == object.database()->namedObjectsDictionaryId();
}

bool isChanged(const KxDbObject& object, const ObjectRecord& before) {
  return !(ObjectRecord(object) == before);
}

}  // namespace

EditedNames::EditedNames(const KxDbIdMapping& copies) {
  for (const auto& [original, pair] : copies.pairs())
    if (const auto* object = liveObject<KxDbObject>(pair.value); object && isStyleOrLike(*object))
      (pair.isCloned ? guests_ : own_).emplace(pair.value, *object);
}

std::vector<KxDbObjectId> EditedNames::cameAlong(bool onlyChanged) const {
  std::vector<KxDbObjectId> ids;
  for (const auto& [id, before] : guests_)
    if (const auto* object = liveObject<KxDbObject>(id);
        object && (!onlyChanged || isChanged(*object, before)))
      ids.push_back(id);
  return ids;
}

std::vector<KxString> EditedNames::changedHere() const {
  std::vector<KxString> names;
  for (const auto& [id, before] : own_)
    if (const auto* object = liveObject<KxDbObject>(id); object && isChanged(*object, before))
      names.push_back(nameInDrawing(id));
  return names;
}

namespace {

struct NamesOfEdits {
  std::map<KxDbObjectId, EditedNames> all;
};

}  // namespace

// An edit that has no entry yet gets an empty EditedNames.
EditedNames& editedNamesOf(KxDbObjectId edit) { return Host::current().part<NamesOfEdits>().all[edit]; }
