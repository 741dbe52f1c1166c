/*
 * Builds a drawing's objects from a file's text beside those that the drawing has, and exchanges
 * the two sets once the new one is complete. The text goes through loadInOrder, which hands each
 * object to Loading as it is parsed; on eBadDwgFile loadAsAWhole parses it again and drops what
 * the header doesn't own. Both lead to Loading::finish, and a failure before its exchange leaves
 * the drawing's own objects in place while the new ones are discarded. A new object may take over
 * the id of an earlier one with its handle and class, so ids held elsewhere lead to the successor.
 */
#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <utility>

#include "host/host.h"
#include "host/kxdb/default_contents.h"
#include "host/kxdb/dimensions/current_style.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_depth.h"
#include "host/kxdb/file/damaged_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/file/linetype_names.h"
#include "host/kxdb/file/object_tree.h"
#include "host/kxdb/file/rising_handles.h"
#include "host/kxdb/file/value_limits.h"
#include "host/kxdb/header.h"
#include "host/kxdb/layouts.h"
#include "kxdb/block.h"
#include "platform/strings/line_ends.h"

namespace {

// The classes of objects by their names, as far as they were wanted; null for what isn't one.
class ObjectClasses {
 public:
  const KxRxClass* find(const std::wstring& name) {
    // A new name starts with null here, so a name that turns out to be no object class is
    // remembered too and isn't looked up twice.
    const auto [known, isNew] = classes_.try_emplace(name);
    if (!isNew) return known->second;
    const KxRxClass* record = kxrxFindKxRxClass(name.c_str());
    return known->second = record && record->isDerivedFrom(KxDbObject::desc()) ? record : nullptr;
  }

 private:
  std::unordered_map<std::wstring, const KxRxClass*> classes_;
};

// Objects of a file on their way into a drawing. Those that the drawing had under the same handles give them
// their ids. What isn't handed over is discarded.
class Loading {
 public:
  explicit Loading(KxDbDatabase& database) : database_(database), earlier_(database.state().objects) {}
  ~Loading() { discard(); }
  Loading(const Loading&) = delete;
  Loading& operator=(const Loading&) = delete;

  // By rising handles; false for what can't be an object. Its members are used up.
  bool add(KxDbHandle handle, const KxRxClass* record, ObjectRecord& members);
  // Replaces the drawing's contents, and takes all but the objects from the file's.
  Kstx::ErrorStatus finish(StoredDrawing& drawing);

 private:
  struct Made {
    KxDbHandle handle;
    KxDbObjectId place, id;  // where it was made, and the id that it has in the end
  };
  // An object that refers to later ones.
  struct Waiting {
    KxDbObjectId place;
    ObjectRecord members;
  };

  bool make(KxDbHandle handle, const KxRxClass& record);
  bool fill(KxDbObjectId place, ObjectRecord& members) const;
  void discard();
  // Changes places with the objects that the drawing had.
  void swapWith(std::map<KxDbHandle, KxDbObjectId>& objects);

