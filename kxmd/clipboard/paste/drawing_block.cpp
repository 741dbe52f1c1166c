/*
 * Reads drawing files and inserts their contents into another drawing as a block. Where references
 * of dynamic blocks may have to follow blocks of the target, a reactor collects them during the
 * insertion, and they are tied to these blocks afterwards.
 */
#include "clipboard/paste/drawing_block.h"

#include "access/editor.h"
#include "access/reactor_scope.h"
#include "clipboard/paste/dynamic_references.h"
#include "kxcore/path_parts.h"
#include "kxdb/block.h"

std::unique_ptr<KxDbDatabase> readDrawingFile(const KxString& path) {
  auto drawing = std::make_unique<KxDbDatabase>(false, true);
  return drawing->readDwgFile(path) == Kstx::eOk ? std::move(drawing) : nullptr;
}

namespace {

// Null, and nothing left behind, when something of the drawing can't be copied.
KxDbObjectId insertWhole(KxDbDatabase& target, KxDbDatabase& source, const KxString& name) {
  KxDbObjectId block;
  if (target.insert(block, name, &source, true) == Kstx::eOk) return block;
  // A failed insertion may have made the block already.
  if (const KxDbObjectPointer<KxDbBlockTableRecord> partial(block, KxDb::kForWrite); partial)
    partial->erase();
  return {};
}

}  // namespace

KxDbObjectId makeBlockFromDrawing(KxDbDatabase& target, KxDbDatabase& source, const KxString& name,
                                  bool fromOtherDrawing) {
  if (!fromOtherDrawing && !hasConstrainedDynamicBlockConflict(target, source))
    return insertWhole(target, source, name);
  KxDbObjectId block;
  // The inner scope ends the listening before the references are tied anew, so that cloning done
  // by this isn't collected.
  KxPastEditorReactor copied;
  {
    const ReactorScope scope(hostEditor(), copied);
    block = insertWhole(target, source, name);
  }
  if (!block.isNull()) reassociateReferences(copied);
  return block;
}

KxString blockNameOfFile(const KxString& path) {
  const KxString name = fileNameOf(path);
  // Cuts at the first dot: "plan.v2.dwg" gives "plan". A name that begins with a dot stays whole,
  // as nothing would be left of it.
  const std::size_t dot = name.view().find(L'.');
  return dot == 0 ? name : KxString(name.view().substr(0, dot));
}
