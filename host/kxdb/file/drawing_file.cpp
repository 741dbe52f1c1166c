#include "host/kxdb/file/drawing_file.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "host/files/unsaved_changes.h"
#include "host/host.h"
#include "host/kxdb/default_contents.h"
#include "host/kxdb/dimensions/current_style.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_depth.h"
#include "host/kxdb/file/linetype_names.h"
#include "host/kxdb/file/ownership.h"
#include "host/kxdb/file/value_limits.h"
#include "host/kxdb/file/written_members.h"
#include "host/kxdb/header.h"
#include "host/kxdb/id_set.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxdb/block.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/line_ends.h"

namespace {

// What a drawing holds now or held before its last step, which may still go on. What that has added stays,
// unless it is hidden.
class Contents {
 public:
  Contents(const KxDbDatabase& database, bool isBeforeStep) : database_(database) {
    const Journal::Step* step = isBeforeStep ? database.state().journal.stepAtWork() : nullptr;
    if (!step) return;
    for (const Journal::Change& change : step->changes) earlier_[change.id] = &change.other;
  }

  // As it was before the step; null when that has added it, or changed nothing.
  const PackedRecord* findEarlier(KxDbObjectId id) const {
    const auto earlier = earlier_.find(id);
    return earlier != earlier_.end() && earlier->second->presence == Presence::Live
               ? &earlier->second->members
               : nullptr;
  }
  const KxDbObject* find(KxDbObjectId id) const {
    const auto* object = liveObject<KxDbObject>(id);
    const auto* added = earlier_.contains(id) ? liveObject<KxDbEntity>(id) : nullptr;
    return added && added->visibility() == KxDb::kInvisible ? nullptr : object;
  }
  bool has(KxDbObjectId id) const {
    return !id.isNull() && id.database() == &database_ && (findEarlier(id) || find(id));
  }

 private:
  const KxDbDatabase& database_;
  std::map<KxDbObjectId, const Journal::ObjectState*> earlier_;
};

// Hears what an object owns.
class OwnedObjects : public WrittenMembers {
 public:
  std::vector<KxDbObjectId> waiting;

