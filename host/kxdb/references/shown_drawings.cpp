/*
 * Finds the external drawings that a block or a whole drawing shows, nested ones included, and
 * answers which are missing, changed, replaced by another file or no longer needed. Starting
 * blocks come from the block table, narrowed to those seen or those used; ShownWalk then follows
 * them from drawing to drawing into one flat list, which the questions about files filter. The
 * list is built anew for each question, so an answer holds only for the moment.
 */
#include "host/kxdb/references/shown_drawings.h"

#include <algorithm>
#include <set>

#include "host/kxcore/complain.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/print.h"
#include "kxdb/block.h"
#include "kxdb/external_references.h"
#include "kxdb/services.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

std::vector<KxDbObjectId> attachedBlocks(const KxDbDatabase& drawing) {
  std::vector<KxDbObjectId> found;
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()));
  if (!blocks) return found;
  for (const KxDbObjectId& id : blocks->recordIds())
    if (const KxDbObjectPointer<KxDbBlockTableRecord> block(id); block && block->isFromExternalReference())
      found.push_back(id);
  return found;
}

namespace {

std::vector<KxDbObjectId> attachedAmong(const KxDbDatabase& drawing,
                                        IdSet (*objectsOf)(const KxDbDatabase& drawing)) {
  std::vector<KxDbObjectId> blocks = attachedBlocks(drawing);
  if (blocks.empty()) return blocks;
  const IdSet among = objectsOf(drawing);
  std::erase_if(blocks, [&](KxDbObjectId id) { return !among.contains(id); });
  return blocks;
}

// Also those that are seen again as soon as an unused block is.
std::vector<KxDbObjectId> keptBlocks(const KxDbDatabase& drawing) {
  return attachedAmong(drawing, [](const KxDbDatabase& all) { return usedObjects(all); });
}

}  // namespace

std::vector<KxDbObjectId> externalBlocks(const KxDbDatabase& drawing) {
  return attachedAmong(drawing, shownObjects);
}

void dropUnshownDrawings(KxDbDatabase& drawing) {
  const UnnoticedChange quiet(drawing);
  // Both this list and the one that the loop runs over are complete before the first erase, so
  // erasing disturbs neither.
  const std::vector<KxDbObjectId> kept = keptBlocks(drawing);
  for (const KxDbObjectId& id : attachedBlocks(drawing))
    if (std::find(kept.begin(), kept.end(), id) == kept.end())
      KxDbObjectPointer<KxDbBlockTableRecord>(id, KxDb::kForWrite)->erase();
}

namespace {

// Meets each drawing once, with those that it shows in turn.
class ShownWalk {
 public:
  // Adds a drawing before those inside it, so the block's own comes first in the list. If A shows
  // B and C, and B shows C, the list is A, B, C and the second C is dropped.
  void meet(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    if (!block || !block->isFromExternalReference()) return;
    const ShownDrawing shown = drawingShownBy(*block);
    const std::wstring& path = shown.file ? shown.file->path() : shown.path;
    if (!met_.emplace(path, shown.awaited.view()).second) return;
    all.push_back(shown);
    if (!shown.drawing()) return;
    for (const KxDbObjectId& inner : externalBlocks(*shown.drawing())) meet(inner);
  }

  ShownDrawings all;

 private:
  std::set<std::pair<std::wstring, std::wstring>> met_;  // by their paths, and those that they stand in for
};

}  // namespace

ShownDrawings drawingsBelow(KxDbObjectId block) {
  ShownWalk walk;
  walk.meet(block);
  return walk.all;
}

namespace {

ShownDrawings drawingsBelow(const std::vector<KxDbObjectId>& blocks) {
  ShownWalk walk;
  for (const KxDbObjectId& block : blocks) walk.meet(block);
  return walk.all;
}

// Since another file stands in for it.
bool hasCome(const ShownDrawing& shown) {
  return !shown.awaited.isEmpty() && Machine::current().files.isFile(shown.awaited.view());
}

bool isIncomplete(const ShownDrawing& shown) {
  // A drawing whose awaited file has come needs a reload, but isn't missing any more.
  return (shown.state == ShownDrawing::Missing || shown.state == ShownDrawing::StandsIn) && !hasCome(shown);
}

}  // namespace

bool needsReload(KxDbObjectId block) {
  const ShownDrawings all = drawingsBelow(block);
  return std::any_of(all.begin(), all.end(), [](const ShownDrawing& shown) {
    return shown.state == ShownDrawing::Missing || hasCome(shown) || (shown.file && shown.file->hasChanged());
  });
}

KxArray<KxString> missingFilesOf(KxDbObjectId block) {
  const ShownDrawings all = drawingsBelow(block);
  KxArray<KxString> missing;
  for (const ShownDrawing& shown : all)
    if (isIncomplete(shown)) addOnce(missing, shown.awaited.isEmpty() ? shown.path : shown.awaited);
  // Then drawings that are still loaded although their file has gone, which their state alone
  // doesn't tell.
  for (const ShownDrawing& shown : all)
    if (shown.drawing() && !shown.file->isThere()) addOnce(missing, shown.path);
  return missing;
}

void tellOfMissingFiles(const KxDbDatabase& drawing) { tellOfMissingFiles(externalBlocks(drawing)); }

void tellOfMissingFiles(const std::vector<KxDbObjectId>& blocks) {
  KxArray<KxString> replaced;
  ShownDrawings standIns = drawingsBelow(blocks);
  std::erase_if(standIns, [](const ShownDrawing& shown) { return shown.state != ShownDrawing::StandsIn; });
  for (const ShownDrawing& shown : standIns) replaced.append(shown.awaited);
  for (const KxDbObjectId& id : blocks) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    if (!block || !block->isFromExternalReference()) continue;
    if (drawingShownBy(*block).state == ShownDrawing::LeadsBack)
      kxutPrintf(L"%s leads back to this drawing, which isn't shown in itself.\n", block->getName());
    for (const KxString& file : missingFilesOf(id))
      if (!replaced.contains(file))
        kxutComplain(L"%s needs a drawing that can't be read: %s\n", block->getName(), file);
  }
  for (const ShownDrawing& shown : standIns) tellOf({shown.path, std::wstring(shown.awaited.view())});
}

KxString awaitedInPlaceOf(const KxDbDatabase& drawing, std::wstring_view file) {
  for (const ShownDrawing& shown : drawingsBelow(externalBlocks(drawing)))
    if (shown.state == ShownDrawing::StandsIn && isSameFile(shown.path, file)) return shown.awaited;
  return {};
}

bool showsFile(const KxDbDatabase& drawing, std::wstring_view path) {
  // Kept blocks rather than shown ones, so a file counts also when only an unused block would
  // bring it back into sight.
  const ShownDrawings all = drawingsBelow(keptBlocks(drawing));
  if (all.empty()) return false;
  const auto isSame = Machine::current().files.sameAs(path);
  return std::any_of(all.begin(), all.end(),
                     [&](const ShownDrawing& shown) { return shown.file && isSame(shown.path); });
}

bool kxdbGetXrefNeedReloadList(const KxDbDatabase* database, KxArray<KxDbObjectId>& changed) {
  changed.removeAll();
  if (!database) database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return false;
  const std::vector<KxDbObjectId> blocks = externalBlocks(*database);
  for (const KxDbObjectId& block : blocks)
    if (needsReload(block)) changed.append(block);
  // Tells whether there are external blocks at all, not whether one has changed: two blocks that
  // are up to date give true and an empty list.
  return !blocks.empty();
}
