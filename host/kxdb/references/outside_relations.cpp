/*
 * Remembers the links from edited objects to things outside the edit, and ties them again
 * afterwards. The constructor must run before the edit, as it takes records of entities,
 * associations, dictionaries and fields while they are still whole. restore then compares the
 * present state with these records: leaders and fields get back what they have lost, while hatches
 * and dimensions are tied again only if their numbers are still the same.
 */
#include "host/kxdb/references/outside_relations.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_references.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/id_set.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_association.h"
#include "kxdb/hatch.h"
#include "kxdb/leader.h"

namespace {

// Points are laid out as three numbers among the others, in the order of the record. Values of
// other kinds are left out and so don't count as a change of place.
std::vector<double> numbersOf(const ObjectRecord& record) {
  std::vector<double> numbers;
  for (const StoredValue& value : record.values)
    if (const auto* number = std::get_if<double>(&value))
      numbers.push_back(*number);
    else if (const auto* point = std::get_if<KxGePoint3d>(&value))
      numbers.insert(numbers.end(), {point->x, point->y, point->z});
  return numbers;
}

// But for what the way to the drawing and back has cost.
bool isWhereItWas(const ObjectRecord& before, const KxDbObject& now) {
  const std::vector<double> one = numbersOf(before), other = numbersOf(ObjectRecord(now));
  return std::equal(one.begin(), one.end(), other.begin(), other.end(), [](double a, double b) {
    constexpr double kSame = 1e-9;
    // The tolerance grows with the size of the numbers: near 5,000,000 a difference of 0.005
    // passes, below 1 just 1e-9. Lists of different length count as changed.
    return std::abs(a - b) <= kSame * std::max({1.0, std::abs(a), std::abs(b)});
  });
}

// Filling from the outlines may yield another shape if these have changed meanwhile. Then the
// hatch gets back its state from before the attempt and lets go of its outlines. The id must be
// that of a live hatch.
void fillAgain(KxDbObjectId id, const KxArray<KxDbObjectId>& outlines) {
  const KxDbObjectPointer<KxDbHatch> hatch(id, KxDb::kForWrite);
  const ObjectRecord now(*hatch);
  if (hatch->fillOutlines(outlines) == Kstx::eOk && isWhereItWas(now, *hatch)) return;
  now.writeTo(*hatch);
  hatch->leaveOutlines();
}

void write(const ObjectRecord& record, KxDbObject& object) {
  object.setOwnerId(object.ownerId());  // undo needs to know it as it is now
  record.writeTo(object);
}

// From references to A and B, A and null counts as a loss. A and B is no change, and A and C is a
// new choice that must not be overwritten; so is a list of another length.
bool hasOnlyLost(const KxArray<KxDbFieldReference>& now, const KxArray<KxDbFieldReference>& before) {
  const auto isSame = [](const auto& a, const auto& b) { return a.id == b.id; };
  const auto isSameOrLost = [](const auto& a, const auto& b) { return a.id.isNull() || a.id == b.id; };
  return !std::equal(now.begin(), now.end(), before.begin(), before.end(), isSame) &&
         std::equal(now.begin(), now.end(), before.begin(), before.end(), isSameOrLost);
}

// What the record of an association leads to.
std::vector<KxDbObjectId> measuredBy(const ObjectRecord& association) {
  std::vector<KxDbObjectId> measured;
  for (const StoredValue& value : association.values)
    if (const auto* pointer = std::get_if<StoredId>(&value);
        pointer && pointer->kind == KxDbReference::SoftPointer && liveObject<KxDbEntity>(pointer->id))
      measured.push_back(pointer->id);
  return measured;
}

}  // namespace

