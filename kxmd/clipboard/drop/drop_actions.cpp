#include "clipboard/drop/drop_actions.h"

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/named_blocks.h"
#include "access/named_service.h"
#include "access/plain_contents.h"
#include "access/preselection.h"
#include "clipboard/drop/drop_geometry.h"
#include "clipboard/drop/new_objects.h"
#include "clipboard/paste/drawing_block.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/text_and_objects.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxdb/mtext.h"
#include "kxdb/viewport.h"

namespace {

// Those that may be edited; a viewport with an outline of its own stays with that.
KxArray<KxDbObjectId> movableObjects(const KxArray<KxDbObjectId>& chosen) {
  const CVrDocContext* context = documentViewContext();
  KxArray<KxDbObjectId> movable;
  for (const KxDbObjectId& id : chosen) {
    if (context && !context->isInWorkingSet(id)) continue;
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    const auto* viewport = KxDbViewport::cast(entity.get());
    if (entity && !(viewport && viewport->isNonRectClipOn())) movable.append(id);
  }
  return movable;
}

void pasteAsBlock(KxDbDatabase& drawing, const KxString& name, const KxArray<KxDbObjectId>& objects,
                  const KxGeMatrix3d& way, const KxGePoint3d& at) {
  auto* service = namedService<CVrDeepCloneEntity>(CVrDeepCloneEntity::kName);
  auto added = service ? addBlock(drawing, name) : KxDbObjectPointer<KxDbBlockTableRecord>();
  if (!added) return;
  const KxDbObjectId block = added->objectId();
  added.close();
  auto reference = makeBlockReference(drawing, block, at);
  if (service->clone(block, objects, reference->blockTransform().inverse() * way))
    appendReference(std::move(reference));
  else
    KxDbObjectPointer<KxDbBlockTableRecord>(block, KxDb::kForWrite)->erase();
}

}  // namespace

void dropOwnObjects(KxDbDatabase& drawing, const CVrDragItem& item, int code, const KxGePoint3d& at) {
  const KxGeVector3d way = at - kxdbUcs2Wcs(item.basePoint);
  if (way.length() == 0) return;
  const KxGeMatrix3d move = KxGeMatrix3d::translation(way);
  const KxArray<KxDbObjectId> objects = movableObjects(preselectedObjects());
  if (objects.isEmpty()) return;
  if (code == kMoveHere) {
    for (const KxDbObjectId& id : objects)
      KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->transformBy(move);
  } else if (code == kCopyHere) {
    if (auto* service = namedService<CVrDeepCloneEntity>(CVrDeepCloneEntity::kName))
      service->clone(drawing.currentSpaceId(), objects, move);
  } else if (code == kBlockHere) {
    pasteAsBlock(drawing, blockNameOfFile(item.payload), objects, move, at);
  }
}

// A block of the file's name that the drawing has already is the one that is inserted.
void dropDrawing(KxDbDatabase& drawing, const CVrDragItem& item, int code, const KxGePoint3d& at) {
  const KxString name = blockNameOfFile(item.payload);
  const KxDbObjectId known = findBlock(drawing, name);
  const auto source = known.isNull() ? readDrawingFile(item.payload) : nullptr;
  if (known.isNull() && !source)
    complain(messageText(35143, L"\n无法读取 %s，未插入任何内容。\n"), item.payload);
  const KxDbObjectId made = source ? makeBlockFromDrawing(drawing, *source, name, false) : KxDbObjectId();
  const KxDbObjectId block = known.isNull() ? made : known;
  if (block.isNull()) return;
  if (known.isValid()) kxutPrintf(messageText(35139, L"\n图形中已有块 %s，插入的是该块而不是文件。\n"), name);
  const KxGePoint3d place = code == kInsertAtOrigin ? kxdbUcs2Wcs(item.basePoint) : at;
  auto reference = makeBlockReference(drawing, block, place);
  if (code == kInsertBlock)
    appendReference(std::move(reference));
  else
    appendAndExplode(std::move(reference), made, item.asksAttributes);
}

// The only text that the user has chosen takes the contents, wherever they are dropped.
void dropText(KxDbDatabase& drawing, const CVrDragItem& item, const KxGePoint3d& at) {
  if (item.payload.isEmpty()) return;
  const KxString contents = plainTextContents(item.payload.view(), PlainLineEnds::Paragraphs);
  const KxArray<KxDbObjectId> objects = preselectedObjects();
  if (objects.length() == 1)
    if (const KxDbObjectPointer<KxDbMText> text(objects[0], KxDb::kForWrite); text) {
      text->setContents(contents);
      return;
    }
  auto text = makeMText(drawing);
  text->setContents(contents);
  text->setLocation(at);
  appendAndExplode(std::move(text), {}, false);
}
