#include "host/kxdb/references/used_files.h"

#include <algorithm>
#include <functional>
#include <set>
#include <string>

#include "afx/ole_item.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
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

KxArray<KxString> partsOf(const KxString& path) {
  KxArray<KxString> parts = kxutSplitString(path, L'\\');
  if (parts.last().isEmpty()) parts.removeAt(parts.length() - 1);  // of a drive's own folder
  return parts;
}

// Where a file would be that has kept its place to a folder; empty where that can't be told.
std::wstring keptPlace(const KxString& file, const KxString& before, const KxString& now) {
  const KxArray<KxString> path = partsOf(file), from = partsOf(before), to = partsOf(now);
  int same = 0;
  while (same < from.length() && same < path.length() && path[same].compareNoCase(from[same].view()) == 0)
    ++same;
  const int above = to.length() - (from.length() - same);
  if (same == 0 || same == path.length() || above < 1) return {};
  std::wstring place(to[0].view());
  for (int i = 1; i < above; ++i) place += L"\\" + std::wstring(to[i].view());
  for (int i = same; i < path.length(); ++i) place += L"\\" + std::wstring(path[i].view());
  return place;
}

bool isFile(std::wstring_view path) { return !path.empty() && Machine::current().files.isFile(path); }

// Whether a file stood in the folder that was moved or copied with the drawing: that is the outermost one
// with another place. Of a drive only what stands there itself.
bool stoodInMovedFolder(const KxString& file, const KxString& before, const KxString& now) {
  KxArray<KxString> from = partsOf(before), to = partsOf(now);
  while (from.length() > 2 && to.length() > 2 && from.last().compareNoCase(to.last().view()) == 0) {
    from.removeAt(from.length() - 1);
    to.removeAt(to.length() - 1);
  }
  const KxArray<KxString> path = partsOf(file);
  const bool isBelow =
      path.length() > from.length() &&
      std::equal(from.begin(), from.end(), path.begin(),
                 [](const auto& one, const auto& other) { return one.compareNoCase(other.view()) == 0; });
  return isBelow && (from.length() > 1 || path.length() == 2);
}

// The file that a drawing uses now.
KxDbStandIn followed(const KxDbStandIn& used, const KxString& before, const KxString& now) {
  if (kxutPathIsRelative(used.file)) return used;
  const KxString& meant = used.awaited.isEmpty() ? used.file : used.awaited;
  const std::wstring kept = keptPlace(meant, before, now);
  const KxString place = kept.empty() ? meant : KxString(kept);
  if (place.compareNoCase(used.file.view()) == 0) return {used.file, {}};
  if (isFile(place.view())) return {place, {}};
  const bool isAwaited = !used.awaited.isEmpty() || stoodInMovedFolder(used.file, before, now);
  return {isFile(meant.view()) ? meant : used.file, isAwaited ? place : KxString()};
}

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

std::size_t lengthOfFile(std::wstring_view connection) {
  const std::size_t first = std::min(connection.find(L'!'), connection.size());
  for (std::size_t end = first;; end = std::min(connection.find(L'!', end + 1), connection.size())) {
    const std::wstring_view file = connection.substr(0, end);
    if (file.find(L'.', file.find_last_of(L"\\/") + 1) != file.npos) return end;
    if (end == connection.size()) return first;
  }
}

KxString wholeConnection(const KxDbDataLink& link) {
  const auto [file, part] = taken(link.connectionString());
  if (file.isEmpty()) return link.connectionString();
  KxString whole;
  kxutCombinePath(link.database() ? folderOf(link.database()->getFilename()) : KxString(), file, whole);
  return KxString(Machine::current().files.fullName(whole.view())) + part.view();
}

KxString presentConnection(const KxDbDataLink& link) {
  const KxString whole = wholeConnection(link);
  return isFile(taken(whole).file.view()) ? whole : link.connectionString();
}

// One that was never saved names its files whole.
static void noteFolder(const KxDbDatabase& drawing, const KxString& folder) {
  const KxDbSavingRecord* record = savingRecordOf(drawing);
  if (!record) return;
  const UnnoticedChange quiet(drawing);
  const KxDbObjectPointer<KxDbSavingRecord> open(record->objectId(), KxDb::kForWrite);
  if (open) open->setFolder(folder);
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
  const LockedLayersOpen all;
  for (const auto& [handle, id] : drawing.state().objects) {
    if (const auto* block = liveObject<KxDbBlockTableRecord>(id)) follow(*block, following);
    if (const auto* link = liveObject<KxDbDataLink>(id)) follow(*link, following);
    if (const auto* frame = liveObject<KxDbOle2Frame>(id);
        frame && (isMoved || !frame->standIn().awaited.isEmpty()))
      follow(*frame, following);
  }
}

// As it was saved last.
KxString formerFolder(const KxDbDatabase& drawing) {
  const KxDbSavingRecord* record = savingRecordOf(drawing);
  return record && !record->folder().isEmpty() ? record->folder() : folderOf(drawing.getFilename());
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
  const KxString before = formerFolder(drawing), now = folderOf(drawing.getFilename());
  const bool isMoved = before.compareNoCase(now.view()) != 0;
  followAll(drawing, isMoved, [&](const KxDbStandIn& used) { return followed(used, before, now); });
  nameLinkedFilesWhole(drawing);
  if (isMoved) noteFolder(drawing, now);
}

void followToNewPlace(KxDbDatabase& drawing) {
  const KxString before = formerFolder(drawing), now = folderOf(drawing.getFilename());
  if (Machine::current().files.isFolder(before.view())) return;
  const bool isOverItsOwn = isFile(drawing.getFilename().view());  // which was moved with the folder
  followAll(drawing, true, [&](const KxDbStandIn& used) {
    const KxDbStandIn there = followed(used, before, now);
    return there.awaited.isEmpty() || (isOverItsOwn && !isFile(used.file.view())) ? there : used;
  });
}

void tellOfStandIns(const KxDbDatabase& drawing) {
  std::set<std::wstring, text::LessNoCase> told;
  const Following tell = [&](const KxDbStandIn& used) {
    if (!used.awaited.isEmpty() && isFile(used.file.view()) &&
        told.insert(std::wstring(used.awaited.view())).second)
      kxutComplain(L"%s isn't there. %s is used in its place, and can't be changed from here.\n",
                   used.awaited, used.file);
    return used;
  };
  const IdSet used = usedObjects(drawing);
  for (const auto& [handle, id] : drawing.state().objects) {
    if (!used.contains(id)) continue;
    if (const auto* block = liveObject<KxDbBlockTableRecord>(id)) follow(*block, tell);
    if (const auto* link = liveObject<KxDbDataLink>(id)) follow(*link, tell);
    if (const auto* frame = liveObject<KxDbOle2Frame>(id); frame && !frame->standIn().awaited.isEmpty())
      follow(*frame, tell);
  }
}

WrittenFolder::WrittenFolder(const KxDbDatabase& drawing, const KxString& file) : drawing_(drawing) {
  if (const KxDbSavingRecord* record = savingRecordOf(drawing)) before_ = record->folder();
  noteFolder(drawing, folderOf(Machine::current().files.fullName(file.view())));
}

WrittenFolder::~WrittenFolder() { noteFolder(drawing_, before_); }
