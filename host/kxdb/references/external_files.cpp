#include "host/kxdb/references/external_files.h"

#include <algorithm>

#include "host/files/unsaved_changes.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/used_files.h"
#include "host/kxdb/references/xref_service.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/print.h"
#include "kxcore/regeneration.h"
#include "kxdb/block.h"
#include "kxdb/external_references.h"
#include "kxdb/field.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

static int readings = 0;
int externalReadings() { return readings; }

ExternalFile::ExternalFile(std::wstring path, KxDbDatabase& shownIn)
    : path_(std::move(path)), shownIn_(shownIn), known_(contents()) {
  read();
}

std::size_t ExternalFile::contents() const { return Machine::current().files.sum(path_).value_or(0); }

bool ExternalFile::isThere() const { return Machine::current().files.exists(path_); }

bool ExternalFile::hasChanged() const {
  const std::size_t now = contents();
  return now != 0 && now != known_;
}

Kstx::ErrorStatus ExternalFile::read() {
  const std::size_t now = contents();
  std::unique_ptr<KxDbDatabase> made;
  if (!drawing_) {
    made = std::make_unique<KxDbDatabase>(false);
    made->state().shownIn = &shownIn_;
  }
  const Kstx::ErrorStatus status = (made ? made : drawing_)->readDwgFile(path_);
  if (status != Kstx::eOk) return status;
  ++readings;
  if (made) drawing_ = std::move(made);
  vrdbEvaluateFields(drawing_.get(), kAtOpening, false);
  known_ = now;
  return status;
}

std::wstring fileShownBy(const KxDbBlockTableRecord& block) {
  if (!block.isFromExternalReference()) return {};
  KxString found;
  kxdbHostApplicationServices()->findFile(found, block.pathName(), block.database(), kKxDbFindXrefDrawing);
  return Machine::current().files.fullName((found.isEmpty() ? block.pathName() : found).view());
}

namespace {

KxDbDatabase& outermost(KxDbDatabase& drawing) {
  return drawing.state().shownIn ? *drawing.state().shownIn : drawing;
}
const KxDbDatabase& outermost(const KxDbDatabase& drawing) {
  return drawing.state().shownIn ? *drawing.state().shownIn : drawing;
}

// A drawing that refers back to the one that shows it isn't shown there again.
bool leadsBack(const KxDbBlockTableRecord& block, std::wstring_view file) {
  return text::equalNoCase(file, outermost(*block.database()).getFilename().view());
}

}  // namespace

bool isHeld(const KxDbDatabase& shownIn, std::wstring_view file) {
  const ExternalFiles& files = outermost(shownIn).state().externalFiles;
  const auto held = files.find(std::wstring(file));
  return held != files.end() && held->second->drawing();
}

bool isItself(const KxDbDatabase& drawing, std::wstring_view file) {
  return text::equalNoCase(file, drawing.getFilename().view()) ||
         text::equalNoCase(file, outermost(drawing).getFilename().view());
}

// One that is gone stays as it was read.
ExternalFile* externalFileOf(const KxDbBlockTableRecord& block) {
  if (!block.isFromExternalReference() || !block.database()) return nullptr;
  const std::wstring file = fileShownBy(block);
  if (leadsBack(block, file)) return nullptr;
  KxDbDatabase& shownIn = outermost(*block.database());
  ExternalFiles& files = shownIn.state().externalFiles;
  const auto held = files.find(file);
  if (held != files.end()) return held->second.get();
  if (!Machine::current().files.exists(file)) return nullptr;
  return (files[file] = std::make_unique<ExternalFile>(file, shownIn)).get();
}

KxDbDatabase* KxDbBlockTableRecord::xrefDatabase(bool) const {
  const ExternalFile* file = externalFileOf(*this);
  return file ? file->drawing() : nullptr;
}

std::vector<KxDbObjectId> attachedBlocks(const KxDbDatabase& drawing) {
  std::vector<KxDbObjectId> found;
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
  if (!blocks) return found;
  for (const KxDbObjectId& id : blocks->recordIds())
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && block->isFromExternalReference())
      found.push_back(id);
  return found;
}

