/*
 * Pastes an OLE object as a frame that is in no drawing yet. The source is the item that the
 * caller passes or, without one, an item made from the clipboard in a temporary document. Its
 * extent is turned into drawing units, the item is cloned into the frame's own one, and the frame
 * is laid out with its lower left corner on the origin for the caller to move.
 */
#include <cmath>

#include "clipboard/ole/ole_frames.h"
#include "clipboard/paste/text_and_objects.h"
#include "clipboard/screen_units.h"
#include "kxcore/coordinates.h"
#include "kxcore/ole_units.h"

namespace {

BOOL takeFromClipboard(COleClientItem& item) {
  KxOleManageInterface* manager = GetOleManage();
  if (manager) manager->beforePaste();
  // The first that works wins: an enhanced metafile, then an embedded object, then a static
  // picture.
  const BOOL isMade = tryOle([&] {
    return item.CreateFromClipboard(CF_ENHMETAFILE) || item.CreateFromClipboard() ||
           item.CreateStaticFromClipboard();
  });
  if (manager) manager->afterPaste();
  return isMade;
}

struct Size {
  double width, height;
};

// A picture has the pixels that it takes on the screen, whichever way the view is turned; other objects have
// their own size.
Size frameSize(const COleClientItem& item, const SIZE& extent, const KxDbDatabase& drawing) {
  if (item.GetType() != OT_STATIC) {
    const double units = oleUnitsPerHundredth(drawing);
    return {extent.cx * units, extent.cy * units};
  }
  const double perPixel = hundredthsPerPixel();
  const KxGeMatrix3d toWorld = vrtfScreen2World(nullptr, nullptr);
  // The lengths of transformed vectors leave out both shift and turn of the view. If a pixel is 25
  // hundredths, an extent of 2500 counts as 100 pixels.
  return {(toWorld * KxGeVector3d{extent.cx / perPixel, 0, 0}).length(),
          (toWorld * KxGeVector3d{0, extent.cy / perPixel, 0}).length()};
}

}  // namespace

std::unique_ptr<KxDbOle2Frame> pasteOleObject(const CPasteClipboardCommand& paste,
                                              const COleClientItem* item) {
  if (!COleClientItem::CanPaste()) return nullptr;
  COleDocument container;
  // Declared after its document, so that it goes before it.
  COleClientItem copied(&container);
  if (!item) {
    if (!takeFromClipboard(copied)) return nullptr;
    if (paste.linkedExcelSheet) copied.DoVerb(OLEIVERB_HIDE, nullptr);
    item = &copied;
  }
  const auto readExtent = [&](const COleClientItem& of, SIZE* size) {
    return paste.linkedExcelSheet ? of.GetCachedExtent(size) : of.GetExtent(size);
  };
  SIZE extent = oleExtent([&](SIZE* size) { return readExtent(*item, size); });
  const auto [width, height] = frameSize(*item, extent, paste.database);

  auto frame = std::make_unique<KxDbOle2Frame>();
  frame->setDatabaseDefaults(&paste.database);
  COleClientItem* own = frame->getOleClientItem();
  // A clone, because an item taken from the clipboard ends with this function.
  if (!own || !tryOle([&] { return own->CreateCloneFrom(item); })) return nullptr;
  own->SetDrawAspect(item->GetDrawAspect());
  nameOleHost(*own);
  readExtent(*own, &extent);  // or else it stays that of the source
  oleFrameService()->recordNaturalExtent(frame.get(), extent.cx, extent.cy);
  frame->setPosition({{0, height, 0}, {width, height, 0}, {0, 0, 0}, {width, 0, 0}});
  applyOleQuality(frame.get());
  oleFrameService()->refresh(frame.get(), true);
  return frame;
}
