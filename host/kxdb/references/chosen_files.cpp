/*
 * Reads and writes the file name that a block, an OLE frame or a data link holds, and searches the
 * disk for that file. chosenBy() and choose() translate between these kinds of object and a
 * ChosenFile; what lies between them works on paths alone. seek() answers where a file is now
 * without changing the object, while followFolder() rewrites what the objects hold after the
 * drawing's folder changed. That needs the old folder, which takeNotedFolder() hands out and
 * clears at the same time.
 */
#include "host/kxdb/references/chosen_files.h"

#include <algorithm>
#include <set>
#include <span>
#include <vector>

#include "afx/ole_item.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/header.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/link_file.h"
#include "kxdb/ole_frame.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/ole/item_record.h"
#include "strings/characters.h"

namespace {

// By its full path; its way is empty where that follows from the path.
struct ChosenFile {
  // Where the way isn't empty it is tried first, and the path is only the second place to look.
  KxString path, way;

  friend bool operator==(const ChosenFile&, const ChosenFile&) = default;
};

bool isFile(std::wstring_view path) { return !path.empty() && Machine::current().files.isFile(path); }

// Without making the whole object, which may be large.
KxString linkSourceOf(const KxDbOle2Frame& frame) {
  const KxArray<std::uint8_t>& data = frame.itemData();
  const std::span<const BYTE> bytes(data.asArrayPtr(), static_cast<std::size_t>(data.length()));
  // The record starts after a leading DWORD, and subspan() must not be asked to skip more than
  // there is.
  if (bytes.size() < sizeof(DWORD)) return {};
  const auto record = OleItemRecord::fromBytes(bytes.subspan(sizeof(DWORD)));
  return record ? KxString(record->source) : KxString();
}

// Each kind of object names its file in a way of its own.
ChosenFile chosenBy(const KxDbObject& object) {
  const auto with = [](const KxString& path, const KxDbFileWay& known) {
    // The way was noted for one certain path. When the object names another by now, the way no
    // longer belongs to it and is dropped.
    return ChosenFile{path, known.path == path ? known.way : KxString()};
  };
  if (const auto* block = dynamic_cast<const KxDbBlockTableRecord*>(&object))
    return with(block->pathName(), block->fileWay());
  if (const auto* frame = dynamic_cast<const KxDbOle2Frame*>(&object))
    return with(linkSourceOf(*frame), frame->fileWay());
  const auto* link = dynamic_cast<const KxDbDataLink*>(&object);
  if (!link) return {};
  const KxString connection = link->connectionString();
  return with(KxString(connection.view().substr(0, lengthOfFile(connection.view()))), link->fileWay());
}

void choose(KxDbObject& object, const ChosenFile& file) {
  const KxDbFileWay way = file.way.isEmpty() ? KxDbFileWay() : KxDbFileWay{file.path, file.way};
  if (auto* block = dynamic_cast<KxDbBlockTableRecord*>(&object)) {
    block->setPathName(file.path);
    block->setFileWay(way);
  } else if (auto* frame = dynamic_cast<KxDbOle2Frame*>(&object)) {
    if (COleClientItem* item = frame->getOleClientItem(); item && item->GetLinkSource() != file.path.view())
      item->SetLinkSource(file.path);
    frame->setFileWay(way);
  } else if (auto* link = dynamic_cast<KxDbDataLink*>(&object)) {
    const KxString connection = link->connectionString();
    // Only the file at the front is exchanged; what follows it in the connection string is kept.
    link->setConnectionString(file.path + connection.view().substr(lengthOfFile(connection.view())));
    link->setFileWay(way);
  }
}

KxArray<KxString> partsOf(const KxString& path) {
  KxArray<KxString> parts = kxutSplitString(path, L'\\');
  if (parts.last().isEmpty()) parts.removeAt(parts.length() - 1);  // of a drive's own folder
  return parts;
}

int sameParts(const KxArray<KxString>& one, const KxArray<KxString>& other) {
  int same = 0;
  while (same < one.length() && same < other.length() && one[same].compareNoCase(other[same].view()) == 0)
    ++same;
  return same;
}

// The way from a folder to a file; the whole path where there is none.
KxString wayFrom(const KxString& folder, const KxString& file) {
  // From C:\jobs\a to C:\jobs\b\x.dwg the first two parts are the same, so one step up for a and
  // then the rest give ..\b\x.dwg.
  const KxArray<KxString> from = partsOf(folder), path = partsOf(file);
  const int same = sameParts(from, path);
  // Besides a file on another drive, this catches a way that is relative already: it has no first
  // part in common with a full folder and comes back unchanged, which followed() relies on.
  if (same == 0) return file;
  std::wstring way;
  for (int i = same; i < from.length(); ++i) way += L"..\\";
  for (int i = same; i < path.length(); ++i) way += (i > same ? L"\\" : L"") + std::wstring(path[i].view());
  return way;
}

std::wstring placeFrom(const KxString& folder, const ChosenFile& file) {
  KxString place;
  kxutCombinePath(folder, file.way.isEmpty() ? file.path : file.way, place);
  return Machine::current().files.fullName(place.view());
}

KxString ownFolder(const KxDbDatabase* drawing) {
  return drawing ? folderOf(drawing->getFilename()) : KxString();
}

// Whether a file stood in the folder that was moved or copied with the drawing: that is the outermost one
// with another place. Of a drive only what stands there itself.
bool stoodInMovedFolder(const KxString& file, const KxString& before, const KxString& now) {
  KxArray<KxString> from = partsOf(before), to = partsOf(now);
  // From C:\jobs\a\dwg to D:\new\a\dwg the equal names dwg and a are taken off, which leaves
  // C:\jobs as the folder that moved. The loop stops at two parts, so a bare drive is left only
  // where the drawing stood in it directly.
  while (from.length() > 2 && to.length() > 2 && from.last().compareNoCase(to.last().view()) == 0) {
    from.removeAt(from.length() - 1);
    to.removeAt(to.length() - 1);
  }
  const KxArray<KxString> path = partsOf(file);
  // Whole parts are compared, so C:\jobs2\x.dwg isn't below C:\jobs. With the drive C: alone,
  // C:\x.dwg counts and C:\lib\x.dwg doesn't.
  const bool isBelow = path.length() > from.length() && sameParts(from, path) == from.length();
  return isBelow && (from.length() > 1 || path.length() == 2);
}

// What is outside of the folder that was moved goes on by its full path.
ChosenFile followed(const ChosenFile& file, const KxString& before, const KxString& now) {
  const bool isMoved = before.compareNoCase(now.view()) != 0;
  ChosenFile moved = file;
  // The way is measured from the old folder and then tried from the new one. When the drawing
  // leaves C:\jobs\a, the file C:\jobs\a\x.dwg gets the way x.dwg and is looked for beside the
  // drawing.
  if (isMoved) moved.way = wayFrom(before, file.way.isEmpty() ? file.path : file.way);
  const std::wstring place = placeFrom(now, moved);
  if (isFile(place)) return {place, {}};
  // A file in C:\lib keeps its full path as long as it is still there. One from the moved folder
  // doesn't, even if the old copy remains: it gets a way and stays wanted near the drawing.
  const bool isRight =
      file.way.isEmpty() && isFile(file.path.view()) && !stoodInMovedFolder(file.path, before, now);
  return isRight || kxutPathIsRelative(file.path) ? file : moved;
}

// The places are tried in order and the first with a file wins. What is found later than at the
// first place comes back with that place as missed, so standsIn() is true of it.
FoundFile seek(const KxDbDatabase* drawing, const ChosenFile& file) {
  const KxString own = ownFolder(drawing);
  const std::wstring place = placeFrom(own, file);
  if (isFile(place)) return {place, {}};
  if (!file.way.isEmpty() && isFile(file.path.view())) return {std::wstring(file.path.view()), place};
  const KxString name = fileNameOf(file.path);
  std::vector<KxString> folders{own};
  for (const std::wstring& support : Host::current().supportPath) folders.push_back(support);
  for (const KxString& folder : folders) {
    const std::wstring other = placeFrom(folder, {name, {}});
    // A search by the bare name could hit the drawing itself, for instance where a block's file in
    // another folder has the same name as the drawing.
    if (isFile(other) && !(drawing && isItself(*drawing, other))) return {other, place};
  }
  // Path and missed are equal here, which says that nothing was found and keeps standsIn() false.
  return {place, place};
}

}  // namespace

