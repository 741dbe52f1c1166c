#include "clipboard/ole/ole_frames.h"

#include <cmath>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/locked_layer.h"
#include "access/preselection.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "clipboard/screen_units.h"
#include "kxbase/registry.h"
#include "kxcore/coordinates.h"
#include "kxcore/main_frame.h"
#include "kxcore/screen_size.h"
#include "kxcore/system.h"

namespace {

constexpr int kMargin = 10;  // pixels

void setPixelSize(KxApDocument& document, KxDbOle2Frame& frame, int width, int height) {
  const auto at = [&](int x, int y) { return vrtfPixel2Wcs(kMargin + x, kMargin + y, nullptr, &document); };
  frame.setPosition({at(0, 0), at(width, 0), at(0, height), at(width, height)});
}

// Half of the screen, until the size of the object is known.
void placeProvisionally(KxApDocument& document, KxDbOle2Frame& frame) {
  constexpr int kUnknown = 1000;
  KxGePoint2d screen;
  const bool isKnown = kxedGetFullScreensize(screen) == RTNORM;
  const auto half = [&](double pixels) {
    const int side = isKnown ? static_cast<int>(pixels / 2) : 0;
    return side == 0 ? kUnknown : side;
  };
  setPixelSize(document, frame, half(screen.x), half(screen.y));
  applyOleQuality(&frame);
  oleFrameService()->refresh(&frame, true);
}

}  // namespace

OleFrameService* oleFrameService() { return OleFrameService::cast(kxrxGetService(OleFrameService::kNumber)); }

KxDbObjectPointer<KxDbOle2Frame> getSelectedOleFrame() {
  const KxArray<KxDbObjectId> objects = objectsOf(chosenBefore().name);
  if (objects.length() == 1) {
    if (isOnLockedLayer(objects[0])) {
      tellOfLockedLayer();
      return {};
    }
    KxDbObjectPointer<KxDbOle2Frame> frame(objects[0], KxDb::kForWrite);
    if (frame) return frame;
  }
  complain(L"%s", messageText(32081, L"找不到 OLE 对象。输入命令之前必须选定对象。"));
  return {};
}

void applyOleQuality(KxDbOle2Frame* frame) {
  if (!frame) return;
  const int quality = integerVariable(L"OLEQUALITY").value_or(0);
  frame->setOutputQuality(quality == 0 || quality == 1 ? quality : 2);
}

void placeOleFrame(KxApDocument& document, KxDbOle2Frame& frame, COleClientItem& item,
                   COleInsertDialog::Selection selection) {
  const bool isNew = selection == COleInsertDialog::createNewItem;
  if (isNew) placeProvisionally(document, frame);
  frame.setOutputQuality(2);
  const SIZE extent = oleExtent([&](SIZE* size) { return item.GetCachedExtent(size); });
  oleFrameService()->recordNaturalExtent(&frame, extent.cx, extent.cy);
  const double perPixel = hundredthsPerPixel();
  const auto pixels = [&](LONG length) { return static_cast<int>(std::lround(length / perPixel)); };
  setPixelSize(document, frame, pixels(extent.cx), pixels(extent.cy));
  if (!isNew) applyOleQuality(&frame);
  oleFrameService()->refresh(&frame, true);
  nameOleHost(item);
}

void nameOleHost(COleClientItem& item) try {
  const KxApDocument* document = currentDocument();
  const CVrAppInfo* application = hostAppInfo();
  item.SetHostNames(application ? application->appName() : L"", document ? document->documentName() : L"");
} catch (const COleException&) {
}

void refreshOleExtent(KxDbOle2Frame& frame, const COleClientItem* item) {
  OleFrameService* service = oleFrameService();
  if (!item || (service->isNaturalExtentCurrent(&frame) && service->hasNaturalExtent(&frame))) return;
  SIZE extent;
  if (item->GetExtent(&extent)) service->recordNaturalExtent(&frame, extent.cx, extent.cy);
}

void openOleItem(KxDbOle2Frame& frame, COleClientItem& item) {
  if (item.GetType() == OT_LINK) oleFrameService()->prepareLink(&frame);
  item.DoVerb(OLEIVERB_OPEN, kxedGetKstxDwgView());
}
