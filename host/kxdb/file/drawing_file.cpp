/*
 * Reads drawings from files and writes them, and keeps the state that tells whether a drawing and
 * its file agree. To write, putObjects collects what the header owns and passes the objects on by
 * rising handles, either into a StoredDrawing or as text. Contents chooses for each object between
 * its present state and the one before the step at work. Saving works out the fields under the new
 * name first, and puts the old name back if the file can't be written.
 */
#include "host/kxdb/file/drawing_file.h"

#include <algorithm>
#include <utility>

#include "host/files/unsaved_changes.h"
#include "host/host.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/written_members.h"
#include "host/kxdb/header.h"
#include "host/kxdb/id_set.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/shown_drawings.h"
#include "kxcore/path_parts.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

// What a drawing holds now or held before its last step, which may still go on. What that has added stays,
// unless it is hidden.
class Contents {
 public:
  // Without a step at work the map stays empty, and present states are used. It points into the
  // journal's step, which must stay as it is while this object lives.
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
    // Asked where findEarlier has nothing, so an entity in the map is one that wasn't live before
    // the step. It is left out while invisible.
    const auto* added = earlier_.contains(id) ? liveObject<KxDbEntity>(id) : nullptr;
    return added && added->visibility() == KxDb::kInvisible ? nullptr : object;
  }
  bool has(KxDbObjectId id) const {
    // Ids of another database are refused, since their handles would mean other objects in this
    // file. An object that the step has erased still counts through its earlier state.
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
    // Only owning references lead on; others don't earn an object a place in the file.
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
    // An id met for the second time is skipped, so circles of ownership end.
    if (!contents.has(id) || !found.insert(id).second) continue;
    if (const PackedRecord* earlier = contents.findEarlier(id)) {
      // An earlier state has to be followed by its own references: the present object may own
      // others by now, or be gone.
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
  // References become bare handles, and 0 where the object isn't written, so the file names
  // nothing that it doesn't hold.
  members.translate([&](const StoredId& reference) { return KxDbObjectId(handleOf(reference.id)); });
  return {id.objectClass()->name(), std::move(members)};
}

// By rising handles, as the file has them: what refers to an object that isn't among them refers to none.
template <typename PutEarlier, typename Put>
void putObjects(const KxDbDatabase& database, bool isBeforeStep, PutEarlier putEarlier, Put put) {
  const Contents contents(database, isBeforeStep);
  // The whole set has to be known before the first object is put, because handleOf asks it about
  // objects that come later.
  const IdSet objects = reachable(database, contents);
  const DrawingText::HandleOf handleOf = [&](KxDbObjectId id) {
    return objects.contains(id) ? id.handle() : 0;
  };
  std::vector<std::pair<KxDbHandle, KxDbObjectId>> inOrder;
  for (const KxDbObjectId id : objects) inOrder.emplace_back(id.handle(), id);
  // Handles are unique within a drawing, so they alone settle the order.
  std::sort(inOrder.begin(), inOrder.end());
  for (const auto& [handle, id] : inOrder)
    if (const PackedRecord* earlier = contents.findEarlier(id))
      putEarlier(handle, storedObject(id, earlier->unpacked(), handleOf));
    else
      put(handle, *contents.find(id), handleOf);
}

}  // namespace

StoredDrawing storedDrawing(const KxDbDatabase& database) {
  StoredDrawing drawing = withoutObjects(database);
  const auto keep = [&](KxDbHandle handle, StoredDrawing::Object object) {
    // Handles arrive rising, so the end is the right hint.
    drawing.objects.emplace_hint(drawing.objects.end(), handle, std::move(object));
  };
  putObjects(database, false, keep,
             [&](KxDbHandle handle, const KxDbObject& object, const DrawingText::HandleOf& handleOf) {
               keep(handle, storedObject(object.objectId(), ObjectRecord(object), handleOf));
             });
  return drawing;
}

const std::wstring& storedMacros(const KxDbDatabase& database) { return database.state().macros; }

void setStoredMacros(KxDbDatabase& database, const std::wstring& macros) {
  DrawingState& state = database.state();
  // The same text again must not mark the drawing as changed.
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
  // When loading fails, the name and hash below keep what they had.
  const Kstx::ErrorStatus status = loadDrawing(*this, text);
  if (status != Kstx::eOk) return status;
  state_->fileName = files.fullName(fileName.view());
  // Taken from the text as it was read. isFileChanged compares it with the sum that the files
  // give, so both have to be worked out alike.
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
  // The note goes again when the writing ends, so it doesn't stay in the open drawing.
  ~WrittenFolder() { header_.noteFolder({}); }
  WrittenFolder(const WrittenFolder&) = delete;
  WrittenFolder& operator=(const WrittenFolder&) = delete;

 private:
  KxDbHeader& header_;
};

std::string textFor(std::wstring_view file, const KxDbDatabase& database, bool isBeforeStep = false) {
  // Both guards must stand while the objects are put, since they change what is written.
  const WrittenFolder here(database, file);
  const WithoutReferenceEdit whole(database, isBeforeStep);
  DrawingText text(withoutObjects(database));
  // Takes both forms that putObjects hands over: a stored object from before the step, or a live
  // one with the function for its handles.
  const auto add = [&](KxDbHandle handle, const auto&... object) { text.add(handle, object...); };
  // Where the guard for the reference edit is needed, the objects are written as they are now, not
  // from before the step.
  putObjects(database, isBeforeStep && !whole.isNeeded(), add, add);
  return text.finish();
}

// Only a write that failed midway is told as eFileWrite; whatever isn't named here counts as no
// access.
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

// Leaves the drawing's name, hash and change marks alone, so it also serves for copies beside the
// drawing's own file.
Kstx::ErrorStatus writeDrawing(const KxDbDatabase& database, std::wstring_view path, bool isBeforeStep) {
  return write(path, textFor(path, database, isBeforeStep));
}

bool isFileChanged(const KxDbDatabase& database) {
  const DrawingState& state = database.state();
  const auto now = Host::current().machine.files.sum(state.fileName);
  // Where no sum can be had, as for a file that can't be read, the answer is false.
  return now && now != state.fileHash;
}

// Fields may tell the file's name, and when it was saved.
Kstx::ErrorStatus KxDbDatabase::saveAs(const KxString& fileName) {
  constexpr int kAtSaving = 2;
  // The new name is set before the fields are worked out, so that those which show it are written
  // with it. The old one is kept for a failure.
  const std::wstring before =
      std::exchange(state_->fileName, Host::current().machine.files.fullName(fileName.view()));
  // A folder that was moved under an open drawing has taken its files along.
  if (const KxString folder = folderOf(before);
      !folder.isEmpty() && !Host::current().machine.files.isFolder(folder.view()))
    followFolder(*this, folder);
  // The block ends the stamp's life before the fields are worked out again after a failure. Only a
  // successful write reaches keep and the new hash.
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
    // The fields have taken up the name that failed, so they are worked out once more with the old
    // one.
    vrdbEvaluateFields(this, kAtSaving, false);
    return status;
  }
  // Reached only after a successful write; a failed one leaves the drawing marked as changed.
  state_->dbmod = 0;
  state_->journal.noteSaved();
  return Kstx::eOk;
}

KxString KxDbDatabase::getFilename() const { return state_->fileName; }
