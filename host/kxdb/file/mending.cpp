/*
 * Rebuilds the ownership tree of a damaged drawing in passes that depend on each other's results.
 * First each object keeps one owner among those that hold it; then objects without an owner are
 * placed under the header, in tables, and at last in blocks or dictionaries. In between, missing
 * tables, names and standard contents are supplied, since later passes use them. owners_ carries
 * what has been settled from pass to pass, and what the finished drawing still doesn't reach is
 * erased. The ObjectAccess functions change the lists of owners directly.
 */
#include "host/kxdb/file/mending.h"

#include <algorithm>
#include <set>

#include "host/kxdb/default_contents.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/file/ownership.h"
#include "host/kxdb/header.h"
#include "kxdb/attribute.h"
#include "kxdb/block.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"

void ObjectAccess::adopt(KxDbSymbolTable& owner, KxDbObjectId record) {
  owner.records_.append(record);
  // The names known for this table lack the new record, so they are forgotten.
  owner.database()->state().names.erase(owner.objectId());
}
const KxArray<KxDbHardOwnerId>& ObjectAccess::entities(const KxDbBlockTableRecord& block) {
  return block.entities_;
}
const KxArray<KxDbDictionaryEntry>& ObjectAccess::entries(const KxDbDictionary& dictionary) {
  return dictionary.entries_;
}
void ObjectAccess::disown(KxDbBlockTableRecord& block, const std::set<KxDbObjectId>& entities) {
  KxArray<KxDbHardOwnerId>& order = block.entities_;
  std::size_t left = entities.size();
  // Searches from the end and stops when everything is found, so removing recent entities from a
  // large block touches only its tail. For d in a b c d e, the search ends at d, e moves up by
  // one, and the last place is removed.
  auto first = order.end();
  while (left > 0 && first != order.begin()) left -= entities.contains(*--first);
  const auto kept =
      std::remove_if(first, order.end(), [&](KxDbObjectId id) { return entities.contains(id); });
  // The number to remove is taken once, before the array shrinks, and removing from the end moves
  // nothing.
  for (auto gone = order.end() - kept; gone > 0; --gone) order.removeAt(order.length() - 1);
}
void ObjectAccess::adopt(KxDbBlockTableRecord& owner, KxDbObjectId entity) { owner.entities_.append(entity); }
Kstx::ErrorStatus ObjectAccess::setOrder(KxDbBlockTableRecord& block,
                                         const std::vector<KxDbObjectId>& entities) {
  KxArray<KxDbHardOwnerId> order;
  for (const KxDbObjectId& id : entities) order.append(id);
  // Unlike adopt and disown, this goes through change and answers its status.
  return block.change(block.entities_, order);
}
void ObjectAccess::adopt(KxDbDictionary& owner, KxDbObjectId object, const KxString& name) {
  owner.entries_.append({name, object});
  owner.database()->state().names.erase(owner.objectId());
}

namespace {

// Handles differ, and so do these names: handle 47 gives Recovered_2f.
KxString newName(KxDbObjectId id) { return KxString().format(L"Recovered_%x", id.handle()); }

// In one character.
bool isMisspelt(std::wstring_view name, std::wstring_view right) {
  const std::size_t shorter = std::min(name.size(), right.size()),
                    longer = std::max(name.size(), right.size());
  // Counts the equal characters at both ends, and what is left of the longer name must be one
  // character. "Standrd" against "Standard" has 5 equal in front and 2 behind, and 8 - 5 - 2 = 1.
  // Two swapped letters leave 2 and don't count. The suffix is kept out of the prefix, so no
  // character counts twice.
  std::size_t start = 0, end = 0;
  while (start < shorter && name[start] == right[start]) ++start;
  while (end < shorter - start && name[name.size() - 1 - end] == right[right.size() - 1 - end]) ++end;
  // A right name of one character would take any other single character for its misspelling. Equal
  // names leave 0 and aren't misspelt.
  return right.size() > 1 && longer - start - end == 1;
}

void setOwner(const KxDbObject& object, KxDbObjectId owner) {
  KxDbObjectPointer<KxDbObject>(object.objectId(), KxDb::kForWrite)->setOwnerId(owner);
}

class Mending {
 public:
  explicit Mending(KxDbDatabase& drawing) : drawing_(drawing), header_(headerOf(drawing)) {}

