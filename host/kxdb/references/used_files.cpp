/*
 * Keeps the names of used files right when a drawing changes its folder. External reference
 * blocks, data links and linked OLE frames each go through a follow overload, which hands the
 * present name, with the file it may stand in for, to a search function and writes back what that
 * changed. The folders to search from come from the drawing's saving record, else from its header
 * or file name, so they are read before the new ones are noted. WrittenFolder swaps these folders
 * while a file is written and puts the former ones back.
 */
#include "host/kxdb/references/used_files.h"

#include <algorithm>
#include <functional>
#include <set>
#include <string>

#include "afx/ole_item.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/paths.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/ole_frame.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

KxString folderOf(const KxString& file) {
  KxString folder, name;
  kxutSplitPath(file, folder, name);
  return folder;
}

namespace {

struct Connection {
  KxString file;
  KxString part;  // of it, with the mark before it
};

Connection taken(const KxString& connection) {
  const std::wstring_view whole = connection.view();
  const std::size_t end = lengthOfFile(whole);
  return {KxString(whole.substr(0, end)), KxString(whole.substr(end))};
}

}  // namespace

// Tries each exclamation mark behind the last separator until the name before it has a dot. In
// "C:\a\parts!1.xlsx!Sheet1" the name starts at 5; "parts" has no dot, "parts!1.xlsx" has one, so
// 17 is returned and "!Sheet1" is left. Without any dot the first mark counts: "data!Sheet1" gives
// 4.
std::size_t lengthOfFile(std::wstring_view connection) {
  // Without a separator, npos + 1 wraps to 0 and the name starts at the beginning.
  const std::size_t name = connection.find_last_of(L"\\/") + 1;
  const std::size_t first = std::min(connection.find(L'!', name), connection.size());
  for (std::size_t end = first;; end = std::min(connection.find(L'!', end + 1), connection.size())) {
    if (connection.substr(name, end - name).find(L'.') != connection.npos) return end;
    if (end == connection.size()) return first;
  }
}

KxString wholeConnection(const KxDbDataLink& link) {
  const auto [file, part] = taken(link.connectionString());
  // A connection without a file stays as it is; combined with the folder it would name the folder
  // itself.
  if (file.isEmpty()) return link.connectionString();
  KxString whole;
  kxutCombinePath(link.database() ? folderOf(link.database()->getFilename()) : KxString(), file, whole);
  return KxString(Machine::current().files.fullName(whole.view())) + part.view();
}

KxString presentConnection(const KxDbDataLink& link) {
  const KxString whole = wholeConnection(link);
  return isFile(taken(whole).file.view()) ? whole : link.connectionString();
}

static void noteFolders(const KxDbDatabase& drawing, const FormerFolders& folders) {
  const KxDbSavingRecord* record = savingRecordOf(drawing);
  // Nothing is opened for writing when both folders are noted already. Case counts here, unlike in
  // the comparisons that tell whether a drawing has moved.
  if (!record || (record->folder() == folders.last && record->origin() == folders.origin)) return;
  const UnnoticedChange quiet(drawing);
  const KxDbObjectPointer<KxDbSavingRecord> open(record->objectId(), KxDb::kForWrite);
  if (!open) return;
  open->setFolder(folders.last);
  open->setOrigin(folders.origin);
}

KxString awaitedFor(const KxString& file, const KxDbStandIn& standIn) {
  return standIn.file == file ? standIn.awaited : KxString();
}

KxDbStandIn fileOf(const KxDbDataLink& link) {
  const KxString file = taken(wholeConnection(link)).file,
                 awaited = awaitedFor(taken(link.connectionString()).file, link.standIn());
  const bool isMeant = !awaited.isEmpty() && (isFile(awaited.view()) || !isFile(file.view()));
  return isMeant ? KxDbStandIn{awaited, {}} : KxDbStandIn{file, awaited};
}

KxString sourceText(const KxDbDataLink& link) {
  const auto [file, awaited] = fileOf(link);
  const KxString named = (awaited.isEmpty() ? file : awaited) + taken(link.connectionString()).part.view();
  // With an awaited file, fileOf has already found it missing, so the text says that it is gone.
  // Otherwise a namesake may have been read last, though the named file may be back by now.
  const KxString read = awaited.isEmpty() ? link.lastFile().namesake : file;
  if (read.isEmpty()) return named;
  return named + (isFile(taken(named).file.view()) ? L", last read from " : L", which is gone; read from ") +
         read.view();
}