std::vector<KxDbObjectId> externalBlocks(const KxDbDatabase& drawing) {
  std::vector<KxDbObjectId> blocks = attachedBlocks(drawing);
  if (blocks.empty()) return blocks;
  const IdSet used = usedObjects(drawing);
  std::erase_if(blocks, [&](KxDbObjectId id) { return !used.contains(id); });
  return blocks;
}

void dropUnshownDrawings(KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  const std::vector<KxDbObjectId> shown = externalBlocks(drawing);
  for (const KxDbObjectId& id : attachedBlocks(drawing))
    if (std::find(shown.begin(), shown.end(), id) == shown.end())
      KxDbObjectPointer<KxDbBlockTableRecord>(id, KxDb::kForWrite)->erase();
}

KxString awaitedDrawing(const KxDbBlockTableRecord& block) {
  return awaitedFor(block.pathName(), block.standIn());
}

namespace {

struct ShownFiles {
  std::vector<ExternalFile*> files;
  std::vector<std::wstring> unread;   // that nothing is known of
  std::vector<KxDbStandIn> standIns;  // for some of these
  bool hasCome = false;               // one of them, since others stand in for it
};

void addOnce(auto& list, const auto& item) {
  if (std::find(list.begin(), list.end(), item) == list.end()) list.push_back(item);
}

// With those that its drawing shows in turn.
void collectFiles(KxDbObjectId id, ShownFiles& shown) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  if (!block || !block->isFromExternalReference() || leadsBack(*block, fileShownBy(*block))) return;
  ExternalFile* file = externalFileOf(*block);
  const KxString awaited = awaitedDrawing(*block);
  if (Machine::current().files.isFile(awaited.view()))
    shown.hasCome = true;
  else if (!awaited.isEmpty() || !file || !file->drawing())
    addOnce(shown.unread, awaited.isEmpty() ? fileShownBy(*block) : std::wstring(awaited.view()));
  if (file && file->drawing() && !awaited.isEmpty())
    addOnce(shown.standIns, KxDbStandIn{file->path(), awaited});
  if (!file || std::find(shown.files.begin(), shown.files.end(), file) != shown.files.end()) return;
  shown.files.push_back(file);
  if (!file->drawing()) return;
  for (const KxDbObjectId& inner : externalBlocks(*file->drawing())) collectFiles(inner, shown);
}

ShownFiles filesShownBy(KxDbObjectId block) {
  ShownFiles shown;
  collectFiles(block, shown);
  return shown;
}

bool needsReload(KxDbObjectId block) {
  const ShownFiles shown = filesShownBy(block);
  return shown.hasCome || std::any_of(shown.files.begin(), shown.files.end(),
                                      [](const ExternalFile* file) { return file->hasChanged(); });
}

}  // namespace

KxArray<KxString> kxdbGetMissingXrefFiles(KxDbObjectId block) {
  const ShownFiles shown = filesShownBy(block);
  KxArray<KxString> missing;
  for (const std::wstring& name : shown.unread) missing.append(name);
  for (const ExternalFile* file : shown.files)
    if (file->drawing() && !file->isThere()) missing.append(file->path());
  return missing;
}

void tellOfMissingFiles(const KxDbDatabase& drawing) { tellOfMissingFiles(externalBlocks(drawing)); }

void tellOfMissingFiles(const std::vector<KxDbObjectId>& blocks) {
  ShownFiles all;
  for (const KxDbObjectId& id : blocks) {
    collectFiles(id, all);
    const auto hasStandIn = [&](const KxString& file) {
      return std::any_of(all.standIns.begin(), all.standIns.end(),
                         [&](const KxDbStandIn& used) { return used.awaited == file; });
    };
    for (const KxString& file : kxdbGetMissingXrefFiles(id))
      if (!hasStandIn(file))
        kxutComplain(L"%s needs a drawing that can't be read: %s\n",
                     KxDbObjectPointer<KxDbBlockTableRecord>(id)->getName(), file);
  }
  for (const KxDbStandIn& used : all.standIns) tellOfStandIn(used);
}

