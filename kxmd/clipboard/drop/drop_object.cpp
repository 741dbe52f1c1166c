#include "clipboard/drop/drop_actions.h"
#include "clipboard/drop/new_objects.h"
#include "clipboard/ole/ole_frames.h"
#include "clipboard/ole/text_scaling.h"
#include "kxcore/ole_units.h"

// The point is the middle of its left edge.
void dropObject(KxDbDatabase& drawing, const CVrDragItem& item, const KxGePoint3d& at) {
  constexpr int kBestQuality = 2;
  auto frame = std::make_unique<KxDbOle2Frame>();
  frame->setDatabaseDefaults(&drawing);
  COleClientItem* own = frame->getOleClientItem();
  if (!own || !item.object || !tryOle([&] { return own->CreateCloneFrom(item.object); })) return;
  nameOleHost(*own);
  const SIZE size = oleExtent([&](SIZE* extent) { return own->GetCachedExtent(extent); });
  oleFrameService()->recordNaturalExtent(frame.get(), size.cx, size.cy);
  frame->setOutputQuality(kBestQuality);
  const double units = oleUnitsPerHundredth(drawing);
  const KxGeVector3d right{size.cx * units, 0, 0}, up{0, size.cy * units / 2, 0};
  frame->setPosition({at + up, at + right + up, at - up, at + right - up});
  oleFrameService()->refresh(frame.get(), true);
  scaleOleText(*frame, *own, false, false);
  appendAndExplode(std::move(frame), {}, false);
}