FoundFile findFileOf(const KxDbObject& object) {
  const ChosenFile file = chosenBy(object);
  return file.path.isEmpty() ? FoundFile() : seek(object.database(), file);
}

FoundFile findChosen(const KxDbDatabase& drawing, const KxString& path) { return seek(&drawing, {path, {}}); }

std::wstring placeOfFile(const KxDbObject& object) {
  return placeFrom(ownFolder(object.database()), chosenBy(object));
}

void chooseForGood(KxDbObject& object, const KxString& path) { choose(object, {path, {}}); }

void useSameFile(KxDbObject& copy, const KxDbObject& source) {
  const ChosenFile file = chosenBy(source);
  if (file.path.isEmpty()) return;
  const KxString place = placeOfFile(source);
  // The copy may belong to a drawing in another folder, where a relative way would lead elsewhere.
  // So the source's full place becomes the path when a file is there, and otherwise takes the
  // place of the way.
  const ChosenFile same = isFile(place.view()) ? ChosenFile{place, {}}
                          : file.way.isEmpty() ? file
                                               : ChosenFile{file.path, place};
  if (!(same == chosenBy(copy))) choose(copy, same);
}

void followFolder(const KxDbDatabase& drawing, const KxString& before) {
  const KxString now = ownFolder(&drawing);
  const bool isMoved = before.compareNoCase(now.view()) != 0;
  const UnnoticedChange quiet(drawing);
  const LockedLayersOpen all;
  for (const KxDbObjectId& id : drawing.state().usersOfFiles) {
    const auto* object = liveObject<KxDbObject>(id);
    const ChosenFile file = object ? chosenBy(*object) : ChosenFile();
    // In a drawing that wasn't moved, a full path without a way can't get any better, so the disk
    // isn't asked about it.
    const bool isKnown = !isMoved && file.way.isEmpty() && !kxutPathIsRelative(file.path);
    if (file.path.isEmpty() || isKnown) continue;
    const ChosenFile found = followed(file, before, now);
    if (found == file) continue;
    if (const KxDbObjectPointer<KxDbObject> open(id, KxDb::kForWrite); open) choose(*open, found);
  }
}