  // The order matters. Surviving tables are placed before missing ones are made, and records need
  // all the tables. Names are restored before the standard contents are added, or a misspelt
  // record would get a second one beside it. Entities come last, because they may need the model
  // or paper space that was only just added.
  std::vector<KxDbObjectId> run() {
    giveOneOwnerEach();
    placeAll([this](KxDbObject& object) { return placePart(object); });
    addMissingTables(drawing_);
    placeAll([this](KxDbObject& object) { return placeRecord(object); });
    nameRecords();
    addMissingContents(drawing_);
    placeAll([this](KxDbObject& object) { return placeInBlock(object) || placeInDictionary(object); });
    return eraseUnreached();
  }

 private:
  template <typename Visit>
  void forEach(Visit visit) {
    // Runs over the copy taken at the start, so a pass may add objects to the drawing meanwhile.
    for (const auto& [handle, id] : objects_)
      if (auto* object = liveObject<KxDbObject>(id)) visit(*object);
  }
  template <typename Place>
  void placeAll(Place place) {
    forEach([&](KxDbObject& object) {
      // An object with a settled owner isn't placed again, and one that a pass turns down stays
      // open for the next pass.
      if (&object != &header_ && !owners_.contains(object.objectId()) && place(object))
        owners_[object.objectId()] = object.ownerId();
    });
  }

  void giveOneOwnerEach();
  bool placePart(KxDbObject& object);
  bool placeRecord(KxDbObject& object);
  bool placeInBlock(KxDbObject& object);
  bool placeInDictionary(KxDbObject& object);
  void nameRecords();
  std::vector<KxDbObjectId> eraseUnreached();

