#include "clipboard/ole/ole_commands.h"

#include "access/local_message.h"
#include "access/locked_layer.h"
#include "clipboard/ole/links_dialog.h"
#include "clipboard/ole/ole_frames.h"
#include "clipboard/ole/text_scaling.h"
#include "kxcore/print.h"

void cmdOlesopen() {
  KxDbObjectPointer<KxDbOle2Frame> frame = getSelectedOleFrame();
  if (!frame) return;
  COleClientItem* item = frame->getOleClientItem();
  refreshOleExtent(*frame, item);
  KxDbOle2Frame& closed = *frame;
  frame.close();
  if (item) openOleItem(closed, *item);
}

void cmdOlescale() {
  const KxDbObjectPointer<KxDbOle2Frame> frame = getSelectedOleFrame();
  if (COleClientItem* item = frame ? frame->getOleClientItem() : nullptr)
    scaleOleText(*frame, *item, true, false);
}

void cmdOlereset() {
  const KxDbObjectPointer<KxDbOle2Frame> frame = getSelectedOleFrame();
  if (!frame) return;
  OleFrameService* service = oleFrameService();
  const double width = service->naturalWidth(frame.get()), height = service->naturalHeight(frame.get());
  const bool isNatural = frame->wcsWidth() == width && frame->wcsHeight() == height;
  // Of an object whose size nobody knows nothing would be left.
  if (!isNatural && width > 0 && height > 0) {
    const KxGePoint3d location = frame->location();
    const bool isLocked = frame->lockAspect();
    frame->setLockAspect(false);
    frame->setWcsWidth(width);
    frame->setWcsHeight(height);
    frame->setLockAspect(isLocked);
    frame->setLocation(location);
  }
  service->refresh(frame.get(), true);
}

// What the new class makes of the object shows only after it was written and read once.
static void readAnew(COleClientItem& item) {
  try {
    CMemFile file(1024);
    CArchive writing(&file, CArchive::store);
    item.Serialize(writing);
    file.SeekToBegin();
    CArchive reading(&file, CArchive::load);
    item.Serialize(reading);
    item.UpdateLink();
  } catch (const COleException&) {
    // It is converted all the same.
  }
}

void cmdOleconvert() {
  KxDbObjectPointer<KxDbOle2Frame> frame = getSelectedOleFrame();
  COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
  if (!item) return;
  const KxDbObjectId id = frame->objectId();
  frame.close();
  COleConvertDialog dialog(item, CF_SELECTCONVERTTO);
  if (dialog.DoModal() != IDOK || !dialog.DoConvert(item)) return;
  readAnew(*item);
  const KxDbObjectPointer<KxDbOle2Frame> changed(id, KxDb::kForWrite);
  if (!changed) return;
  changed->assertWriteEnabled(true, true);
  oleFrameService()->refresh(changed.get(), true);
}

// One that fails keeps no other from its turn.
static void bringUpToDate(COleClientItem& item) try {
  const bool isLink = item.GetType() == OT_LINK;
  const DWORD options = item.GetLinkUpdateOptions();
  item.Reload();
  if (!isLink) return;
  item.SetLinkUpdateOptions(options);
  item.UpdateLink();
} catch (const COleException&) {
  // It shows what it showed before.
}

void cmdOlelinks() {
  KxApDocument* document = currentDocument();
  KxOleManageInterface* manager = GetOleManage();
  if (!document || !manager) return;
  KxArray<COleClientItem*> items(0, 8);
  KxArray<KxDbObjectId> frames(0, 8);
  manager->collectItems(document->documentDatabase(), 1, items, frames);
  if (items.isEmpty()) {
    kxutPrintf(L"%s", messageText(35125, L"图形中没有 OLE 对象。\n"));
    return;
  }
  CKstxOleLinksDialog(items).DoModal();
  for (int i = 0; i < items.length(); ++i) {
    bringUpToDate(*items[i]);
    if (const KxDbObjectPointer<KxDbOle2Frame> frame(frames[i], KxDb::kForWrite); frame)
      frame->assertWriteEnabled(true, true);
  }
  manager->afterLinks();
}

void KxDbDoubleClickOle::startEdit(KxDbEntity* entity) {
  auto* frame = KxDbOle2Frame::cast(entity);
  COleClientItem* item = frame ? frame->getOleClientItem() : nullptr;
  if (!item) return;
  if (isOnLockedLayer(frame->objectId())) {
    tellOfLockedLayer();
    return;
  }
  try {
    if (frame->isReadEnabled()) kxdbUpgradeOpen(frame);
    if (frame->isWriteEnabled()) refreshOleExtent(*frame, item);
    openOleItem(*frame, *item);
  } catch (...) {
    // The host goes on as if nobody had clicked.
  }
}

static KxDbDoubleClickOle doubleClickOle;

void installDoubleClickOle() { KxDbOle2Frame::desc()->addX(KxDbDoubleClickEdit::desc(), &doubleClickOle); }
void withdrawDoubleClickOle() { KxDbOle2Frame::desc()->delX(KxDbDoubleClickEdit::desc()); }