 private:
  void writeId(KxDbReference kind, KxDbObjectId id) override {
    if (StoredId{kind, id}.isOwned()) waiting.push_back(id);
  }
};

// The objects that the header owns, directly or through others; nothing else is worth a place in a file.
IdSet reachable(const KxDbDatabase& database, const Contents& contents) {
  IdSet found;
  OwnedObjects owned;
  owned.waiting.push_back(database.state().header);
  while (!owned.waiting.empty()) {
    const KxDbObjectId id = owned.waiting.back();
    owned.waiting.pop_back();
    if (!contents.has(id) || !found.insert(id).second) continue;
    if (const PackedRecord* earlier = contents.findEarlier(id)) {
      for (const StoredValue& value : earlier->unpacked().values)
        if (const auto* reference = std::get_if<StoredId>(&value); reference && reference->isOwned())
          owned.waiting.push_back(reference->id);
    } else {
      ObjectAccess::write(*contents.find(id), owned);
    }
  }
  return found;
}

StoredDrawing withoutObjects(const KxDbDatabase& database) {
  const DrawingState& state = database.state();
  return {
      .header = state.header.handle(), .nextHandle = state.nextHandle, .macros = state.macros, .objects = {}};
}

StoredDrawing::Object storedObject(KxDbObjectId id, ObjectRecord members,
                                   const DrawingText::HandleOf& handleOf) {
  members.translate([&](const StoredId& reference) { return KxDbObjectId(handleOf(reference.id)); });
  return {id.objectClass()->name(), std::move(members)};
}

// By rising handles, as the file has them: what refers to an object that isn't among them refers to none.
template <typename PutEarlier, typename Put>
void putObjects(const KxDbDatabase& database, bool isBeforeStep, PutEarlier putEarlier, Put put) {
  const Contents contents(database, isBeforeStep);
  const IdSet objects = reachable(database, contents);
  const DrawingText::HandleOf handleOf = [&](KxDbObjectId id) {
    return objects.contains(id) ? id.handle() : 0;
  };
  std::vector<std::pair<KxDbHandle, KxDbObjectId>> inOrder;
  for (const KxDbObjectId id : objects) inOrder.emplace_back(id.handle(), id);
  std::sort(inOrder.begin(), inOrder.end());
  for (const auto& [handle, id] : inOrder)
    if (const PackedRecord* earlier = contents.findEarlier(id))
      putEarlier(handle, storedObject(id, earlier->unpacked(), handleOf));
    else
      put(handle, *contents.find(id), handleOf);
}

// Leaves out what the header doesn't own, and answers whether everything else has one owner, of a kind that
// may have it.
bool keepTree(StoredDrawing& drawing) {
  const auto root = drawing.objects.find(drawing.header);
  if (root == drawing.objects.end()) return false;
  std::unordered_set<KxDbHandle> found{drawing.header};
  found.reserve(drawing.objects.size());
  struct Owner {
    const StoredDrawing::Object* object;
    ObjectKind kind;
  };
  std::vector<Owner> waiting{{&root->second, ObjectKind::of(root->second)}};
  bool isSound = true;
  while (isSound && !waiting.empty()) {
    const Owner owner = waiting.back();
    waiting.pop_back();
    eachOwned(owner.object->members.values, [&](const StoredId& reference, const OwningPlace& place) {
      const auto owned = drawing.objects.find(reference.id.number());
      isSound = isSound && owned != drawing.objects.end() && found.insert(owned->first).second;
      if (!isSound) return;
      const ObjectKind kind = ObjectKind::of(owned->second);
      isSound = mayOwn(owner.kind, place, kind);
      waiting.push_back({&owned->second, kind});
    });
  }
  if (!isSound) return false;
  std::erase_if(drawing.objects, [&](const auto& entry) { return !found.contains(entry.first); });
  return true;
}

bool hasModelSpace(const StoredDrawing& drawing) {
  return std::any_of(drawing.objects.begin(), drawing.objects.end(), [](const auto& entry) {
    const std::vector<StoredValue>& members = entry.second.members.values;
    return entry.second.className == KxDbBlockTableRecord::desc()->name() &&
           std::find(members.begin(), members.end(), StoredValue(KxString(kKxDbModelSpace))) != members.end();
  });
}

// Objects of a file on their way into a drawing. Those that the drawing had under the same handles give them
// their ids. What isn't handed over is discarded.
class Loading {
 public:
  explicit Loading(KxDbDatabase& database) : database_(database), earlier_(database.state().objects) {}
  ~Loading() {
    for (const auto& [handle, id] : objects_) discardObject(id);
  }
  Loading(const Loading&) = delete;
  Loading& operator=(const Loading&) = delete;

  Kstx::ErrorStatus load(StoredDrawing& drawing);
  // By the id that it has in the end.
  KxDbObjectId find(KxDbHandle handle) const;
  // Changes places with the objects that the drawing had.
  void swapWith(std::map<KxDbHandle, KxDbObjectId>& objects);

 private:
  Kstx::ErrorStatus make(KxDbHandle handle, const std::wstring& className);

