#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <vector>

#include "kxcore/app_services.h"
#include "kxdb/object.h"
#include "platform/machine/walk_list.h"

class KxDbBlockTableRecord;
class KxDbDictionary;
struct KxDbDictionaryEntry;
class KxDbDimStyleTableRecord;
class KxDbIdMapping;
class KxDbMText;
class KxDbSymbolTable;
class Settings;

enum class Presence {
  Absent,  // not added yet, or its adding was undone
  Erased,
  Live
};

// What the host knows of an object in a drawing.
struct ObjectSlot {
  std::uint64_t number = 0;          // of the id that leads here
  KxDbDatabase* database = nullptr;  // none when the drawing is gone
  KxDbHandle handle = 0;
  std::unique_ptr<KxDbObject> object;
  Presence presence = Presence::Absent;

  int readers = 0;
  bool writing = false;
  int notifying = 0;

  // What is to be announced when it is closed.
  bool appended = false;
  bool modified = false;
  bool erasedChanged = false;

  WalkList<KxDbObjectReactor*> reactors;

  bool highlighted = false;
  bool isolated = false;    // hidden for this session
  unsigned keptInStep = 0;  // the undo step that holds its earlier state

  bool isOpen() const { return readers > 0 || writing; }
};

// What lies on layer 0 of a reference's contents is seen on the reference's layer.
struct LayerSeenThrough {
  KxDbObjectId zero;
  KxDbObjectId seenOn;
};

// The objects of all drawings, by the numbers of their ids.
class Drawings {
 public:
  Drawings();
  ~Drawings();

  // Ids of objects that were here before have other numbers.
  static constexpr std::uint64_t placeOf(KxDbObjectId id) { return id.number() % kPlaces; }

  // None for an id that isn't valid.
  ObjectSlot* find(KxDbObjectId id);
  KxDbObjectId add(KxDbDatabase* database, KxDbHandle handle, std::unique_ptr<KxDbObject> object);
  void remove(KxDbObjectId id);

  // An object as copies in other drawings remember it, and the one that they mean. What another session has
  // remembered leads nowhere.
  std::int64_t remembered(KxDbObjectId id) const { return static_cast<std::int64_t>(id.number() ^ session_); }
  KxDbObjectId meant(std::int64_t remembered) const;

  // Holds the fields of texts that stand in no drawing.
  KxDbDatabase& scratch();

  // The host fills these in.
  Settings* settings = nullptr;
  std::function<void(KxDbIdMapping& copies)> afterCopying;  // when they stand in their place
  std::function<void()> onNewLayers;                        // that the user is to look at

  KxDbHostAppServices services;
  int lockedLayersOpen = 0;
  std::vector<KxDbObjectId> blocksShown;      // at the moment, each inside the one before
  std::vector<KxDbObjectId> referencesShown;  // that show them
  std::size_t partsShown = 0;                 // in blocks, since the user did something
  std::size_t mostPartsShown = 1'000'000;     // of them, before the others are left out
  std::set<KxDbObjectId>* seen = nullptr;     // whatever is looked up, when somebody asks for it
  bool hasLeftPartsOut = false;               // and has said so
  KxDbObjectId viewedThrough;                 // the viewport of a layout whose frozen layers aren't seen now

  // By each reference whose contents are shown at the moment, the innermost last.
  std::vector<LayerSeenThrough> layersSeenThrough;

 private:
  static constexpr std::uint64_t kPlaces = std::uint64_t{1} << 32;

  const std::uint64_t session_;
  std::deque<ObjectSlot> slots_;
  std::deque<std::uint64_t> free_;  // numbers for the next ids, in places that were left
  std::unique_ptr<KxDbDatabase> scratch_;
};

// The host itself may change what lies on locked layers.
class LockedLayersOpen {
 public:
  LockedLayersOpen();
  ~LockedLayersOpen();
  LockedLayersOpen(const LockedLayersOpen&) = delete;
  LockedLayersOpen& operator=(const LockedLayersOpen&) = delete;
};

bool isOnLockedLayer(const KxDbObject& object);

// None for an id that isn't valid, also while no host lives.
ObjectSlot* findSlot(KxDbObjectId id);

// The object without opening it, when it lives and is of the class.
template <typename Class>
Class* liveObject(KxDbObjectId id) {
  const ObjectSlot* slot = findSlot(id);
  return slot && slot->presence == Presence::Live && slot->object->isKindOf(Class::desc())
             ? static_cast<Class*>(slot->object.get())
             : nullptr;
}

// What the host does with objects behind their open rules.
class ObjectAccess {
 public:
  static void setId(KxDbObject& object, KxDbObjectId id) { object.id_ = id; }
  static void write(const KxDbObject& object, KxDbDwgFiler& filer) { object.writeMembers(filer); }
  static void read(KxDbObject& object, KxDbDwgFiler& filer);
  // Puts an object that is in the drawing already into the list of an owner.
  static void adopt(KxDbSymbolTable& owner, KxDbObjectId record);
  static void adopt(KxDbBlockTableRecord& owner, KxDbObjectId entity);
  static void adopt(KxDbDictionary& owner, KxDbObjectId object, const KxString& name);
  // In drawing order, with those that are erased.
  static const KxArray<KxDbHardOwnerId>& entities(const KxDbBlockTableRecord& block);
  // With those that are erased.
  static const KxArray<KxDbDictionaryEntry>& entries(const KxDbDictionary& dictionary);
  // Takes entities out of the order, of which most are the last ones.
  static void disown(KxDbBlockTableRecord& block, const std::set<KxDbObjectId>& entities);
  // The drawing order, with all living entities in it.
  static Kstx::ErrorStatus setOrder(KxDbBlockTableRecord& block, const std::vector<KxDbObjectId>& entities);
  // What new dimensions get in place of the style's own values; erased or null while they get these.
  static KxDbObjectId valuesInUse(const KxDbDimStyleTableRecord& style);
  static Kstx::ErrorStatus setValuesInUse(KxDbDimStyleTableRecord& style, KxDbObjectId values);
  // The copy that a text keeps of how it reads with its fields.
  static Kstx::ErrorStatus setContents(KxDbMText& text, const KxString& contents);
  static void setTextField(KxDbObject& object, KxDbObjectId id) { object.change(object.textField_, id); }
};