  KxDbDatabase& database_;
  // The drawing's own map, not a copy. finish exchanges its contents, so objects have to be added
  // before that.
  const std::map<KxDbHandle, KxDbObjectId>& earlier_;
  // Rises by handle, as findRising needs. After swapWith it holds the replaced objects instead,
  // for discard to take.
  std::vector<Made> made_;
  std::vector<Waiting> waiting_;
  std::vector<std::wstring> mended_;
  LinetypeNames linetypes_;
};

void Loading::discard() {
  // The list is emptied first, so the destructor's call after a finished load finds nothing left
  // to discard.
  for (const Made& made : std::exchange(made_, {})) discardObject(made.place);
}

bool Loading::add(KxDbHandle handle, const KxRxClass* record, ObjectRecord& members) {
  // An equal handle is refused as well: after 0x20, both 0x1F and 0x20 fail.
  const bool isNext = made_.empty() || made_.back().handle < handle;
  if (!record || !isNext || !make(handle, *record)) return false;
  if (replaceEndlessNumbers(*record, members)) mended_.push_back(shownName(record, handle));
  noteLinetypeName(linetypes_, handle, members);
  std::vector<StoredValue>& values = members.values;
  // Handles rise, so a reference to a higher one has no object yet. Object 0x20 is filled at once
  // when it refers to 0x1F or to itself, since make has already listed it, but waits when it
  // refers to 0x21.
  const bool waits = std::any_of(values.begin(), values.end(), [&](const StoredValue& value) {
    const auto* reference = std::get_if<StoredId>(&value);
    return reference && reference->id.number() > handle;
  });
  const KxDbObjectId place = made_.back().place;
  if (!waits) return fill(place, members);
  // The values are moved one by one and not the vector as a whole, so the caller keeps its buffer
  // for the next object.
  ObjectRecord& kept = waiting_.emplace_back(Waiting{place, {}}).members;
  kept.values.assign(std::move_iterator(values.begin()), std::move_iterator(values.end()));
  return true;
}

bool Loading::make(KxDbHandle handle, const KxRxClass& record) {
  std::unique_ptr<KxDbObject> object(static_cast<KxDbObject*>(record.create()));
  if (!object) return false;
  const KxDbObjectId place = Host::current().drawings.add(&database_, handle, std::move(object));
  findSlot(place)->presence = Presence::Live;
  const auto before = earlier_.find(handle);
  // An id is kept only within one class, since its holders may count on the class. A line under
  // the handle of an earlier circle gets the id of its new slot.
  const bool isSame = before != earlier_.end() && before->second.objectClass() == place.objectClass();
  made_.push_back({handle, place, isSame ? before->second : place});
  return true;
}

bool Loading::fill(KxDbObjectId place, ObjectRecord& members) const {
  bool lost = false;
  members.translate([&](const StoredId& reference) {
    // A null reference is no loss; one to a handle that wasn't made is, and then the object isn't
    // written at all.
    if (reference.id.isNull()) return reference.id;
    const Made* made = findRising(made_, reference.id.number());
    lost = lost || !made;
    // The final id, not the place. Until swapWith has run, it may still lead to the drawing's
    // earlier object.
    return made ? made->id : KxDbObjectId();
  });
  return !lost && members.writeTo(*findSlot(place)->object) == Kstx::eOk;
}

Kstx::ErrorStatus Loading::finish(StoredDrawing& drawing) {
  DrawingState& state = database_.state();
  // Nobody may hold an object open while it is exchanged. This is asked before anything in the
  // drawing changes.
  for (const auto& [handle, id] : state.objects)
    if (findSlot(id)->isOpen()) return Kstx::eInvalidContext;
  // By now every object is made, so a reference that still isn't found leads nowhere and the file
  // is refused.
  for (auto& [place, members] : waiting_) {
    if (!fill(place, members)) return Kstx::eBadDwgFile;
    members = {};  // its room serves the next ones
  }
  // Looked up by its place, because its final id may still belong to the earlier header. This is
  // the last check that can fail; from here on the state is overwritten.
  const Made* header = findRising(made_, drawing.header);
  if (!header || !liveObject<KxDbHeader>(header->place)) return Kstx::eBadDwgFile;
  state.header = header->id;
  state.nextHandle = drawing.nextHandle;
  state.created = 0;
  state.mended = std::move(mended_);
  state.macros = std::move(drawing.macros);
  swapWith(state.objects);
  // made_ now lists the earlier objects, so this discards those and not the loaded ones.
  discard();
  state.journal.discard();  // before anything changes: its steps lead to objects that are gone
  state.names.clear();
  state.results = {};
  const LockedLayersOpen all;
  // The adjustments from here on need the loaded objects under their final ids, so they come after
  // the exchange.
  for (const auto& [handle, id] : state.objects) keepValuesInLimits(id);
  setLinetypes(database_, linetypes_);
  giveStyleItsValuesInUse(database_);
  tieLayoutsToBlocks(database_);
  // Drops any steps that the adjustments above have left, so that undoing can't go back behind the
  // loaded state.
  state.journal.discard();
  state.extents = {};
  state.dbmod = 0;
  return Kstx::eOk;
}

void Loading::swapWith(std::map<KxDbHandle, KxDbObjectId>& objects) {
  std::map<KxDbHandle, KxDbObjectId> loaded;
  for (const auto& [handle, place, id] : made_) {
    // made_ rises by handle, so each entry belongs at the end and the hint spares the search.
    loaded.emplace_hint(loaded.end(), handle, id);
    if (id == place) continue;
    ObjectSlot &kept = *findSlot(id), &other = *findSlot(place);
    std::swap(kept, other);
    // The numbers go back, since a slot's number belongs to the slot and not to its object. With
    // an earlier object in slot 5 and its successor in slot 9, slot 5 ends up with the successor,
    // still as number 5, and slot 9 with the earlier one. Then both objects are told their new
    // ids.
    std::swap(kept.number, other.number);
    for (const ObjectSlot* slot : {&kept, &other})
      ObjectAccess::setId(*slot->object, KxDbObjectId(slot->number));
  }
  std::vector<Made> replaced;
  for (const auto& [handle, id] : objects) {
    const Made* made = findRising(made_, handle);
    // Where the earlier object is now: in the successor's first slot if the two were exchanged,
    // otherwise still in its own, as when the handle came back with another class or not at all.
    const KxDbObjectId place = made && made->id == id ? made->place : id;
    replaced.push_back({handle, place, place});
  }
  made_.swap(replaced);
  objects.swap(loaded);
}

bool isModelSpace(const ObjectKind& kind, const ObjectRecord& members) {
  return kind.record == KxDbBlockTableRecord::desc() &&
         std::any_of(members.values.begin(), members.values.end(), [](const StoredValue& value) {
           const auto* name = std::get_if<KxString>(&value);
           return name && *name == KxString(kKxDbModelSpace);
         });
}

// Each object as soon as it is read, which takes little time and room. Answers eBadDwgFile also for a drawing
// that has something to leave out.
Kstx::ErrorStatus loadInOrder(KxDbDatabase& database, std::string_view text) {
  StoredDrawing drawing;
  ObjectClasses classes;
  ObjectTree tree;
  bool hasModelSpace = false;
  Loading loading(database);
  const auto add = [&](KxDbHandle handle, StoredDrawing::Object& object) {
    // The kind, the tree and the search for model space read the members, so they come before
    // loading.add, which uses them up.
    const ObjectKind kind = ObjectKind::of(classes.find(object.className), object.members);
    tree.add(handle, kind, object.members);
    hasModelSpace = hasModelSpace || isModelSpace(kind, object.members);
    return loading.add(handle, kind.record, object.members);
  };
  if (const auto status = fromText(text, drawing, add); status != Kstx::eOk) return status;
  // The tree has to grow from the header before it can tell whether it holds everything. The
  // drawing is untouched until all of this is true.
  const bool isSound =
      hasModelSpace && tree.grow(drawing.header) && tree.holdsAll() && tree.fieldDepth() <= kMostFieldsDeep;
  return isSound ? loading.finish(drawing) : Kstx::eBadDwgFile;
}

// Leaves out what the header doesn't own, and answers whether everything else is sound.
bool keepTree(StoredDrawing& drawing) {
  ObjectTree tree;
  for (const auto& [handle, object] : drawing.objects)
    tree.add(handle, ObjectKind::of(object), object.members);
  if (!tree.grow(drawing.header)) return false;
  std::erase_if(drawing.objects, [&](const auto& entry) { return !tree.holds(entry.first); });
  return std::any_of(drawing.objects.begin(), drawing.objects.end(), [](const auto& entry) {
    return isModelSpace(ObjectKind::of(entry.second), entry.second.members);
  });
}

Kstx::ErrorStatus loadAsAWhole(KxDbDatabase& database, std::string_view text) {
  StoredDrawing drawing;
  const Kstx::ErrorStatus status = fromText(text, drawing);
  if (status != Kstx::eOk) return status;
  return keepTree(drawing) ? loadDrawing(database, std::move(drawing)) : Kstx::eBadDwgFile;
}

}  // namespace

Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, std::string_view text) {
  // The first line stands for the whole text: "0\r\n" has a return before its line feed, so the
  // text is converted and loaded anew. Without any line feed the whole text is searched.
  const bool hasOtherLineEnds = text.substr(0, text.find('\n')).find('\r') != text.npos;
  if (hasOtherLineEnds) return loadDrawing(database, text::withPlainLineEnds(std::string(text)));
  Kstx::ErrorStatus status = loadInOrder(database, text);
  // Other failures, such as eInvalidContext for an open object, would only come again, so they are
  // answered at once.
  if (status == Kstx::eBadDwgFile) status = loadAsAWhole(database, text);
  if (status != Kstx::eOk) return status;
  addMissingContents(database);
  // What was added just now belongs to the loaded state and mustn't count as a change or be
  // undone.
  database.state().journal.discard();
  database.state().dbmod = 0;
  return status;
}

Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, StoredDrawing drawing) {
  keepFieldsShallow(drawing);
  ObjectClasses classes;
  Loading loading(database);
  // add refuses handles that don't rise, so this relies on the order in which the objects are
  // kept.
  for (auto& [handle, object] : drawing.objects) {
    if (!loading.add(handle, classes.find(object.className), object.members)) return Kstx::eBadDwgFile;
    object.members = {};  // its room serves the next ones
  }
  return loading.finish(drawing);
}