  KxDbDatabase& database_;
  const std::map<KxDbHandle, KxDbObjectId>& earlier_;
  std::map<KxDbHandle, KxDbObjectId> objects_;
  std::map<std::wstring, const KxRxClass*> classes_;  // by their names, as far as they were wanted
};

KxDbObjectId Loading::find(KxDbHandle handle) const {
  const auto made = objects_.find(handle), before = earlier_.find(handle);
  if (made == objects_.end()) return {};
  const bool isSame = before != earlier_.end() && before->second.objectClass() == made->second.objectClass();
  return isSame ? before->second : made->second;
}

void Loading::swapWith(std::map<KxDbHandle, KxDbObjectId>& objects) {
  std::map<KxDbHandle, KxDbObjectId> loaded;
  for (const auto& [handle, made] : objects_) {
    const KxDbObjectId id = find(handle);
    loaded.emplace_hint(loaded.end(), handle, id);
    if (id == made) continue;
    ObjectSlot &kept = *findSlot(id), &other = *findSlot(made);
    std::swap(kept, other);
    std::swap(kept.number, other.number);
    for (const ObjectSlot* slot : {&kept, &other})
      ObjectAccess::setId(*slot->object, KxDbObjectId(slot->number));
  }
  for (auto& [handle, id] : objects) {
    const auto kept = loaded.find(handle);
    if (kept != loaded.end() && kept->second == id) id = objects_[handle];
  }
  objects_.swap(objects);
  objects.swap(loaded);
}

Kstx::ErrorStatus Loading::make(KxDbHandle handle, const std::wstring& className) {
  const auto [known, isNew] = classes_.try_emplace(className);
  if (isNew) known->second = kxrxFindKxRxClass(className.c_str());
  const KxRxClass* record = known->second;
  if (!record || !record->isDerivedFrom(KxDbObject::desc())) return Kstx::eBadDwgFile;
  std::unique_ptr<KxDbObject> object(static_cast<KxDbObject*>(record->create()));
  if (!object) return Kstx::eBadDwgFile;
  const KxDbObjectId id = Host::current().drawings.add(&database_, handle, std::move(object));
  findSlot(id)->presence = Presence::Live;
  objects_.emplace_hint(objects_.end(), handle, id);
  return Kstx::eOk;
}

Kstx::ErrorStatus Loading::load(StoredDrawing& drawing) {
  for (const auto& [handle, object] : drawing.objects)
    if (const auto status = make(handle, object.className)) return status;
  bool lost = false;
  auto made = objects_.begin();  // for the same handles
  for (auto& [handle, object] : drawing.objects) {
    object.members.translate([&](const StoredId& reference) {
      const KxDbObjectId id = find(reference.id.number());
      lost = lost || (id.isNull() && !reference.id.isNull());
      return id;
    });
    if (lost || object.members.writeTo(*findSlot((made++)->second)->object)) return Kstx::eBadDwgFile;
    object.members = {};  // its room serves the next ones
  }
  const auto header = objects_.find(drawing.header);
  return header != objects_.end() && liveObject<KxDbHeader>(header->second) ? Kstx::eOk : Kstx::eBadDwgFile;
}

}  // namespace

StoredDrawing storedDrawing(const KxDbDatabase& database) {
  StoredDrawing drawing = withoutObjects(database);
  const auto keep = [&](KxDbHandle handle, StoredDrawing::Object object) {
    drawing.objects.emplace_hint(drawing.objects.end(), handle, std::move(object));
  };
  putObjects(database, false, keep,
             [&](KxDbHandle handle, const KxDbObject& object, const DrawingText::HandleOf& handleOf) {
               keep(handle, storedObject(object.objectId(), ObjectRecord(object), handleOf));
             });
  return drawing;
}

Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, std::string_view text) {
  const bool hasOtherLineEnds = text.substr(0, text.find('\n')).find('\r') != text.npos;
  if (hasOtherLineEnds) return loadDrawing(database, text::withPlainLineEnds(std::string(text)));
  StoredDrawing drawing;
  Kstx::ErrorStatus status = fromText(text, drawing);
  if (status == Kstx::eOk && !(keepTree(drawing) && hasModelSpace(drawing))) status = Kstx::eBadDwgFile;
  if (status == Kstx::eOk) status = loadDrawing(database, std::move(drawing));
  if (status != Kstx::eOk) return status;
  addMissingContents(database);
  database.state().journal.discard();
  database.state().dbmod = 0;
  return status;
}

Kstx::ErrorStatus loadDrawing(KxDbDatabase& database, StoredDrawing drawing) {
  DrawingState& state = database.state();
  for (const auto& [handle, id] : state.objects)
    if (findSlot(id)->isOpen()) return Kstx::eInvalidContext;
  std::vector<std::wstring> mended = replaceEndlessNumbers(drawing);
  const LinetypeNames linetypes = linetypeNames(drawing);
  keepFieldsShallow(drawing);
  Loading loading(database);
  const Kstx::ErrorStatus status = loading.load(drawing);
  if (status != Kstx::eOk) return status;
  state.header = loading.find(drawing.header);
  state.nextHandle = drawing.nextHandle;
  state.created = 0;
  state.mended = std::move(mended);
  state.macros = std::move(drawing.macros);
  loading.swapWith(state.objects);
  state.names.clear();
  state.results = {};
  const LockedLayersOpen all;
  for (const auto& [handle, id] : state.objects) keepValuesInLimits(id);
  setLinetypes(database, linetypes);
  giveStyleItsValuesInUse(database);
  tieLayoutsToBlocks(database);
  state.journal.discard();
  state.extents = {};
  state.dbmod = 0;
  return Kstx::eOk;
}

const std::wstring& storedMacros(const KxDbDatabase& database) { return database.state().macros; }