// Earlier drawings have it in their saving record, and the first ones nowhere.
KxString takeNotedFolder(KxDbDatabase& drawing) {
  // The header's folder goes before that of the saving record. Both are emptied, so that a second
  // call gives the drawing's present folder.
  KxString folder = headerOf(drawing).folder();
  headerOf(drawing).noteFolder({});
  if (const KxDbSavingRecord* record = savingRecordOf(drawing); record && !record->folder().isEmpty()) {
    if (folder.isEmpty()) folder = record->folder();
    const UnnoticedChange quiet(drawing);
    KxDbObjectPointer<KxDbSavingRecord>(record->objectId(), KxDb::kForWrite)->setFolder({});
  }
  return folder.isEmpty() ? ownFolder(&drawing) : folder;
}

void tellOf(const FoundFile& missed) {
  if (missed.standsIn())
    kxutComplain(L"%s isn't there. %s is used in its place, and can't be changed from here.\n", missed.missed,
                 missed.path);
  else
    kxutComplain(L"%s isn't there. What shows it stays as it was.\n", missed.missed);
}

void tellOfMissedFiles(const KxDbDatabase& drawing) {
  std::vector<std::pair<KxDbObjectId, FoundFile>> missed;
  for (const KxDbObjectId& id : drawing.state().usersOfFiles) {
    const auto* object = liveObject<KxDbObject>(id);
    if (!object || object->isKindOf(KxDbBlockTableRecord::desc())) continue;
    if (const FoundFile found = findFileOf(*object); !found.missed.empty()) missed.emplace_back(id, found);
  }
  // Which objects are shown is worked out only when something is missed.
  if (missed.empty()) return;
  const IdSet shown = shownObjects(drawing);
  std::set<std::wstring, text::LessNoCase> told;
  // A place is entered in told only for a shown object. The other way round, a hidden object would
  // use up the one message for a file that a shown one misses too.
  for (const auto& [id, found] : missed)
    if (shown.contains(id) && told.insert(found.missed).second) tellOf(found);
}
