#include "host/kxdb/references/external_files.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/xref_service.h"
#include "kxcore/print.h"
#include "kxcore/regeneration.h"
#include "kxdb/block.h"
#include "kxdb/external_references.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

static int readings = 0;
int externalReadings() { return readings; }

ExternalFile::ExternalFile(std::wstring path, KxDbDatabase& shownIn)
    : path_(std::move(path)), shownIn_(shownIn), known_(contents()) {
  read();
}

std::size_t ExternalFile::contents() const {
  std::string text;
  const bool isRead = Machine::current().files.read(path_, text) == FileStatus::Ok;
  return isRead ? std::hash<std::string>()(text) : 0;
}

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
  known_ = now;
  return status;
}

// A drawing that refers back to the one that shows it isn't shown there again.
ExternalFile* externalFileOf(const KxDbBlockTableRecord& block) {
  KxDbDatabase* own = block.database();
  if (!block.isFromExternalReference() || !own) return nullptr;
  KxString found;
  kxdbHostApplicationServices()->findFile(found, block.pathName(), own, kKxDbFindXrefDrawing);
  if (found.isEmpty()) return nullptr;
  const std::wstring file = Machine::current().files.fullName(found.view());
  KxDbDatabase& outermost = own->state().shownIn ? *own->state().shownIn : *own;
  if (text::equalNoCase(file, outermost.getFilename().view())) return nullptr;
  std::unique_ptr<ExternalFile>& held = outermost.state().externalFiles[file];
  if (!held) held = std::make_unique<ExternalFile>(file, outermost);
  return held.get();
}

KxDbDatabase* KxDbBlockTableRecord::xrefDatabase(bool) const {
  const ExternalFile* file = externalFileOf(*this);
  return file ? file->drawing() : nullptr;
}

std::vector<KxDbObjectId> externalBlocks(const KxDbDatabase& drawing) {
  std::vector<KxDbObjectId> found;
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
  if (!blocks) return found;
  for (const KxDbObjectId& id : blocks->recordIds())
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && block->isFromExternalReference())
      found.push_back(id);
  return found;
}

namespace {

// With those that its drawing shows in turn.
void collectFiles(KxDbObjectId id, std::vector<ExternalFile*>& files) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
  ExternalFile* file = block ? externalFileOf(*block) : nullptr;
  if (!file || std::find(files.begin(), files.end(), file) != files.end()) return;
  files.push_back(file);
  if (!file->drawing()) return;
  for (const KxDbObjectId& inner : externalBlocks(*file->drawing())) collectFiles(inner, files);
}

bool needsReload(KxDbObjectId block) {
  std::vector<ExternalFile*> files;
  collectFiles(block, files);
  return std::any_of(files.begin(), files.end(), [](const ExternalFile* file) { return file->hasChanged(); });
}

}  // namespace

bool showsFile(const KxDbDatabase& drawing, std::wstring_view path) {
  std::vector<ExternalFile*> files;
  for (const KxDbObjectId& block : externalBlocks(drawing)) collectFiles(block, files);
  return std::any_of(files.begin(), files.end(),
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

Kstx::ErrorStatus kxdbReloadXrefs(const KxArray<KxDbObjectId>& blocks, bool quiet) {
  Kstx::ErrorStatus result = Kstx::eOk;
  for (const KxDbObjectId& id : blocks) {
    std::vector<ExternalFile*> files;
    collectFiles(id, files);
    Kstx::ErrorStatus status = files.empty() ? Kstx::eFileNotFound : Kstx::eOk;
    for (ExternalFile* file : files)
      if (const Kstx::ErrorStatus read = file->read(); read != Kstx::eOk) status = read;
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && !quiet)
      kxutPrintf(status == Kstx::eOk ? L"%s was reloaded.\n" : L"%s can't be read; it stays as it was.\n",
                 block->getName());
    if (status != Kstx::eOk) result = status;
    if (KxDbDatabase* drawing = id.database()) drawing->state().extents.forget();
  }
  if (!blocks.isEmpty()) tellOfNewLayers(blocks[0].database(), LayerOccasion::Reloading);
  return result;
}

void XrefService::reload(const KxArray<KxDbObjectId>& blocks) {
  constexpr int kBlocks = 11;
  kxdbReloadXrefs(blocks, false);
  kxedPostRegen(kBlocks, blocks);
}
