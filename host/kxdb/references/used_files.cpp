#include "host/kxdb/references/used_files.h"

#include "afx/ole_item.h"
#include "host/kxdb/drawing_properties.h"
#include "host/kxdb/drawing_state.h"
#include "kxcore/paths.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/ole_frame.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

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

// The file where it is now.
KxString followed(const KxString& file, const KxString& before, const KxString& now) {
  const std::wstring place = kxutPathIsRelative(file) ? L"" : keptPlace(file, before, now);
  return isFile(place) ? KxString(place) : file;
}

struct Connection {
  KxString file;
  KxString part;  // of it, with the mark before it
};

Connection taken(const KxString& connection) {
  const std::wstring_view whole = connection.view();
  const std::size_t end = std::min(whole.find(L'!'), whole.size());
  return {KxString(whole.substr(0, end)), KxString(whole.substr(end))};
}

}  // namespace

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

KxString sourceText(const KxDbDataLink& link) {
  const KxString namesake = link.lastFile().namesake;
  return namesake.isEmpty() ? link.connectionString()
                            : link.connectionString() + L", which is gone; read from " + namesake.view();
}

// Of an object of another application that is linked to its file.
static void followLinkedFile(KxDbObjectId id, const KxString& before, const KxString& now) {
  const KxDbObjectPointer<KxDbOle2Frame> frame(id, KxDb::kForWrite);
  COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
  if (!item || item->GetLinkSource().empty()) return;
  const KxString file = item->GetLinkSource(), place = followed(file, before, now);
  if (!(place == file)) item->SetLinkSource(place);
}

void followMovedFolder(KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  const LockedLayersOpen all;
  const KxDbSavingRecord* record = savingRecordOf(drawing);
  const KxString now = folderOf(drawing.getFilename()), saved = record ? record->folder() : KxString();
  const KxString before = saved.compareNoCase(now.view()) == 0 ? KxString() : saved;
  for (const auto& [handle, id] : drawing.state().objects) {
    if (const auto* block = liveObject<KxDbBlockTableRecord>(id);
        !before.isEmpty() && block && block->isFromExternalReference())
      KxDbObjectPointer<KxDbBlockTableRecord>(id, KxDb::kForWrite)
          ->setPathName(followed(block->pathName(), before, now));
    if (!before.isEmpty() && liveObject<KxDbOle2Frame>(id)) followLinkedFile(id, before, now);
    if (const auto* link = liveObject<KxDbDataLink>(id)) {
      const auto [file, part] = taken(link->connectionString());
      const bool isFollowed = !before.isEmpty() && !kxutPathIsRelative(file);
      KxDbObjectPointer<KxDbDataLink>(id, KxDb::kForWrite)
          ->setConnectionString(isFollowed ? followed(file, before, now) + part.view()
                                           : presentConnection(*link));
    }
  }
}

WrittenFolder::WrittenFolder(const KxDbDatabase& drawing, const KxString& file) : drawing_(drawing) {
  if (const KxDbSavingRecord* record = savingRecordOf(drawing)) before_ = record->folder();
  set(folderOf(Machine::current().files.fullName(file.view())));
}

// One that was never saved names its files whole.
void WrittenFolder::set(const KxString& folder) const {
  const KxDbSavingRecord* record = savingRecordOf(drawing_);
  if (!record) return;
  const UnnoticedChange quiet(drawing_);
  const KxDbObjectPointer<KxDbSavingRecord> open(record->objectId(), KxDb::kForWrite);
  if (open) open->setFolder(folder);
}
