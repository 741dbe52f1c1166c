/*
 * Reads the drawings that external references show and decides, for each block, which drawing that
 * is. Files are held in the state of the outermost drawing, so blocks at different depths that
 * lead to one file share one database. drawingShownBy() first looks in readDrawings, by the place
 * where the file should be, and only then searches the disk and reads. Because of that list, what
 * is shown stays the same until seekShownDrawings() drops the entry.
 */
#include "host/kxdb/references/external_files.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/chosen_files.h"
#include "kxcore/path_parts.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/field.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

static int readings = 0;
int externalReadings() { return readings; }

// contents() needs path_, so path_ has to stay declared before known_ in the class.
ExternalFile::ExternalFile(std::wstring path, KxDbDatabase& shownIn)
    : path_(std::move(path)), shownIn_(shownIn), known_(contents()) {
  read();
}

std::size_t ExternalFile::contents() const { return Machine::current().files.sum(path_).value_or(0); }

bool ExternalFile::isThere() const { return Machine::current().files.exists(path_); }

bool ExternalFile::hasChanged() const {
  const std::size_t now = contents();
  // A sum of 0 means that the file can't be read just now, which doesn't count as a change.
  return now != 0 && now != known_;
}

Kstx::ErrorStatus ExternalFile::read() {
  // The sum is taken before the reading, so that a write to the file in the meantime still shows
  // as a change afterwards.
  const std::size_t now = contents();
  std::unique_ptr<KxDbDatabase> made;
  // A new database becomes drawing_ only after it was read, so a failed first reading leaves none.
  // Later readings go into the same database, and pointers to it stay valid.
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

bool isSameFile(std::wstring_view a, std::wstring_view b) { return Machine::current().files.isSame(a, b); }

namespace {

// One step is enough: heldFile() is handed the outermost drawing, and the files made there refer
// straight to it.
KxDbDatabase& outermost(KxDbDatabase& drawing) {
  return drawing.state().shownIn ? *drawing.state().shownIn : drawing;
}
const KxDbDatabase& outermost(const KxDbDatabase& drawing) {
  return drawing.state().shownIn ? *drawing.state().shownIn : drawing;
}

ExternalFile* heldFile(KxDbDatabase& shownIn, const std::wstring& path) {
  const std::string key = Machine::current().files.canonical(path);
  if (key.empty()) return nullptr;
  ExternalFiles& files = shownIn.state().externalFiles;
  // Two spellings of one path have the same key and so share one drawing. A file that couldn't be
  // read is held as well, without a drawing.
  if (const auto held = files.find(key); held != files.end()) return held->second.get();
  return (files[key] = std::make_unique<ExternalFile>(path, shownIn)).get();
}

// Null for one that has to be looked for.
const ShownDrawing* findRead(const KxDbBlockTableRecord& block) {
  const ReadDrawings& read = outermost(*block.database()).state().readDrawings;
  const auto known = read.find(placeOfFile(block));
  return known == read.end() ? nullptr : &known->second;
}

ShownDrawing readShown(const KxDbBlockTableRecord& block) {
  const FoundFile found = findFileOf(block);
  ShownDrawing shown;
  shown.path = found.path;
  if (found.standsIn()) shown.awaited = found.missed;
  if (isItself(*block.database(), shown.path)) {
    shown.state = ShownDrawing::LeadsBack;
    return shown;
  }
  KxDbDatabase& shownIn = outermost(*block.database());
  shown.file = heldFile(shownIn, shown.path);
  // Only what has a drawing gets into readDrawings. For the rest the file is looked for again at
  // the next call.
  if (!shown.drawing()) return shown;
  shown.state = found.standsIn() ? ShownDrawing::StandsIn : ShownDrawing::Read;
  shownIn.state().readDrawings.emplace(placeOfFile(block), shown);
  return shown;
}

}  // namespace

std::wstring fileShownBy(const KxDbBlockTableRecord& block) {
  if (!block.isFromExternalReference()) return {};
  const ShownDrawing* read = block.database() ? findRead(block) : nullptr;
  return read ? read->path : findFileOf(block).path;
}

bool isItself(const KxDbDatabase& drawing, std::wstring_view file) {
  return isSameFile(file, drawing.getFilename().view()) ||
         isSameFile(file, outermost(drawing).getFilename().view());
}

ShownDrawing drawingShownBy(const KxDbBlockTableRecord& block) {
  if (!block.isFromExternalReference() || !block.database()) return {};
  const ShownDrawing* read = findRead(block);
  ShownDrawing shown = read ? *read : readShown(block);
  // The list is shared by all depths, so a block inside an external drawing can find that very
  // drawing in it, entered for a block further out. Only the copy is turned into LeadsBack; the
  // entry stays right for the other block.
  if (shown.drawing() != block.database()) return shown;
  shown.state = ShownDrawing::LeadsBack;
  shown.file = nullptr;
  return shown;
}

void seekShownDrawings(KxDbDatabase& drawing) {
  // Given the folder where the drawing is now, this counts nothing as moved and only takes up
  // files that have come since.
  followFolder(drawing, folderOf(drawing.getFilename()));
  std::erase_if(outermost(drawing).state().readDrawings,
                [](const auto& read) { return Machine::current().files.isFile(read.first); });
}

KxDbDatabase* KxDbBlockTableRecord::xrefDatabase(bool includeUnresolved) const {
  const ShownDrawing shown = drawingShownBy(*this);
  // Missing and LeadsBack come without a drawing, so includeUnresolved adds only what stands in.
  return includeUnresolved || shown.state == ShownDrawing::Read ? shown.drawing() : nullptr;
}

bool leadsThroughStandIn(const KxArray<KxDbObjectId>& path) {
  return std::any_of(path.begin(), path.end(), [](const KxDbObjectId& id) {
    const auto* reference = liveObject<KxDbBlockReference>(id);
    const auto* block = reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
    // Asking this can read a drawing from disk if it has no entry yet.
    return block && drawingShownBy(*block).state == ShownDrawing::StandsIn;
  });
}
