/*
 * Reads the files behind external reference blocks again and tells the user how that went. For
 * each block, the drawings it shows are listed and their files read, the outcome is gathered in
 * one record, and that record is printed unless quiet is asked for. Forgetting the extents,
 * following the files and reporting new layers come once, after the last block.
 */
#include <algorithm>

#include "host/files/unsaved_changes.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/new_layers.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/kxdb/references/xref_service.h"
#include "kxcore/print.h"
#include "kxcore/regeneration.h"
#include "kxdb/block.h"

namespace {

struct Reloading {
  ShownDrawing::State own = ShownDrawing::Missing;  // of the block's own file, once that was read
  KxArray<KxString> missing = KxArray<KxString>();  // or damaged, of all
  Kstx::ErrorStatus status = Kstx::eOk;
};

Reloading reload(KxDbObjectId block) {
  // The block's own drawing comes first in this list, so front() decides own, and the rest can
  // only add to missing and status.
  const ShownDrawings all = drawingsBelow(block);
  Reloading done;
  if (all.empty() || (all.front().state == ShownDrawing::Missing && !all.front().file))
    done.status = Kstx::eFileNotFound;
  else
    done.own = all.front().state;
  std::vector<const ExternalFile*> read;
  for (const ShownDrawing& shown : all) {
    if (!shown.file || std::find(read.begin(), read.end(), shown.file) != read.end()) continue;
    read.push_back(shown.file);
    const Kstx::ErrorStatus status = shown.file->read();
    if (&shown == &all.front()) done.own = status == Kstx::eOk ? ShownDrawing::Read : ShownDrawing::Missing;
    if (status == Kstx::eOk) continue;
    // A later failure replaces an earlier one. If A is read but B inside it fails, own is Read,
    // status is B's error and missing holds B's path: the user is told that A was reloaded and
    // that B is missing or damaged.
    done.status = status;
    addOnce(done.missing, shown.path);
  }
  // Asked after the reading, so that drawings met only through the new contents are counted too.
  for (const KxString& file : missingFilesOf(block)) addOnce(done.missing, file);
  return done;
}

void tell(const KxDbBlockTableRecord& block, const Reloading& done) {
  if (done.own == ShownDrawing::Read) {
    kxutPrintf(L"%s was reloaded.\n", block.getName());
    tellOfUnsavedChanges(fileShownBy(block));
  } else if (done.own == ShownDrawing::LeadsBack) {
    kxutPrintf(L"%s leads back to this drawing, which isn't shown in itself.\n", block.getName());
  } else {
    kxutComplain(L"%s can't be read; it stays as it was.\n", block.getName());
  }
  for (const KxString& file : done.missing) kxutComplain(L"  missing or damaged: %s\n", file);
}

}  // namespace

Kstx::ErrorStatus kxdbReloadXrefs(const KxArray<KxDbObjectId>& blocks, bool quiet) {
  if (blocks.isEmpty()) return Kstx::eOk;
  // The first block stands for all in choosing the drawing, so they are expected to belong to the
  // same one.
  KxDbDatabase* drawing = blocks[0].database();
  if (drawing) seekShownDrawings(*drawing);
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