namespace {

using Following = std::function<KxDbStandIn(const KxDbStandIn&)>;

// Each kind of object tells and takes the name of its file in a way of its own.
template <typename Holder, typename SetFile>
void follow(const Holder& holder, const KxString& file, const Following& following, const SetFile& setFile) {
  // The search function decides alone what is used from now on. Returning its argument unchanged
  // leaves the object unopened, which tellOfStandIns relies on to go through the objects just for
  // reading.
  const KxDbStandIn used{file, awaitedFor(file, holder.standIn())}, now = following(used);
  if (now == used) return;
  const KxDbObjectPointer<Holder> open(holder.objectId(), KxDb::kForWrite);
  if (!open) return;
  if (!(now.file == file)) setFile(*open, now.file);
  open->setStandIn(now.awaited.isEmpty() ? KxDbStandIn() : now);
}

void follow(const KxDbBlockTableRecord& block, const Following& following) {
  if (block.isFromExternalReference())
    follow(block, block.pathName(), following,
           [](KxDbBlockTableRecord& open, const KxString& now) { open.setPathName(now); });
}

void follow(const KxDbDataLink& link, const Following& following) {
  // The part behind the file is kept aside and put back after the new name, so the link still
  // reads the same range.
  const Connection before = taken(link.connectionString());
  follow(link, before.file, following, [&before](KxDbDataLink& open, const KxString& now) {
    open.setConnectionString(now + before.part.view());
  });
}

// An object of another application that is linked to its file.
void follow(const KxDbOle2Frame& frame, const Following& following) {
  const COleClientItem* item = frame.getOleClientItem();
  if (item && !item->GetLinkSource().empty())
    follow(frame, item->GetLinkSource(), following, [](const KxDbOle2Frame& open, const KxString& now) {
      open.getOleClientItem()->SetLinkSource(now);
    });
}

void followAll(const KxDbDatabase& drawing, bool isMoved, const Following& following) {
  const UnnoticedChange quiet(drawing);
  // Objects on locked layers have to follow too.
  const LockedLayersOpen all;
  for (const auto& [handle, id] : drawing.state().objects) {
    if (const auto* block = liveObject<KxDbBlockTableRecord>(id)) follow(*block, following);
    if (const auto* link = liveObject<KxDbDataLink>(id)) follow(*link, following);
    // In a drawing that wasn't moved, frames are searched for only while they await another file.
    if (const auto* frame = liveObject<KxDbOle2Frame>(id);
        frame && (isMoved || !frame->standIn().awaited.isEmpty()))
      follow(*frame, following);
  }
}

// By its bare name, while the file that is meant is away.
void showNamesakes(const KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  const Following orOther = [&](const KxDbStandIn& used) { return orNamesake(used, drawing); };
  for (const KxDbObjectId& id : attachedBlocks(drawing))
    follow(*liveObject<KxDbBlockTableRecord>(id), orOther);
}

// As it was saved last. One that was never saved names its files whole.
FormerFolders formerFolders(const KxDbDatabase& drawing) {
  // The record goes first and alone can tell an origin. The header's folder comes next, and the
  // folder of the drawing's own file is the last resort.
  const KxDbSavingRecord* record = savingRecordOf(drawing);
  if (record && !record->folder().isEmpty()) return {record->folder(), record->origin()};
  const KxString& noted = headerOf(drawing).folder();
  return {noted.isEmpty() ? folderOf(drawing.getFilename()) : noted, {}};
}

// A drawing that misses files may still find them when it comes to stand where it belongs.
KxString originNow(const FormerFolders& from, bool isComplete) {
  // The origin outlives several moves. Saved in A and opened in B with files missing, a drawing
  // notes A as its origin; opened in C it still notes A, until a search finds all files and clears
  // it.
  if (isComplete) return {};
  return from.origin.isEmpty() ? from.last : from.origin;
}

void nameLinkedFilesWhole(const KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  for (const auto& [handle, id] : drawing.state().objects)
    if (const auto* link = liveObject<KxDbDataLink>(id); link && link->standIn().awaited.isEmpty())
      if (const KxDbObjectPointer<KxDbDataLink> open(id, KxDb::kForWrite); open)
        open->setConnectionString(presentConnection(*link));
}

}  // namespace