  KxDbDatabase& drawing_;
  KxDbHeader& header_;
  // Initialized from drawing_, which therefore has to be declared before it.
  const std::map<KxDbHandle, KxDbObjectId> objects_ = drawing_.state().objects;  // without those to be added
  std::map<KxDbObjectId, KxDbObjectId> owners_;                                  // by what they own
};

// The one that the object itself names, when several hold it.
void Mending::giveOneOwnerEach() {
  const auto fits = [](const KxDbObject& owner, const OwningPlace& place, const StoredId& reference) {
    const auto* owned = liveObject<KxDbObject>(reference.id);
    return owned && mayOwn(ObjectKind::of(owner), place, ObjectKind::of(*owned));
  };
  forEach([&](KxDbObject& owner) {
    const ObjectRecord members(owner);
    eachOwned(members.values, [&](const StoredId& reference, const OwningPlace& place) {
      // The first fitting holder gets the object, and a later one takes it over only if the object
      // names it as owner. If A and B both hold an object that names B, B gets it in either order;
      // if it names neither, the first one met keeps it.
      const bool isNamed = fits(owner, place, reference) &&
                           (!owners_.contains(reference.id) ||
                            liveObject<KxDbObject>(reference.id)->ownerId() == owner.objectId());
      if (isNamed) owners_[reference.id] = owner.objectId();
    });
  });
  forEach([&](KxDbObject& owner) {
    std::set<KxDbObjectId> seen;
    bool changed = false;
    ObjectRecord members(owner);
    // The second pass clears each reference that doesn't fit, belongs to another owner or repeats
    // one already seen here. Cleared ids drop out of their lists when the members are written
    // back.
    eachOwned(members.values, [&](StoredId& reference, const OwningPlace& place) {
      if (fits(owner, place, reference) && owners_[reference.id] == owner.objectId() &&
          seen.insert(reference.id).second)
        return;
      changed = true;
      reference.id = KxDbObjectId();
    });
    if (changed) members.writeTo(owner);
    // The object's own note of its owner may be wrong too, so it is made to agree with the holder
    // that was chosen.
    const auto own = owners_.find(owner.objectId());
    if (own != owners_.end() && own->second != owner.ownerId()) setOwner(owner, own->second);
  });
}

bool Mending::placePart(KxDbObject& object) {
  // Dictionaries also occur deeper in the tree, so one counts as the header's own only if it names
  // the header or nobody as its owner.
  const bool isNamedObjects = object.isA() == KxDbDictionary::desc() &&
                              (object.ownerId().isNull() || object.ownerId() == header_.objectId());
  const bool isPart = isNamedObjects || object.isKindOf(KxDbSymbolTable::desc()) ||
                      object.isKindOf(KxDbDrawingProperties::desc()) ||
                      object.isKindOf(KxDbSavingRecord::desc());
  if (!isPart) return false;
  // The header takes one part of each class; a second one is left to the later passes.
  if (!header_.part(object.isA()).isNull()) return false;
  setOwner(object, header_.objectId());
  KxDbObjectPointer<KxDbHeader>(header_.objectId(), KxDb::kForWrite)->addPart(object.objectId());
  return true;
}

bool Mending::placeRecord(KxDbObject& object) {
  if (!object.isKindOf(KxDbSymbolTableRecord::desc()) || ObjectKind::of(object).isDimensionBlock)
    return false;
  for (const DefaultTable& row : defaultTables()) {
    // Used without a check for null, which relies on addMissingTables having run before.
    auto* table = liveObject<KxDbSymbolTable>(header_.part(row.tableClass()));
    if (!object.isKindOf(table->recordClass())) continue;
    setOwner(object, table->objectId());
    ObjectAccess::adopt(*table, object.objectId());
    return true;
  }
  return false;
}

bool Mending::placeInBlock(KxDbObject& object) {
  if (!object.isKindOf(KxDbEntity::desc()) || ObjectKind::of(object).isVertex()) return false;
  const auto* viewport = KxDbViewport::cast(&object);
  if (viewport && viewport->number() == 1) return false;  // a layout that has lost its own has got a new one
  auto* block = liveObject<KxDbBlockTableRecord>(object.ownerId());
  // The block that the entity names comes first. Without a live one, a viewport goes to paper
  // space and anything else to model space, which the drawing must have by now.
  if (!block)
    block = liveObject<KxDbBlockTableRecord>(viewport ? drawing_.paperSpaceId() : drawing_.modelSpaceId());
  setOwner(object, block->objectId());
  ObjectAccess::adopt(*block, object.objectId());
  return true;
}

bool Mending::placeInDictionary(KxDbObject& object) {
  auto* dictionary = liveObject<KxDbDictionary>(object.ownerId());
  const OwningPlace entry{KxDbDictionary::desc(), true};
  // The object already names this dictionary as its owner, so only the entry is missing. The name
  // it had there is lost, and it gets one from its handle.
  if (!dictionary || !mayOwn(ObjectKind::of(*dictionary), entry, ObjectKind::of(object))) return false;
  ObjectAccess::adopt(*dictionary, object.objectId(), newName(object.objectId()));
  return true;
}

// Records that every drawing has are known by their names, also by misspelt ones and when only theirs is
// lost.
void Mending::nameRecords() {
  const auto rename = [](KxDbObjectId id, const KxString& name) {
    KxDbObjectPointer<KxDbSymbolTableRecord>(id, KxDb::kForWrite)->setName(name);
  };
  for (const DefaultTable& row : defaultTables()) {
    const auto& table = *liveObject<KxDbSymbolTable>(header_.part(row.tableClass()));
    const KxArray<KxDbObjectId> records = table.recordIds();
    const auto nameOf = [](KxDbObjectId id) {
      const auto* record = liveObject<KxDbSymbolTableRecord>(id);
      // Not empty, so an id without a live record isn't taken for a nameless record and opened for
      // renaming.
      return record ? record->getName() : KxString(L"?");
    };
    for (const wchar_t* wanted : row.records) {
      if (table.has(wanted)) continue;
      // Takes the first record that is nameless or nearly has the wanted name. Names are read
      // afresh, so a record just renamed no longer counts as nameless for the next wanted name.
      const auto found = std::find_if(records.begin(), records.end(), [&](KxDbObjectId id) {
        const KxString name = nameOf(id);
        return name.isEmpty() || isMisspelt(name.view(), wanted);
      });
      if (found != records.end()) rename(*found, wanted);
    }
    // Whatever is still nameless fits no wanted name and gets one from its handle.
    for (const KxDbObjectId& id : records)
      if (nameOf(id).isEmpty()) rename(id, newName(id));
  }
}

std::vector<KxDbObjectId> Mending::eraseUnreached() {
  std::vector<KxDbObjectId> erased;
  // Taken after all placing, since an object is judged by whether the stored form of the finished
  // drawing contains it.
  const StoredDrawing kept = storedDrawing(drawing_);
  forEach([&](const KxDbObject& object) {
    if (!kept.objects.contains(object.objectId().handle())) erased.push_back(object.objectId());
  });
  for (const KxDbObjectId& id : erased) findSlot(id)->presence = Presence::Erased;
  return erased;
}

}  // namespace

std::vector<KxDbObjectId> mendDrawing(KxDbDatabase& drawing) {
  const LockedLayersOpen all;
  return Mending(drawing).run();
}