void setStoredMacros(KxDbDatabase& database, const std::wstring& macros) {
  DrawingState& state = database.state();
  if (state.macros == macros) return;
  state.macros = macros;
  state.dbmod |= 1;
  state.journal.setSaved({});  // undoing what else changed doesn't lead back to the file
}

Kstx::ErrorStatus KxDbDatabase::readDwgFile(const KxString& fileName) {
  Files& files = Host::current().machine.files;
  std::string text;
  switch (files.read(fileName.view(), text)) {
    case FileStatus::Ok:
      break;
    case FileStatus::NotFound:
      return Kstx::eFileNotFound;
    default:
      return Kstx::eFileAccess;
  }
  const Kstx::ErrorStatus status = loadDrawing(*this, text);
  if (status != Kstx::eOk) return status;
  state_->fileName = files.fullName(fileName.view());
  state_->fileHash = std::hash<std::string>()(text);
  followFolder(*this, takeNotedFolder(*this));
  dropUnshownDrawings(*this);
  // Files of attached drawings are read whenever one of them is looked at.
  if (!state_->shownIn) tellOfUnsavedChanges(state_->fileName);
  return status;
}

namespace {

// Has a drawing say that it stands in this file's folder, for as long as it is written there.
class WrittenFolder {
 public:
  WrittenFolder(const KxDbDatabase& drawing, std::wstring_view file) : header_(headerOf(drawing)) {
    header_.noteFolder(folderOf(Machine::current().files.fullName(file)));
  }
  ~WrittenFolder() { header_.noteFolder({}); }
  WrittenFolder(const WrittenFolder&) = delete;
  WrittenFolder& operator=(const WrittenFolder&) = delete;

 private:
  KxDbHeader& header_;
};

std::string textFor(std::wstring_view file, const KxDbDatabase& database, bool isBeforeStep = false) {
  const WrittenFolder here(database, file);
  const WithoutReferenceEdit whole(database, isBeforeStep);
  DrawingText text(withoutObjects(database));
  const auto add = [&](KxDbHandle handle, const auto&... object) { text.add(handle, object...); };
  putObjects(database, isBeforeStep && !whole.isNeeded(), add, add);
  return text.finish();
}

Kstx::ErrorStatus write(std::wstring_view path, const std::string& text) {
  switch (Host::current().machine.files.replace(path, text)) {
    case FileStatus::Ok:
      return Kstx::eOk;
    case FileStatus::NotFound:
      return Kstx::eFileNotFound;
    case FileStatus::Failed:
      return Kstx::eFileWrite;
    default:
      return Kstx::eFileAccess;
  }
}

}  // namespace

Kstx::ErrorStatus writeDrawing(const KxDbDatabase& database, std::wstring_view path, bool isBeforeStep) {
  return write(path, textFor(path, database, isBeforeStep));
}

bool isFileChanged(const KxDbDatabase& database) {
  const DrawingState& state = database.state();
  const auto now = Host::current().machine.files.sum(state.fileName);
  return now && now != state.fileHash;
}

// Fields may tell the file's name, and when it was saved.
Kstx::ErrorStatus KxDbDatabase::saveAs(const KxString& fileName) {
  constexpr int kAtSaving = 2;
  const std::wstring before =
      std::exchange(state_->fileName, Host::current().machine.files.fullName(fileName.view()));
  // A folder that was moved under an open drawing has taken its files along.
  if (const KxString folder = folderOf(before);
      !folder.isEmpty() && !Host::current().machine.files.isFolder(folder.view()))
    followFolder(*this, folder);
  const Kstx::ErrorStatus status = [&] {
    SavingStamp stamp(*this);
    vrdbEvaluateFields(this, kAtSaving, false);
    const std::string text = textFor(fileName.view(), *this);
    const Kstx::ErrorStatus written = write(fileName.view(), text);
    if (written != Kstx::eOk) return written;
    stamp.keep();
    state_->fileHash = std::hash<std::string>()(text);
    return written;
  }();
  if (status != Kstx::eOk) {
    state_->fileName = before;
    vrdbEvaluateFields(this, kAtSaving, false);
    return status;
  }
  state_->dbmod = 0;
  state_->journal.noteSaved();
  return Kstx::eOk;
}

KxString KxDbDatabase::getFilename() const { return state_->fileName; }
