/*
 * Serves commands that deal with OLE frames in a drawing. Natural sizes are kept on the frame
 * itself as whole hundredths and are converted to drawing units only when asked for. Another part
 * gathers the OLE items of a whole drawing, and the steps around pasting and links are entered in
 * the call log.
 */
#include "host/kxcore/ole_services.h"

#include "afx/ole_item.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxcore/ole_units.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/ole_frame.h"
#include "kxdb/services.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(OleFrameService, KxRxObject)
KxOleManageInterface::~KxOleManageInterface() = default;

// The same host part that implements the frame service is handed out here, by its other base.
KxOleManageInterface* GetOleManage() { return &Host::current().part<OleFrames>(); }

namespace {

// A frame that is in no drawing yet is measured by the working one. Without either the factor is
// 0, and so are the natural sizes.
double unitsPerHundredth(const KxDbOle2Frame& frame) {
  const KxDbDatabase* drawing = frame.database();
  if (!drawing) drawing = kxdbHostApplicationServices()->workingDatabase();
  return drawing ? oleUnitsPerHundredth(*drawing) : 0;
}

}  // namespace

void OleFrames::recordNaturalExtent(KxDbOle2Frame* frame, int width, int height) {
  frame->setNaturalWidth(width);
  frame->setNaturalHeight(height);
}

void OleFrames::refresh(KxDbOle2Frame* frame, bool redraw) {
  if (redraw) frame->recordGraphicsModified();
}

int OleFrames::hasNaturalExtent(const KxDbOle2Frame* frame) const {
  // Zero in both directions stands for a size that was never recorded.
  return frame->naturalWidth() != 0 || frame->naturalHeight() != 0;
}

int OleFrames::isNaturalExtentCurrent(const KxDbOle2Frame* frame) const {
  const COleClientItem* item = frame->getOleClientItem();
  SIZE size;
  // The order matters: size holds something only after GetExtent has succeeded. Without an item,
  // or without an extent, the recorded size counts as outdated.
  return item && item->GetExtent(&size) && size.cx == frame->naturalWidth() &&
         size.cy == frame->naturalHeight();
}

double OleFrames::naturalWidth(const KxDbOle2Frame* frame) const {
  // A recorded width of 2540 gives 25.4 units where the factor is 1/100, and 1 unit where it is
  // 1/2540.
  return frame->naturalWidth() * unitsPerHundredth(*frame);
}
double OleFrames::naturalHeight(const KxDbOle2Frame* frame) const {
  return frame->naturalHeight() * unitsPerHundredth(*frame);
}

void OleFrames::prepareLink(KxDbOle2Frame* frame) {
  Machine::current().calls.add(L"prepareLink", L"%s", frame->getOleClientItem()->GetLinkSource());
}

void OleFrames::collectItems(KxDbDatabase* drawing, int, KxArray<COleClientItem*>& items,
                             KxArray<KxDbObjectId>& frames) {
  // Goes through the block table, so frames inside block definitions are found as well as those in
  // the layouts.
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing->symbolTableId(KxDbBlockTable::desc()));
  for (const KxDbObjectId& blockId : blocks->recordIds()) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId);
    for (const KxDbObjectId& id : block->entityIds()) {
      const KxDbObjectPointer<KxDbOle2Frame> frame(id);
      COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
      // Skips entities that don't open as OLE frames and frames without an item. Both arrays grow
      // together below, so the same index in each belongs to the same frame.
      if (!item) continue;
      items.append(item);
      frames.append(id);
    }
  }
}

void OleFrames::beforePaste() { Machine::current().calls.add(L"beforePaste"); }
void OleFrames::afterPaste() { Machine::current().calls.add(L"afterPaste"); }
void OleFrames::afterLinks() { Machine::current().calls.add(L"afterLinks"); }
