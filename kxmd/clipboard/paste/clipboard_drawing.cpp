/*
 * Pastes objects that the clipboard holds as a drawing file: the file is read, made into a block
 * of the current drawing, and answered as a reference to it. Layouts are copied directly instead,
 * and embedded data is first written to a file and then goes the same way. A block made here is
 * kept in newBlock and what came along with it in brought_, so that eraseNewBlock() can undo both
 * when the paste is refused. drawingRefused tells the command that the matter is settled without
 * an entity.
 */
#include "access/complain.h"
#include "access/editor.h"
#include "access/local_message.h"
#include "access/named_blocks.h"
#include "access/object_access.h"
#include "access/prompt_buffers.h"
#include "access/reactor_scope.h"
#include "access/replaced_file.h"
#include "afx/ole_data.h"
#include "clipboard/clip_manager.h"
#include "clipboard/paste/drawing_block.h"
#include "clipboard/paste/edited_block.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/main_frame.h"
#include "kxcore/print.h"
#include "kxdb/layout.h"
#include "kxdb/layout_manager.h"
#include "kxdb/services.h"
#include "kxdb/viewport.h"
#include "tables/copying/copy_record.h"
#include "win/files.h"

// Copied objects, which the clipboard has as a drawing of their own.

namespace {

// Those whose names the drawing has already stay out.
bool pasteLayouts(KxDbDatabase& target, const KxString& path) {
  KxDbLayoutManager* manager = kxdbHostApplicationServices()->layoutManager();
  const auto source = manager ? readDrawingFile(path) : nullptr;
  if (!source) return false;
  for (const KxDbObjectId& id : manager->layouts(source.get())) {
    const KxDbObjectPointer<KxDbLayout> layout(id);
    // Model space is no layout to copy, whether it is known by its type or by its name.
    if (!layout || layout->modelType() || layout->layoutName().compareNoCase(kKxDbModelLayout) == 0) continue;
    if (manager->findLayoutNamed(layout->layoutName(), &target).isNull())
      manager->copyLayout(layout.get(), layout->layoutName(), &target);
  }
  kxutPrintf(L"%s", messageText(32073, L"Layout(s) added. Duplicate definitions will be ignored\n"));
  // True says that the file could be read; all of its layouts may still have been skipped.
  return true;
}

// The copied objects have the coordinates that the user saw, and are to lie where they were in the world.
std::unique_ptr<KxDbEntity> makeReferenceWhereCopied(KxDbDatabase& drawing, KxDbObjectId block,
                                                     const KxDbDatabase& copied) {
  KxGeMatrix3d copiedToWorld;
  kxdbUcsMatrix(copiedToWorld, &copied);
  auto reference = std::make_unique<KxDbBlockReference>();
  reference->setDatabaseDefaults(&drawing);
  reference->setBlockTableRecord(block);
  // Undoing the reference's own transform first leaves exactly copiedToWorld. With the copied
  // coordinate system's origin at (10,5) and its axes unturned, an object seen at (1,2) comes to
  // lie at (11,7).
  reference->transformBy(copiedToWorld * reference->blockTransform().inverse());
  return reference;
}

}  // namespace

std::unique_ptr<KxDbEntity> CPasteClipboardCommand::pasteClipboardDrawing(PasteAs mode, bool forTable) {
  const ClipManager* manager = getClipManager();
  const auto copied = manager ? manager->drawing() : std::nullopt;
  if (!copied || copied->path.isEmpty()) return nullptr;
  if (copied->contentKind == ClipDrawing::kLayouts) {
    // Layouts leave nothing to place, so the answer is null even when they were copied, and the
    // flag is set in just that case.
    drawingRefused = pasteLayouts(database, copied->path);
    return nullptr;
  }
  // The drawing that was copied from is recognized by its view, not by its path.
  const bool fromOtherDrawing = copied->sourceView != kxedGetKstxDwgView();
  if (mode == PasteAs::Original && !fromOtherDrawing) {
    drawingRefused = true;
    complain(messageText(
        35128, L"\n未粘贴任何内容: PASTEORIG 仅用于其他图形。要粘贴回原图形，请使用 PASTECLIP。\n"));
    return nullptr;
  }
  return insertDrawingAsBlock(copied->path, mode, forTable, fromOtherDrawing);
}

// The whole table instead of the copied cells alone, when these were copied from one.
KxString CPasteClipboardCommand::drawingOfCells(const KxString& copied) {
  KxString clipDrawing, wholeTable;
  TableCellRange range;
  wchar_t found[MAX_PATH];
  // The whole table is taken only when the copy record speaks of the very file on the clipboard
  // and the table's own file can still be found. Otherwise the copied cells are pasted as they
  // are.
  if (!readTableCopyRecord(clipDrawing, wholeTable, range) || copied.compareNoCase(clipDrawing.view()) != 0 ||
      findFileBuf260(wholeTable, found) != RTNORM)
    return copied;
  // The file now holds more than was copied; these two tell the command which cells were meant.
  pastedFromCopyRecord = true;
  sourceCellRange = range;
  return wholeTable;
}