KxString awaitedInPlaceOf(const KxDbDatabase& drawing, std::wstring_view file) {
  ShownFiles shown;
  for (const KxDbObjectId& block : externalBlocks(drawing)) collectFiles(block, shown);
  for (const KxDbStandIn& used : shown.standIns)
    if (text::equalNoCase(used.file.view(), file)) return used.awaited;
  return {};
}

bool showsFile(const KxDbDatabase& drawing, std::wstring_view path) {
  ShownFiles shown;
  for (const KxDbObjectId& block : externalBlocks(drawing)) collectFiles(block, shown);
  return std::any_of(shown.files.begin(), shown.files.end(),
                     [&](const ExternalFile* file) { return text::equalNoCase(file->path(), path); });
}

bool kxdbGetXrefNeedReloadList(const KxDbDatabase* database, KxArray<KxDbObjectId>& changed) {
  changed.removeAll();
  if (!database) database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return false;
  const std::vector<KxDbObjectId> blocks = externalBlocks(*database);
  for (const KxDbObjectId& block : blocks)
    if (needsReload(block)) changed.append(block);
  return !blocks.empty();
}

KxArray<KxDbObjectId> kxdbGetIncompleteXrefs(const KxDbDatabase* database) {
  KxArray<KxDbObjectId> incomplete;
  if (!database) database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return incomplete;
  for (const KxDbObjectId& block : externalBlocks(*database))
    if (!filesShownBy(block).unread.empty()) incomplete.append(block);
  return incomplete;
}

namespace {

struct Reloading {
  bool isRead = false;                     // the block's own file
  std::vector<std::wstring> missing = {};  // or damaged, of all
  Kstx::ErrorStatus status = Kstx::eOk;
};

Reloading reload(KxDbObjectId block) {
  const std::vector<ExternalFile*> files = filesShownBy(block).files;
  Reloading done{.status = files.empty() ? Kstx::eFileNotFound : Kstx::eOk};
  for (ExternalFile* file : files) {
    const Kstx::ErrorStatus status = file->read();
    if (file == files.front()) done.isRead = status == Kstx::eOk;
    if (status == Kstx::eOk) continue;
    done.status = status;
    done.missing.push_back(file->path());
  }
  for (const KxString& file : kxdbGetMissingXrefFiles(block))
    addOnce(done.missing, std::wstring(file.view()));
  return done;
}

void tell(const KxDbBlockTableRecord& block, const Reloading& done) {
  if (done.isRead) {
    kxutPrintf(L"%s was reloaded.\n", block.getName());
    tellOfUnsavedChanges(fileShownBy(block));
  } else {
    kxutComplain(L"%s can't be read; it stays as it was.\n", block.getName());
  }
  for (const std::wstring& file : done.missing) kxutComplain(L"  missing or damaged: %s\n", file);
}

}  // namespace

Kstx::ErrorStatus kxdbReloadXrefs(const KxArray<KxDbObjectId>& blocks, bool quiet) {
  if (blocks.isEmpty()) return Kstx::eOk;
  KxDbDatabase* drawing = blocks[0].database();
  if (drawing) followMovedFolder(*drawing);
  Kstx::ErrorStatus result = Kstx::eOk;
  for (const KxDbObjectId& id : blocks) {
    const Reloading done = reload(id);
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && !quiet) tell(*block, done);
    if (done.status != Kstx::eOk) result = done.status;
  }
  if (!drawing) return result;
  drawing->state().extents.forget();
  followFiles(*drawing);
  tellOfNewLayers(drawing, LayerOccasion::Reloading);
  return result;
}

void XrefService::reload(const KxArray<KxDbObjectId>& blocks) {
  constexpr int kBlocks = 11;
  kxdbReloadXrefs(blocks, false);
  kxedPostRegen(kBlocks, blocks);
}
