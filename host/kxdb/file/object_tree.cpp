/*
 * Checks that the objects of a file hang together as one tree. add gathers objects and their owned
 * references into two flat lists, and grow walks these from the root and marks what it reaches.
 * The other methods answer from those marks, so every add has to come before grow, and in rising
 * order, as findRising searches by it.
 */
#include "host/kxdb/file/object_tree.h"

#include "host/kxdb/file/rising_handles.h"
#include "kxdb/field.h"

void ObjectTree::add(KxDbHandle handle, const ObjectKind& kind, const ObjectRecord& members) {
  eachOwned(members.values, [&](const StoredId& reference, const OwningPlace& place) {
    owned_.push_back({reference.id.number(), place});
  });
  objects_.push_back({handle, kind, owned_.size()});
}

bool ObjectTree::grow(KxDbHandle root) {
  struct Owner {
    const Object* object;
    int fieldDepth;
  };
  std::vector<Owner> waiting;
  const auto hold = [&](Object* object, int fieldsAround) {
    // An object reached a second time has two owners or stands in a circle. Ending here also keeps
    // the walk finite.
    if (!object || object->isHeld) return false;
    object->isHeld = true;
    ++held_;
    // Three fields inside each other give 1, 2 and 3; an object of another kind between them
    // starts again from 0.
    const int depth = object->kind.is(KxDbField::desc()) ? fieldsAround + 1 : 0;
    fieldDepth_ = std::max(fieldDepth_, depth);
    waiting.push_back({object, depth});
    return true;
  };
  if (!hold(findRising(objects_, root), 0)) return false;
  while (!waiting.empty()) {
    const auto [owner, fieldDepth] = waiting.back();
    waiting.pop_back();
    // References begin where those of the object before end, or at 0 for the first object.
    const std::size_t first = owner == objects_.data() ? 0 : (owner - 1)->ownedEnd;
    for (std::size_t i = first; i < owner->ownedEnd; ++i) {
      Object* object = findRising(objects_, owned_[i].handle);
      // hold goes first, as it turns away a null object before mayOwn needs its kind.
      if (!hold(object, fieldDepth) || !mayOwn(owner->kind, owned_[i].place, object->kind)) return false;
    }
  }
  return true;
}

bool ObjectTree::holds(KxDbHandle handle) const {
  const Object* object = findRising(objects_, handle);
  return object && object->isHeld;
}