namespace {

// In a block that stays one they would show nothing. Answers whether anything else is left.
bool leaveOutViewports(KxDbObjectId id) {
  const KxArray<KxDbObjectId> parts = KxDbObjectPointer<KxDbBlockTableRecord>(id)->entityIds();
  int viewports = 0;
  for (const KxDbObjectId& part : parts) {
    const auto viewport = isIdOf<KxDbViewport>(part) ? openObjectSafe<KxDbViewport>(part, KxDb::kForWrite)
                                                     : KxDbObjectPointer<KxDbViewport>();
    if (viewport && viewport->erase() == Kstx::eOk) ++viewports;
  }
  if (viewports == 1) kxutPrintf(messageText(35137, L"\n有 1 个视口未粘贴，视口需要布局的图纸空间。\n"));
  if (viewports > 1)
    kxutPrintf(messageText(35138, L"\n有 %d 个视口未粘贴，视口需要布局的图纸空间。\n"), viewports);
  // Three parts that are all viewports answer false, and so does a block that was empty from the
  // start.
  return viewports < parts.length();
}

}  // namespace

// Copies that stay a block share it. The user may have changed it since, so objects come from the file.
std::unique_ptr<KxDbEntity> CPasteClipboardCommand::insertDrawingAsBlock(KxString path, PasteAs mode,
                                                                         bool forTable,
                                                                         bool fromOtherDrawing) {
  // Must come before the name is made, which follows the file that is really read.
  if (forTable) path = drawingOfCells(path);
  const KxString name = blockNameOfFile(path);
  // Only a paste as a block may take one that is there already; then no file is read and newBlock
  // stays as it was.
  KxDbObjectId block = mode == PasteAs::Block ? findBlock(database, name) : KxDbObjectId();
  const auto copied = block.isNull() ? readDrawingFile(path) : nullptr;
  if (copied) {
    // Listens just while the block is made, so that brought_ holds what this paste added and
    // nothing else.
    const ReactorScope scope(hostEditor(), brought_);
    block = newBlock =
        makeBlockFromDrawing(database, *copied, unusedBlockName({&database}, name), fromOtherDrawing);
  }
  if (block.isNull()) return nullptr;
  if (const SelfReference self = findSelfReference(block); !self.name.isEmpty()) {
    refuse(self);
    return nullptr;
  }
  // A shared block is left alone, since other references show it; only one made just now loses its
  // viewports.
  if (mode == PasteAs::Block && block == newBlock && !leaveOutViewports(block)) {
    drawingRefused = true;
    eraseNewBlock();
    return nullptr;
  }
  // Original never finds an existing block above, so its file has been read and copied isn't null
  // here.
  return mode == PasteAs::Original ? makeReferenceWhereCopied(database, block, *copied)
                                   : makeBlockReference(database, block, kxdbUcs2Wcs(KxGePoint3d()));
}

void CPasteClipboardCommand::eraseNewBlock() {
  // The id is kept for the comparison of handles in brought_, while newBlock no longer names a
  // block that is gone.
  const KxDbObjectId block = std::exchange(newBlock, {});
  if (const KxDbObjectPointer<KxDbBlockTableRecord> made(block, KxDb::kForWrite); made) made->erase();
  // Comes after the block has gone: layers and styles that it alone used count as unused only
  // then.
  brought_.erase(block);
}

void CPasteClipboardCommand::refuse(const SelfReference& self) {
  drawingRefused = true;
  eraseNewBlock();
  // Pasting a block directly into itself is refused without a word; the message is for one that
  // lies deeper.
  if (!self.isNested) return;
  complain(messageText(32077, L"Block %s references itself\n"), self.name);
  kxutPrintf(L"%s", messageText(32114, L"*Invalid*\n"));
}

std::unique_ptr<KxDbEntity> CPasteClipboardCommand::pasteEmbeddedDrawing() {
  const auto contents = COleDataObject().GetData(RegisterClipboardFormatW(L"Embed Source"));
  ClipManager* manager = contents && !contents->empty() ? getClipManager() : nullptr;
  const KxString path = manager ? manager->newDrawingPath() : KxString();
  if (path.isEmpty()) return nullptr;
  ReplacedFile file(path);
  if (!file.stream()) return nullptr;
  std::fwrite(contents->data(), 1, contents->size(), file.stream());
  // The file must be complete before it is read as a drawing below.
  if (!file.finish()) return nullptr;
  auto pasted = insertDrawingAsBlock(path, PasteAs::Objects, false, false);
  // The objects are in the current drawing by now, or the paste has failed; the file isn't needed
  // in either case.
  DeleteFileW(path);
  return pasted;
}