OutsideRelations::OutsideRelations(const std::vector<KxDbObjectId>& edited) {
  const IdSet inside(edited.begin(), edited.end());
  const auto isOutside = [&](KxDbObjectId id) { return !inside.contains(id); };
  for (const KxDbObjectId id : edited) {
    const auto* entity = liveObject<KxDbEntity>(id);
    if (!entity) continue;
    for (const KxDbField* field : fieldsOf(*entity)) fields_.emplace(field->objectId(), asWritten(*field));
    if (const auto* leader = liveObject<KxDbLeader>(id)) texts_.emplace(id, leader->annotationObjId());
    Following following;
    if (const auto* hatch = liveObject<KxDbHatch>(id)) following.outlines = hatch->followedOutlines();
    // One outline outside is enough to keep the whole list, since the hatch is filled from all of
    // them together. If none is outside, there is nothing to tie again.
    if (std::none_of(following.outlines.begin(), following.outlines.end(), isOutside))
      following.outlines.removeAll();
    if (const KxDbDimAssoc* association = associationOf(*entity)) {
      following.associated = ObjectRecord(*association);
      const std::vector<KxDbObjectId> measured = measuredBy(following.associated);
      if (std::any_of(measured.begin(), measured.end(), isOutside))
        following.association = association->objectId();
    }
    // What follows nothing outside needs no record, and restore doesn't count it as freed either.
    if (following.outlines.isEmpty() && following.association.isNull()) continue;
    following.before = ObjectRecord(*entity);
    if (const auto* dictionary = liveObject<KxDbDictionary>(entity->extensionDictionary()))
      following.dictionary = ObjectRecord(*dictionary);
    following_.emplace(id, following);
  }
}

OutsideRelations::Field OutsideRelations::asWritten(const KxDbField& field) {
  Field written;
  written.before = ObjectRecord(field);
  written.code = takeReferences(field.getFieldCode(), written.objects);
  return written;
}

int OutsideRelations::restore() const {
  int freed = 0;
  for (const auto& [id, text] : texts_)
    if (const KxDbObjectPointer<KxDbLeader> leader(id, KxDb::kForWrite);
        leader && leader->annotationObjId().isNull() && liveObject<KxDbEntity>(text))
      leader->setAnnotationObjId(text);
  for (const auto& [id, before] : fields_) {
    const KxDbObjectPointer<KxDbField> field(id, KxDb::kForWrite);
    const Field now = field ? asWritten(*field) : Field();
    // A field whose code was edited keeps its new code; the old record comes back only where the
    // code is the same and references have merely become null.
    if (now.code == before.code && hasOnlyLost(now.objects, before.objects)) write(before.before, *field);
  }
  for (const auto& [id, following] : following_) {
    const auto* entity = liveObject<KxDbEntity>(id);
    if (!entity) continue;
    if (!isWhereItWas(following.before, *entity)) {
      // A changed dimension keeps its new shape and adds one to the count. A changed hatch is left
      // alone too, but isn't counted.
      freed += !following.association.isNull();
      continue;
    }
    if (!following.outlines.isEmpty()) fillAgain(id, following.outlines);
    if (!following.association.isNull()) followAgain(id, following);
  }
  return freed;
}

// Its association may have gone from the dictionary, and that from the dimension.
void OutsideRelations::followAgain(KxDbObjectId id, const Following& following) {
  {
    // Opened even if it is erased, so that it can be brought back below.
    const KxDbObjectPointer<KxDbObject> association(following.association, KxDb::kForWrite, true);
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    if (!association || !entity || entity->createExtensionDictionary() != Kstx::eOk) return;
    const KxDbObjectPointer<KxDbDictionary> dictionary(entity->extensionDictionary(), KxDb::kForWrite);
    if (!dictionary) return;
    association->erase(false);
    write(following.associated, *association);
    association->setOwnerId(dictionary->objectId());
    // A dictionary that still has the entry keeps its present contents. Owners are set after the
    // records are written, so that they name the dictionary and the entity of now.
    if (!dictionary->has(kKxDbDimAssocName)) write(following.dictionary, *dictionary);
    dictionary->setOwnerId(id);
  }
  // The measured entities need the association among their reactors again, or their changes
  // wouldn't reach it.
  for (const KxDbObjectId measured : measuredBy(following.associated))
    if (const KxDbObjectPointer<KxDbEntity> entity(measured, KxDb::kForWrite); entity)
      entity->addPersistentReactor(following.association);
}
