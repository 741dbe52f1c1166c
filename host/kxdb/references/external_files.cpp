#include "host/kxdb/references/external_files.h"

#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/used_files.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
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

bool isSameFile(std::wstring_view a, std::wstring_view b) { return Machine::current().files.isSame(a, b); }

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

// The one that was read under this name goes before others, since it may be gone. Null when there is none.
ExternalFile* findHeld(const KxDbDatabase& shownIn, std::wstring_view path) {
  const ExternalFiles& files = shownIn.state().externalFiles;
  auto held = files.find(std::wstring(path));
  if (held == files.end())
    held = std::find_if(files.begin(), files.end(),
                        [&](const auto& file) { return isSameFile(file.first, path); });
  return held == files.end() ? nullptr : held->second.get();
}

// One that is gone stays as it was read.
ExternalFile* heldFile(KxDbDatabase& shownIn, const std::wstring& path) {
  if (ExternalFile* held = findHeld(shownIn, path)) return held;
  if (!Machine::current().files.exists(path)) return nullptr;
  return (shownIn.state().externalFiles[path] = std::make_unique<ExternalFile>(path, shownIn)).get();
}

}  // namespace

bool isHeld(const KxDbDatabase& shownIn, std::wstring_view file) {
  const ExternalFile* held = findHeld(outermost(shownIn), file);
  return held && held->drawing();
}

bool isItself(const KxDbDatabase& drawing, std::wstring_view file) {
  return isSameFile(file, drawing.getFilename().view()) ||
         isSameFile(file, outermost(drawing).getFilename().view());
}

KxString awaitedDrawing(const KxDbBlockTableRecord& block) {
  return awaitedFor(block.pathName(), block.standIn());
}

ShownDrawing drawingShownBy(const KxDbBlockTableRecord& block) {
  ShownDrawing shown;
  if (!block.isFromExternalReference() || !block.database()) return shown;
  shown.path = fileShownBy(block);
  shown.state = ShownDrawing::LeadsBack;
  if (isItself(*block.database(), shown.path)) return shown;
  shown.awaited = awaitedDrawing(block);
  shown.file = heldFile(outermost(*block.database()), shown.path);
  if (!shown.drawing())
    shown.state = ShownDrawing::Missing;
  else
    shown.state = shown.awaited.isEmpty() ? ShownDrawing::Read : ShownDrawing::StandsIn;
  return shown;
}

KxDbDatabase* KxDbBlockTableRecord::xrefDatabase(bool includeUnresolved) const {
  const ShownDrawing shown = drawingShownBy(*this);
  return includeUnresolved || shown.state == ShownDrawing::Read ? shown.drawing() : nullptr;
}

bool leadsThroughStandIn(const KxArray<KxDbObjectId>& path) {
  return std::any_of(path.begin(), path.end(), [](const KxDbObjectId& id) {
    const auto* reference = liveObject<KxDbBlockReference>(id);
    const auto* block = reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
    return block && !awaitedDrawing(*block).isEmpty();
  });
}