void followMovedFolder(KxDbDatabase& drawing) {
  // To be read before noteFolders and noteFolder below replace what it reads.
  const FormerFolders from = formerFolders(drawing);
  const KxString now = folderOf(drawing.getFilename());
  const bool isMoved = from.last.compareNoCase(now.view()) != 0;
  bool isComplete = true;
  followAll(drawing, isMoved, [&](const KxDbStandIn& used) {
    // A drawing that stayed where it was searches from its present folder and without an origin.
    const KxDbStandIn found = findUsed(used, isMoved ? from : FormerFolders{now, {}}, now);
    isComplete = isComplete && isCertain(found);
    return found;
  });
  showNamesakes(drawing);
  nameLinkedFilesWhole(drawing);
  noteFolders(drawing, {now, originNow(from, isComplete)});
  headerOf(drawing).noteFolder({});
}

void followToNewPlace(KxDbDatabase& drawing) {
  const FormerFolders from = formerFolders(drawing);
  const KxString now = folderOf(drawing.getFilename());
  if (from.last.compareNoCase(now.view()) == 0) return;
  // When the old folder is gone, it was moved rather than the drawing copied out of it, and the
  // files are searched as relative to the old place. Otherwise they are searched from the new
  // folder.
  const bool isMoved = !Machine::current().files.isFolder(from.last.view());
  const bool isOverItsOwn =
      isMoved && isFile(drawing.getFilename().view());  // which was moved with the folder
  bool isComplete = true;
  followAll(drawing, true, [&](const KxDbStandIn& used) {
    const KxDbStandIn there = findUsed(used, {isMoved ? from.last : now, from.origin}, now);
    isComplete = isComplete && isCertain(there);
    return there.awaited.isEmpty() || (isOverItsOwn && !isFile(used.file.view())) ? there : used;
  });
  // The last folder stays the old one here; the new one is noted by WrittenFolder during the
  // write.
  noteFolders(drawing, {from.last, originNow(from, isComplete)});
}

void tellOfStandIn(const KxDbStandIn& used) {
  kxutComplain(L"%s isn't there. %s is used in its place, and can't be changed from here.\n", used.awaited,
               used.file);
}

void tellOfStandIns(const KxDbDatabase& drawing) {
  std::set<std::wstring, text::LessNoCase> told;
  const Following tell = [&](const KxDbStandIn& used) {
    if (!used.awaited.isEmpty() && isFile(used.file.view()) &&
        told.insert(std::wstring(used.awaited.view())).second)
      tellOfStandIn(used);
    return used;
  };
  const IdSet used = shownObjects(drawing);
  for (const auto& [handle, id] : drawing.state().objects) {
    if (!used.contains(id)) continue;
    if (const auto* link = liveObject<KxDbDataLink>(id)) follow(*link, tell);
    if (const auto* frame = liveObject<KxDbOle2Frame>(id); frame && !frame->standIn().awaited.isEmpty())
      follow(*frame, tell);
  }
}

WrittenFolder::WrittenFolder(const KxDbDatabase& drawing, const KxString& file) : drawing_(drawing) {
  if (const KxDbSavingRecord* record = savingRecordOf(drawing))
    before_ = {record->folder(), record->origin()};
  const KxString folder = folderOf(Machine::current().files.fullName(file.view()));
  const bool isElsewhere = folder.compareNoCase(before_.last.view()) != 0;
  // Written to B, a drawing with last folder A and no origin says {B, A}, so that the copy can
  // find its files from A. Written to its own folder, it keeps the origin it has.
  noteFolders(drawing, {folder, isElsewhere ? originNow(before_, false) : before_.origin});
  headerOf(drawing).noteFolder(folder);
}

// The drawing in memory goes back to its own folders, whether or not the write succeeded. It has
// to outlive this object, which holds just a reference to it.
WrittenFolder::~WrittenFolder() {
  noteFolders(drawing_, before_);
  headerOf(drawing_).noteFolder({});
}
