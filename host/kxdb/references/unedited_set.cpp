/*
 * Tells whether the working set of a reference edit is still what it was when noteUnedited last
 * ran for it. That call stores a packed copy of the objects and of what they own; isUnedited
 * gathers the same list again and compares the two in order. Without a stored list the answer is
 * no.
 */
#include "host/kxdb/references/unedited_set.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/packed_record.h"
#include "host/kxdb/references/edited_names.h"
#include "host/kxdb/references/edited_objects.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/block.h"
#include "kxdb/dimension_association.h"

namespace {

// With all that they consist of, in drawing order.
using Objects = std::vector<std::pair<KxDbObjectId, PackedRecord>>;

// What dimensions and tables are drawn with follows from them.
void add(Objects& objects, KxDbObjectId id) {
  const auto* object = liveObject<KxDbObject>(id);
  if (!object || object->isKindOf(KxDbBlockTableRecord::desc())) return;
  objects.emplace_back(id, *object);
  // Only owned ids are followed, so objects that are merely referred to stay outside the
  // comparison.
  for (const StoredValue& value : ObjectRecord(*object).values)
    if (const auto* part = std::get_if<StoredId>(&value); part && part->isOwned()) add(objects, part->id);
}

Objects objectsOf(const KxDbReferenceEdit& edit) {
  Objects objects;
  for (const KxDbObjectId id : edit.workingSet()) add(objects, id);
  return objects;
}

// Dimensions have been brought to where their geometry is, since they came.
bool isSame(const Objects::value_type& one, const Objects::value_type& other) {
  if (one.first != other.first || one.second == other.second) return one.first == other.first;
  const bool isAssociation = one.first.objectClass() == KxDbDimAssoc::desc();
  // Unpacked only when the packed forms differ, for values that are nearly the same still count as
  // equal.
  const std::vector<StoredValue> before = one.second.unpacked().values, now = other.second.unpacked().values;
  return std::equal(before.begin(), before.end(), now.begin(), now.end(),
                    [&](const StoredValue& a, const StoredValue& b) {
                      // In an association two doubles match whatever their values are; its other
                      // values must still agree.
                      const bool isPlace = std::holds_alternative<double>(a) && a.index() == b.index();
                      return (isAssociation && isPlace) || isNearlySame(a, b);
                    });
}

struct UneditedSets {
  std::map<KxDbObjectId, Objects> ofEdits;
};

}  // namespace

void noteUnedited(const KxDbReferenceEdit& edit) {
  Host::current().part<UneditedSets>().ofEdits[edit.objectId()] = objectsOf(edit);
}

bool isUnedited(const KxDbReferenceEdit& edit) {
  const auto& known = Host::current().part<UneditedSets>().ofEdits;
  const auto before = known.find(edit.objectId());
  // An edit that was saved or has brought names along counts as edited, even if its objects are
  // unchanged.
  if (before == known.end() || isSavedInFile(edit.objectId()) ||
      !editedNamesOf(edit.objectId()).cameAlong(true).empty())
    return false;
  const Objects now = objectsOf(edit);
  // An object added, removed or moved in the order makes the lists unequal.
  return std::equal(before->second.begin(), before->second.end(), now.begin(), now.end(), isSame);
}
